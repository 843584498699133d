/*
 * Runs the same round trip for five seeds against a local server that is started once. A run opens
 * a stored plan, applies random edits and, after every 25 of them, saves the plan and opens it
 * again. `content` reduces the plan to comparable values before the save, in the reply and after
 * reopening, and the three must agree. All choices come from one seeded generator, so the order of
 * the rolls decides which edits a seed produces.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { queryOf } from '../../core/http/query';
import { addDiagram, addSection, duplicatePlan, withoutDeleted } from '../plan-edits';
import { preparePlan, readSavedPlan } from '../plan-wire';
import type { PracticeVariantBean } from '../practice-variant';
import type { SessionEntityBean } from '../session-plan';
import { applyChange, pathTo } from './changes';
import { applyMove, type MovedKind } from './moves';
import { insertRow, newRowColumns } from './new-row';
import { completePlan, templateFor } from './page-layout';
import { blockAt, type PlanPosition, rowAt } from './positions';

/* Makes random changes to a plan, and checks that the server gives back what the coach saw. */

let server: { origin: string; close(): Promise<void> };
let session: string;

beforeAll(async () => {
  const path = `${process.cwd()}/local-server/server.ts`;
  const { startLocalServer } = await import(/* @vite-ignore */ path);
  server = await startLocalServer({ app: '.' });
  const order = JSON.stringify({ user: 'coach@kestrova.test', do: 'open' });
  const reply = await fetch(`${server.origin}/local/session`, { method: 'POST', body: order });
  session = (await reply.json()).kvJSession;
});
afterAll(() => server.close());

async function ask(action: string, body?: string): Promise<SessionEntityBean> {
  // The session id has to stand between path and query, so the action is split at its question
  // mark. With a body the request is a POST, otherwise a GET. A reply without a plan fails here
  // and shows its first 200 characters.
  const [path, query = ''] = action.split('?');
  const address = `${server.origin}/drills/Planner/${path};jsessionid=${session}?${query}`;
  const headers = { 'Content-Type': 'application/x-www-form-urlencoded' };
  const text = await (await fetch(address, body ? { method: 'POST', body, headers } : {})).text();
  const plan = readSavedPlan(text);
  if (!plan) throw new Error(text.slice(0, 200));
  return plan;
}
const open = (id: number) => ask(`Open.do?dec=none&seId=${id}`);
const save = (plan: SessionEntityBean) =>
  ask('Save.do', queryOf({ planner: JSON.stringify(preparePlan(plan)) }));

/** Returns what the page shows, without ids and flags. */
function content(plan: SessionEntityBean) {
  // Deleted records are left out at each level except columns, and a missing duration or heading
  // counts as an empty text, so these differences don't fail the comparison.
  const { title, template, date, movieScale, headerFields } = plan;
  return {
    ...{ title, template, date, movieScale },
    headerFields: headerFields.map(({ value }) => value),
    sections: withoutDeleted(plan.sections).map((section) => ({
      title: section.title,
      rows: withoutDeleted(section.practices).map((row) => ({
        texts: [row.title, row.duration ?? ''],
        columns: row.columns!.map((column) =>
          withoutDeleted(column.notes).map(({ heading, notes, sessionPractices }) => ({
            texts: [heading ?? '', notes],
            diagrams: withoutDeleted(sessionPractices).map(
              ({ practiceVariant, externalFile }) =>
                practiceVariant?.practice.practiceDetail.practiceName ?? externalFile,
            ),
          })),
        ),
      })),
    })),
  };
}

/**
 * Returns random numbers that are the same for the same seed, so that a failure can be repeated.
 */
function dice(seed: number): (sides: number) => number {
  let state = seed;
  return (sides) => {
    // `Math.imul` and `>>> 0` keep the state an unsigned 32-bit integer, so results lie between 0
    // and `sides - 1`. Seed 1 gives 1015568748, about 0.236 of the range: `roll(4)` returns 0,
    // `roll(10)` returns 2.
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return Math.floor((state / 2 ** 32) * sides);
  };
}

/**
 * These texts hold characters with a meaning in form encoding, JSON or markup, where a missing
 * escape would change them.
 */
const TEXTS = [
  '',
  'Über & über + 100 %',
  '<p>é <strong>5 < 6</strong></p>',
  '\\ "${x}" \u2028',
  'a=b&c',
];

function changeSomething(plan: SessionEntityBean, roll: (sides: number) => number): void {
  const randomPosition = (type: MovedKind): PlanPosition => {
    // The index can be one past the last section, and rows are rolled without looking at the
    // section, so edits also meet positions where nothing exists.
    const sectionIndex = roll(withoutDeleted(plan.sections).length + 1);
    if (type === 'section') return { sectionIndex };
    const practiceRowIndex = roll(5);
    if (type === 'practiceRow') return { sectionIndex, practiceRowIndex };
    const position = { sectionIndex, practiceRowIndex, column: roll(2), noteIndex: roll(3) };
    return type === 'practiceNote' ? position : { ...position, spIndex: roll(3) };
  };
  const kinds = ['practiceRow', 'practiceNote', 'sessionPractice', 'section'] as const;
  const type = kinds[roll(4)];
  const position = randomPosition(type);
  const value = TEXTS[roll(TEXTS.length)];
  const { practiceRowIndex, column } = position;
  // `sessionPractice` has no entry, so `field` is undefined for diagrams and the first action does
  // nothing.
  const field = { section: 'title', practiceRow: 'title', practiceNote: 'notes' }[
    type as 'section'
  ];
  const section = withoutDeleted(plan.sections)[position.sectionIndex];
  const block = blockAt(plan, position);
  const move = () => {
    const target = { ...randomPosition(type), type };
    return applyMove(plan, { original: { ...position, type }, target });
  };
  // One action runs per step, and its guards can turn it into no change. Deleting needs more than
  // one section, so the last section stays.
  const actions = [
    () => field && applyChange(plan, { value, field: `${pathTo(position)}.${field}` }),
    () =>
      applyChange(plan, { value, field: ['title', 'date', `headerFields[${roll(6)}]`][roll(3)] }),
    // Listed twice, so that it is chosen more often.
    move,
    move,
    () =>
      withoutDeleted(plan.sections).length > 1 &&
      applyChange(plan, { deleted: true, target: position }),
    () => section && insertRow(section, newRowColumns(templateFor(plan)), roll(3)),
    () => roll(4) || addSection(plan),
    () =>
      practiceRowIndex !== undefined &&
      column !== undefined &&
      rowAt(plan, position) &&
      applyChange(plan, {
        newPracticeNote: true,
        target: { sectionIndex: position.sectionIndex, practiceRowIndex, column },
        heading: value,
      }),
    () =>
      block &&
      addDiagram(
        block,
        roll(2)
          ? { externalFile: `video${roll(100)}`, externalFileType: 'youtube' }
          : { practiceVariant: { ...drill } },
      ),
  ];
  actions[roll(actions.length)]();
}

let drill: PracticeVariantBean;

it.each([1, 2, 3, 4, 5])(
  'saves and reopens a plan unchanged during a hundred random edits (seed %i)',
  async (seed) => {
    let plan = await open(100_150);
    const [first] = plan.sections![0].practices!.flatMap(({ columns }) => columns![0].notes!);
    // Only the first run copies the drill; later seeds reuse it and don't need one in their first
    // block.
    drill ??= structuredClone(first.sessionPractices![0].practiceVariant!);
    // Odd seeds edit a copy whose ids are -1, so their first save sends a new plan; even seeds
    // save the records they opened.
    if (seed % 2) plan = duplicatePlan(plan);
    completePlan(plan);
    const roll = dice(seed);
    for (let step = 1; step <= 100; step++) {
      changeSomething(plan, roll);
      if (step % 25) continue;
      const before = content(plan);
      const saved = await save(plan);
      expect(content(saved)).toEqual(before);
      // The next 25 edits continue on the reopened plan, with the records as the server returned
      // them.
      plan = await open(saved.sessionEntityId);
      expect(content(plan)).toEqual(before);
      // `content` hides deleted records, so one that came back from the server would go unnoticed
      // without this check.
      expect(JSON.stringify(plan)).not.toMatch(/"deleted":true/);
    }
  },
);
