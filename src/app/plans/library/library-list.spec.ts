import { expect, it } from 'vitest';
import type { PlanSummary } from '../published-plan';
import { openAmong } from './open-among';
import { byDate, byRating, tileRows, tilesInRow } from './plan-rows';

it.each([
  [390, 2],
  [767, 2],
  [900, 3],
  [1024, 4],
  [1400, 5],
  [1500, 6],
])('a list %i px wide shows %i tiles in a row', (width, tiles) => {
  expect(tilesInRow(width)).toBe(tiles);
});

it('cuts the list into rows, and sorts plans by rating or date, keeping the order of equal ones', () => {
  expect(tileRows([...'abcdefg'], 2).map((row) => row.join(''))).toEqual(['ab', 'cd', 'ef', 'g']);
  const plans = [
    { id: 'a', rating: 4, modifiedDateMillis: 2 },
    { id: 'b', rating: 5, modifiedDateMillis: 1 },
    { id: 'c', modifiedDateMillis: 3 },
    { id: 'd', rating: 4, modifiedDateMillis: 3 },
  ];
  expect(byRating(plans).map(({ id }) => id)).toEqual(['b', 'a', 'd', 'c']);
  expect(byDate(plans).map(({ id }) => id)).toEqual(['c', 'd', 'a', 'b']);
});

const plan = (sessionEntityId: number): PlanSummary => ({
  sessionEntityId,
  publishedSessionUrl: `/drills/Hockey/sessionPlans/p-${sessionEntityId}.html`,
});
const [one, two, three] = [1, 2, 3].map(plan);

it('opens the plan in the address within the list, and stays with the plan that the user swiped to', () => {
  const params = { sessionFileName: 'p-2.html' };
  const opened = openAmong({ params, list: [one, two, three] });
  expect(opened).toMatchObject({ index: 1 });
  // The list is sorted again after the user swiped to the third plan.
  const sorted = openAmong({ params, list: [three, two, one] }, opened, 3);
  expect(sorted).toMatchObject({ index: 0 });
  // A search that leaves the open plan out changes nothing.
  expect(openAmong({ params, list: [one] }, sorted, 3)).toBe(sorted);
  // After a tap on another plan, or on a link to the first one, the same viewer slides to it.
  for (const [sessionFileName, index] of [
    ['p-1.html', 2],
    ['p-2.html', 1],
  ] as const) {
    const tapped = openAmong({ params: { sessionFileName }, list: [three, two, one] }, sorted, 3);
    expect(tapped).toMatchObject({ index });
    expect(tapped?.content).toBe(sorted?.content);
  }
});

it('waits for a plan that is not in the list, then shows it alone', () => {
  const wanted = { params: { sessionFileName: 'p-9.html' }, list: [one] };
  expect(openAmong(wanted)).toBeUndefined();
  const loadedPlan = plan(9);
  const opened = openAmong({ ...wanted, loadedPlan });
  expect(opened?.content.map(({ content }) => content)).toEqual([loadedPlan]);
  // When the user comes back to it, nothing is built anew.
  const again = openAmong({ ...wanted, params: { ...wanted.params }, loadedPlan }, opened, 9);
  expect(again?.content).toBe(opened?.content);
});
