/*
 * Checks the order of the level-up tasks and the share of finished ones against the real task
 * list.
 */
import { expect, it } from 'vitest';
import { levelUpTasks } from '../../engagement/level-up-tasks';
import { doneCount, doneShare, openFirst } from './level-up-order';

const all =
  'visitedDrills usedClipboard usedAnswers viewedCommunity usedPlanner usedChalkboard usedSearch hasFavourite';

// There are nine tasks, so two finished ones give 2 / 9, rounded to 22 per cent. An unknown name
// such as `somethingElse` counts for nothing.
it.each([
  ['', false, 'drills app clipboard answers community plan chalkboard search favourite', 0],
  [
    'visitedDrills usedClipboard somethingElse',
    false,
    'app answers community plan chalkboard search favourite drills clipboard',
    22,
  ],
  [
    'hasFavourite',
    true,
    'drills clipboard answers community plan chalkboard search app favourite',
    22,
  ],
  [all, true, 'drills app clipboard answers community plan chalkboard search favourite', 100],
])('lists unfinished tasks first, after "%s"', (done, hasApp, order, share) => {
  // Splitting an empty text gives one empty name, which the filter drops.
  const entries = done
    .split(' ')
    .filter(Boolean)
    .map((name) => [name, { action: { count: 1 }, latestDate: 1 }]);
  const user = { notificationSummary: { iphoneAppLogin: hasApp } };
  const tasks = levelUpTasks(Object.fromEntries(entries), user, {}, '/pictures/');
  expect(
    openFirst(tasks)
      .map(({ link }) => link)
      .join(' '),
  ).toBe(order);
  expect(doneShare(tasks)).toBe(share);
  // Turns the share back into a count: 0.22 × 9 is 1.98, which rounds to 2.
  expect(doneCount(tasks)).toBe(Math.round((share / 100) * 9));
});
