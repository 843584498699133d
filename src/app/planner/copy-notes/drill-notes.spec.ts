import { expect, it } from 'vitest';
import { CustomPracticeBean } from '../../core/records/custom-practice';
import { addNote, addRow, addSection } from '../../plan/plan-edits';
import type { PracticeVariantBean } from '../../plan/practice-variant';
import { SessionEntityBean } from '../../plan/session-plan';
import { copyNote, hasNotes, notesOf, slotsOf, usualSlot } from './drill-notes';

const drill = {
  practiceVariantId: 5,
  practice: {
    practiceDetail: {
      practiceName: 'Rondo',
      description: '<p>AUDIO DESCRIPTION ON</p><p>Keep the ball</p>',
    },
  },
  practiceVariantDetail: { coachingPoints: 'Scan\nMove', progression: '', setup: 'A grid' },
} as PracticeVariantBean;

const newRow = (columns: number) => addRow(addSection(new SessionEntityBean()), columns);

it('lists the texts of a drill and of a user’s own item', () => {
  const kinds = notesOf(drill).map(({ kind }) => kind);
  expect(kinds).toEqual(['title', 'setup', 'description', 'coaching points']);
  const item = Object.assign(new CustomPracticeBean(), { title: 'Mine', setup: 'A grid' });
  expect(notesOf(item)).toEqual([{ kind: 'title', text: 'Mine' }]);
  expect([hasNotes(drill), hasNotes(item)]).toEqual([true, false]);
});

it('lists the blocks that are not deleted, and copies a text into the chosen one', () => {
  const row = newRow(2);
  const [first] = row.columns!;
  first.notes![0].deleted = true;
  addNote(row, 0, '*Progression');
  addNote(row, 0, '');
  const slots = slotsOf(row);
  const names = ['Progression, Column 1', 'Block 2, Column 1', 'Block 1, Column 2'];
  expect(slots.map(({ blockName }) => blockName)).toEqual(names);
  copyNote({ kind: 'setup', text: 'A grid' }, row, slots[1]);
  expect(first.notes!.map(({ notes }) => notes)).toEqual(['', '', 'A grid']);
});

it('appends texts with their lines to the title and the block, and marks both as modified', () => {
  const row = newRow(1);
  const [block] = row.columns![0].notes!;
  Object.assign(row, { title: 'WARM-UP', modified: false });
  Object.assign(block, { notes: 'Bibs.\nBalls.', modified: false });
  const slots = slotsOf(row);
  for (const note of notesOf(drill)) copyNote(note, row, usualSlot(note.kind, slots));
  expect(row).toMatchObject({ title: 'WARM-UP Rondo', modified: true });
  expect(block).toMatchObject({
    notes: 'Bibs.<br>Balls.<br>A grid<p>Keep the ball</p>Scan<br>Move',
    modified: true,
  });
});
