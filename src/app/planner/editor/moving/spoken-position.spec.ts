/*
 * Checks the spoken text for a section, a row and a text block in a plan whose first section is
 * deleted.
 */
import { expect, it } from 'vitest';
import { addNote, addRow, addSection } from '../../../plan/plan-edits';
import { SessionEntityBean } from '../../../plan/session-plan';
import { spokenPosition } from './spoken-position';

it('describes the position of a moved item without counting deleted ones', () => {
  const plan = new SessionEntityBean();
  addSection(plan).deleted = true;
  const section = addSection(plan);
  const [, row] = [addRow(section, 2), addRow(section, 2)];
  addNote(row, 1, 'Coaching points');
  // Index 0 means the second section added, because the deleted one before it is not counted. Row
  // index 1 is the row that got the extra text block.
  const position = { sectionIndex: 0, practiceRowIndex: 1 };
  expect([
    spokenPosition(plan, 'section', { sectionIndex: 0 }),
    spokenPosition(plan, 'practiceRow', position),
    spokenPosition(plan, 'practiceNote', { ...position, column: 1, noteIndex: 1 }),
  ]).toEqual([
    'Section 1 of 1',
    'Practice 2 of 2 in section 1',
    'Text block 2 of 2 in column 2, practice 2, section 1',
  ]);
});
