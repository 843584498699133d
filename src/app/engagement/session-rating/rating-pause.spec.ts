/*
 * Steps through thirty days hour by hour and collects the hours in which a request is due.
 */
import { expect, it } from 'vitest';
import { isRatingDue } from './rating-pause';

it('asks for ratings again after five days, but not earlier', () => {
  const HOUR = 3_600_000;
  const asked: number[] = [];
  let last: { action: { count: number }; latestDate: number } | undefined;
  for (let hour = 0; hour < 30 * 24; hour++) {
    const now = Date.UTC(2026, 9, 10) + hour * HOUR;
    if (!isRatingDue(last, now)) continue;
    asked.push(hour);
    last = { action: { count: asked.length }, latestDate: now };
  }
  // At exactly 120 hours the strict comparison still says no, so the gap is 121.
  expect(asked).toEqual([0, 121, 242, 363, 484, 605]);
});
