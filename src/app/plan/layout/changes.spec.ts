import { beforeEach, describe, expect, it } from 'vitest';
import { addDiagram, addNote, addRow, addSection, withoutDeleted } from '../plan-edits';
import { SessionEntityBean } from '../session-plan';
import { applyChange, pathTo } from './changes';
import { applyMove, type MovedKind } from './moves';
import { positionAfterMove, neighbour, positionKey } from './neighbours';
import { insertRow } from './new-row';
import { type PlanPosition, recordAt } from './positions';

let plan: SessionEntityBean;

/**
 * Three sections of three rows. The first column of a row has three blocks, and the first block has
 * three diagrams.
 */
beforeEach(() => {
  plan = new SessionEntityBean();
  plan.modified = true;
  for (const letter of ['A', 'B', 'C']) {
    const section = addSection(plan);
    section.title = letter;
    for (const number of [1, 2, 3]) {
      const row = addRow(section, 2);
      row.title = `${letter}${number}`;
      const [first] = row.columns![0].notes!;
      first.heading = 'x';
      for (const name of ['y', 'z']) addNote(row, 0, name);
      for (const file of ['a', 'b', 'c']) addDiagram(first, { externalFile: file });
    }
  }
});

const names = (position: PlanPosition): string[] => {
  const { sectionIndex, practiceRowIndex, column, noteIndex, spIndex } = position;
  if (practiceRowIndex === undefined)
    return withoutDeleted(plan.sections).map(({ title }) => title!);
  const rows = withoutDeleted(withoutDeleted(plan.sections)[sectionIndex].practices);
  if (column === undefined) return rows.map(({ title }) => title!);
  const notes = withoutDeleted(rows[practiceRowIndex].columns![column].notes);
  if (spIndex === undefined) return notes.map(({ heading }) => heading!);
  return withoutDeleted(notes[noteIndex!].sessionPractices).map(
    ({ externalFile }) => externalFile!,
  );
};

const row: PlanPosition = { sectionIndex: 0, practiceRowIndex: 0 };
const block: PlanPosition = { ...row, column: 0, noteIndex: 0 };
const diagram: PlanPosition = { ...block, spIndex: 0 };
const kinds: [MovedKind, PlanPosition, keyof PlanPosition][] = [
  ['section', { sectionIndex: 0 }, 'sectionIndex'],
  ['practiceRow', row, 'practiceRowIndex'],
  ['practiceNote', block, 'noteIndex'],
  ['sessionPractice', diagram, 'spIndex'],
];

describe.each(kinds)('after a deletion, a %s', (type, first, own) => {
  beforeEach(() => applyChange(plan, { deleted: true, target: first }));

  it('takes the position of the deleted one and can be moved', () => {
    const before = names(first);
    expect(recordAt(plan, first)).toMatchObject({ deleted: false, orderIndex: 0 });
    applyMove(plan, { original: { ...first, type }, target: { ...first, [own]: 2, type } });
    expect(names(first)).toEqual([before[1], before[0], ...before.slice(2)]);
  });
});

it.each([
  { from: 0, to: 3, order: 'A2 A3 A1' },
  { from: 0, to: 2, order: 'A2 A1 A3' },
  { from: 2, to: 0, order: 'A3 A1 A2' },
])('moves a row from position $from to before position $to', ({ from, to, order }) => {
  const at = (practiceRowIndex: number) =>
    ({ sectionIndex: 0, practiceRowIndex, type: 'practiceRow' }) as const;
  expect(applyMove(plan, { original: at(from), target: at(to) })).toBe(true);
  expect(names(row).join(' ')).toBe(order);
});

it('moves a diagram into another block, and changes nothing if there is no such column', () => {
  const type = 'sessionPractice';
  const target = { ...diagram, sectionIndex: 1, noteIndex: 1, type } as const;
  applyMove(plan, { original: { ...diagram, type }, target });
  expect([names(diagram), names(target)]).toEqual([['b', 'c'], ['a']]);
  const nowhere = { ...target, column: 7 };
  const before = structuredClone(plan);
  expect(applyMove(plan, { original: { ...diagram, type }, target: nowhere })).toBe(false);
  expect(plan).toEqual(before);
});

it('moves each kind of item step by step to the end of the page and back', () => {
  const before = structuredClone(plan);
  for (const [type, first] of kinds) {
    const visited = [positionKey(first)];
    const walk = (step: 1 | -1, from: PlanPosition): PlanPosition => {
      for (let position = from; ;) {
        const target = neighbour(plan, type, position, step);
        if (!target) return position;
        applyMove(plan, { original: { ...position, type }, target: { ...target, type } });
        position = positionAfterMove(type, position, target);
        visited.push(positionKey(position));
      }
    };
    expect(walk(-1, walk(1, first))).toEqual(first);
    expect(new Set(visited).size * 2 - 1).toBe(visited.length);
    expect(plan).toEqual(before);
  }
});

it('writes texts as typed, but with apostrophes for backticks, and flags their record as modified', () => {
  const path = pathTo(block);
  expect(path).toBe('sections[0].practices[0].columns[0].notes[0]');
  const record = recordAt(plan, block)!;
  record.modified = false;
  const value = '<p>${1} \\ `{x}`</p>';
  expect(applyChange(plan, { value, field: `${path}.notes`, modified: path })).toBe(true);
  expect(record).toMatchObject({ notes: "<p>${1} \\ '{x}'</p>", modified: true });
  applyChange(plan, { field: `${pathTo(row)}.duration` });
  expect(recordAt(plan, row)).toMatchObject({ duration: '' });
  applyChange(plan, { value: 'U12', field: 'headerFields[1]' });
  expect(plan.headerFields.map(({ value: text }) => text)).toEqual(['', 'U12']);
  expect(applyChange(plan, { value: 'x', field: 'sections[7].title' })).toBe(false);
});

it("inserts a row at a position that doesn't count deleted rows", () => {
  applyChange(plan, { deleted: true, target: row });
  insertRow(withoutDeleted(plan.sections)[0], 2, 1);
  expect(names(row)).toEqual(['A2', '', 'A3']);
  expect(
    withoutDeleted(withoutDeleted(plan.sections)[0].practices).map(({ orderIndex }) => orderIndex),
  ).toEqual([0, 1, 2]);
});
