import { expect, it } from 'vitest';
import { mergePlans } from '../merge-plans';
import { addRow, addSection } from '../plan-edits';
import { preparePlan } from '../plan-wire';
import { SessionEntityBean } from '../session-plan';
import { blockKeyAt, findBlock, keepBlockKeys } from './block-key';

let lastId = 0;

/** Returns the plan as the server stores it: new records have ids, and there are no keys. */
function stored(plan: SessionEntityBean): SessionEntityBean {
  const text = JSON.stringify(preparePlan(plan), (name, value) =>
    /^(session(Section|Practice)|sectionPractice|practice(Column|Note))Id$/.test(name) && value < 0
      ? ++lastId
      : value,
  );
  return JSON.parse(text) as SessionEntityBean;
}

const last = { sectionIndex: 0, practiceRowIndex: 1, column: 1, noteIndex: 0 };

it('finds a block of a new practice again after the plan was saved', () => {
  const plan = new SessionEntityBean();
  const section = addSection(plan);
  addRow(section, 2);
  const before = stored(plan);
  addRow(before.sections![0], 2);
  const key = blockKeyAt(before, last)!;
  const saved = stored(before);
  keepBlockKeys(before, saved);
  expect(findBlock(saved, key)).toEqual(last);
});

it('finds a block again if another device has deleted its practice, but texts written here keep it', () => {
  const plan = new SessionEntityBean();
  const section = addSection(plan);
  for (let row = 0; row < 2; row++) addRow(section, 2);
  const opened = stored(plan);
  const [mine, theirs] = [structuredClone(opened), structuredClone(opened)];
  const key = blockKeyAt(mine, last)!;
  mine.sections![0].practices![1].title = 'Gates Race';
  theirs.sections![0].practices!.pop();
  Object.assign(mine, mergePlans(opened, mine, theirs));
  expect(findBlock(mine, key)).toEqual(last);
  const saved = stored(mine);
  keepBlockKeys(mine, saved);
  expect(findBlock(saved, key)).toEqual(last);

  // Without such texts, the practice is gone.
  const unchanged = structuredClone(opened);
  const other = blockKeyAt(unchanged, last)!;
  expect(findBlock(mergePlans(opened, unchanged, theirs), other)).toBeUndefined();
});
