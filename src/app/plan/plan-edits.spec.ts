/*
 * Checks the functions that edit a plan in memory, turn a clipboard into rows, and prepare records
 * for saving or read them from a reply. The plans are built with the same functions that are under
 * test, so a fault in `addRow` or `addNote` can fail several tests at once. Much of what is
 * checked is bookkeeping that the next save relies on: order numbers without gaps, modified and
 * deleted flags, and ids that a copy must not keep.
 */
import { describe, expect, it } from 'vitest';
import { CustomPracticeBean } from '../core/records/custom-practice';
import { sectionsOf } from './clipboard-plan';
import {
  addDiagram,
  addNote,
  addRow,
  addSection,
  deleteRecord,
  duplicatePlan,
  withoutDeleted,
  moveRecord,
  writeHeaderField,
} from './plan-edits';
import { prepareEntry, readSavedPlan } from './plan-wire';
import type { PracticeVariantBean } from './practice-variant';
import { SessionEntityBean, SessionPracticeBean } from './session-plan';

/**
 * The description is written to the variant and to its practice; the cast allows the other fields
 * to be missing.
 */
function drill(description: string, coachingPoints: string): PracticeVariantBean {
  return {
    practiceVariantId: 5,
    description,
    practice: { practiceDetail: { practiceName: 'Rondo', description } },
    practiceVariantDetail: { coachingPoints, progression: 'More', setup: 'Grid' },
  } as PracticeVariantBean;
}

/**
 * Each row gets two columns, and each column already holds one block with an empty heading.
 */
function planWithRows(count: number) {
  const plan = new SessionEntityBean();
  const section = addSection(plan);
  const rows = Array.from({ length: count }, () => addRow(section, 2));
  return { plan, section, rows };
}

const order = (list: { orderIndex: number; deleted: boolean }[]) =>
  withoutDeleted(list as never[]).map(({ orderIndex }) => orderIndex);

describe('editing a plan', () => {
  it('renumbers the other rows after a deletion, and keeps the deleted one for the next save', () => {
    const { section, rows } = planWithRows(3);
    // Adding a row sets its flag, so without this reset the check below would pass even if the
    // deletion marked nothing.
    rows.forEach((row) => (row.modified = false));
    deleteRecord(section.practices!, rows[1], section);
    expect(section.practices).toHaveLength(3);
    expect(order(section.practices!)).toEqual([0, 1]);
    expect(rows.map(({ modified }) => modified)).toEqual([true, true, true]);
  });

  it('moves records within a list and into another', () => {
    const { rows } = planWithRows(1);
    const [first, second] = rows[0].columns!;
    ['a', 'b'].forEach((heading) => addNote(rows[0], 0, heading));
    const headings = (column: typeof first) => column.notes!.map(({ heading }) => heading);
    const own = { list: first.notes!, parent: first };
    // The list is '', a, b. The target index counts before the removal, so 3 means the end: once
    // the first block is taken out, it is inserted at index 2.
    moveRecord(own, 0, own, 3);
    expect(headings(first)).toEqual(['a', 'b', '']);
    // Index 1 is now b. It goes before the empty block that the second column has had from the
    // start.
    moveRecord(own, 1, { list: second.notes!, parent: second }, 0);
    expect([headings(first), headings(second)]).toEqual([
      ['a', ''],
      ['b', ''],
    ]);
    // A move between two lists must close the gap in the source and make room in the target, so
    // both are numbered again.
    expect([order(first.notes!), order(second.notes!)]).toEqual([
      [0, 1],
      [0, 1],
    ]);
  });

  it('adds the columns and header fields that are missing before a new one', () => {
    const { plan, section } = planWithRows(0);
    const row = addRow(section, 0);
    // The row has no columns yet, so writing to column 1 has to create column 0 as well.
    addNote(row, 1, '*Rules');
    expect(row.columns).toHaveLength(2);
    writeHeaderField(plan, 1, 'x');
    writeHeaderField(plan, 4, 'y');
    // Each text joins value and position: writing field 1 creates field 0, and writing field 4
    // creates 2 and 3, which stay empty.
    expect(plan.headerFields.map(({ value, orderIndex }) => value + orderIndex)).toEqual([
      '0',
      'x1',
      '2',
      '3',
      'y4',
    ]);
  });

  it('copies a plan without its ids', () => {
    const { plan, section, rows } = planWithRows(1);
    addDiagram(rows[0].columns![0].notes![0], { externalFile: 'abc', externalFileType: 'youtube' });
    Object.assign(plan, { sessionEntityId: 7, title: 'Monday' });
    Object.assign(section, { sessionSectionId: 8 });
    Object.assign(rows[0], { sectionPracticeId: 9 });
    // Lists from the server can have empty entries, and copying must get past them.
    rows[0].columns![0].notes![0].sessionPractices!.push(null as never);
    const copy = duplicatePlan(plan);
    expect(copy.title).toBe('Copy of Monday');
    // The ids 7, 8 and 9 were set on three levels above; none may remain under a key that is `id`
    // or ends in `Id`.
    expect(JSON.stringify(copy)).not.toMatch(/"(\w+Id|id)":[789]\b/);
    expect(plan.sessionEntityId).toBe(7);
  });
});

describe('the clipboard', () => {
  it('becomes one row for each diagram, with its texts', () => {
    const clipboard = new SessionEntityBean();
    const item = Object.assign(new CustomPracticeBean(), {
      title: 'Corner',
      description: ' Go\nShoot ',
    });
    const gone = Object.assign(new SessionPracticeBean(), { deleted: true });
    clipboard.sessionPractices = [
      Object.assign(new SessionPracticeBean(), { practiceVariant: drill('', 'Eyes up') }),
      gone,
      Object.assign(new SessionPracticeBean(), { customPractice: item }),
    ];
    const [section] = sectionsOf(clipboard);
    // Three entries give two rows, because the deleted one is skipped. An empty description gets
    // no heading, while the item's description is trimmed and its line break becomes `<br>`.
    expect(
      section.practices!.map(({ title, columns }) => [title, columns![0].notes![0].notes]),
    ).toEqual([
      ['Rondo', '<br /><br /><strong>Coaching Points</strong><br />Eyes up'],
      ['Corner', '<strong>Description</strong><br />Go<br>Shoot'],
    ]);
  });
});

describe('saving a plan', () => {
  it("leaves out a drill's texts, but not from the record on the page", () => {
    const entry = Object.assign(new SessionPracticeBean(), {
      practiceVariant: drill('Pass', 'Eyes up'),
      tidyDescription: 'Pass',
      adjustment: '{"a":1}',
    });
    const sent = prepareEntry(entry);
    expect(sent).not.toHaveProperty('tidyDescription');
    expect(sent.adjustment).toBe('{"a":1}');
    expect(sent.practiceVariant!.practiceVariantDetail).toMatchObject({
      coachingPoints: '',
      setup: 'Grid',
    });
    // The texts are emptied in what is sent only; the page still needs them in its own record.
    expect(entry.practiceVariant!.practice.practiceDetail.description).toBe('Pass');
  });

  // An item with id 0 or a file named by the text "null" counts as a diagram without content, but
  // id -1 doesn't.
  it.each([
    [{ customPractice: { customPracticeId: 0 } }, true],
    [{ customPractice: { customPracticeId: -1 } }, false],
    [{ externalFile: 'null' }, true],
    [{ externalFile: 'abc', externalFileType: 'youtube' }, false],
  ])('flags the diagram %j as deleted: %s', (content, deleted) => {
    const entry = Object.assign(new SessionPracticeBean(), content) as SessionPracticeBean;
    expect(prepareEntry(entry).deleted).toBe(deleted);
  });

  // The reply may be text or an object that is already parsed. Error texts, pages and null give
  // `undefined` and don't throw.
  it.each([
    ['planner error', undefined],
    ['<html></html>', undefined],
    ['{"sessionEntityId": 4}', { sessionEntityId: 4 }],
    [{ sessionEntityId: 4 }, { sessionEntityId: 4 }],
    [null, undefined],
  ])('reads a saved plan only from a reply that holds one: %j', (reply, plan) => {
    expect(readSavedPlan(reply)).toEqual(plan);
  });
});
