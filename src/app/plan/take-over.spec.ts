import { expect, it } from 'vitest';
import { addRow, addSection, deleteRecord, moveRecord, writeHeaderField } from './plan-edits';
import { SessionEntityBean } from './session-plan';
import { takeOver } from './take-over';

/** Two rows with a block each, as the server numbered them. */
function storedPlan(): SessionEntityBean {
  const plan = Object.assign(new SessionEntityBean(), { sessionEntityId: 1, title: 'Monday' });
  const section = Object.assign(addSection(plan), { sessionSectionId: 2 });
  for (const id of [3, 4]) {
    const row = Object.assign(addRow(section, 1), { sectionPracticeId: id, title: `Row ${id}` });
    const [column] = row.columns!;
    column.practiceColumnId = id * 10;
    Object.assign(column.notes![0], { practiceNoteId: id * 10, notes: `<p>Text ${id}</p>` });
  }
  writeHeaderField(plan, 0, '60 minutes');
  return plan;
}

it('keeps what either of two coaches has written, wherever it stands now', () => {
  const [opened, mine, theirs] = [storedPlan(), storedPlan(), storedPlan()];
  const rows = (plan: SessionEntityBean) => plan.sections![0].practices!;
  const list = { list: rows(mine), parent: undefined };
  moveRecord(list, 1, list, 0);
  Object.assign(mine, { title: 'Mine', venue: 'Pitch 9' });
  rows(mine)[0].title = 'Mine';
  addRow(mine.sections![0], 1).title = 'New';
  writeHeaderField(mine, 1, 'Mine');

  Object.assign(theirs, { title: 'Theirs', date: 'Today' });
  rows(theirs)[0].title = 'Theirs';
  rows(theirs)[1].title = 'Theirs';
  rows(theirs)[1].columns![0].notes![0].notes = '';
  writeHeaderField(theirs, 0, 'Theirs');
  writeHeaderField(theirs, 2, 'Theirs');

  takeOver(mine, opened, theirs);
  expect(mine).toMatchObject({ title: 'Mine', venue: 'Pitch 9', date: 'Today' });
  expect(rows(mine).map(({ title }) => title)).toEqual(['Mine', 'Theirs', 'New']);
  expect(rows(mine)[0].columns![0].notes![0].notes).toBe('');
  expect(mine.headerFields.map(({ value }) => value)).toEqual(['Theirs', 'Mine', 'Theirs']);
});

it('leaves alone what is to be deleted, and what only one of them has', () => {
  const [opened, mine, theirs] = [storedPlan(), storedPlan(), storedPlan()];
  const [section] = mine.sections!;
  deleteRecord(section.practices!, section.practices![0], section);
  theirs.sections![0].practices!.pop();
  takeOver(mine, opened, theirs);
  expect(section.practices).toMatchObject([{ deleted: true }, { title: 'Row 4' }]);
});
