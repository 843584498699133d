/*
 * Checks planInAddress with percent-encoded sport names, trailing path parts, and addresses that
 * must yield undefined because their id is missing or isn't a number.
 */
import { expect, it } from 'vitest';
import { planInAddress } from './plan-in-address';

it.each([
  ['/app/home#sessions/Football/x/12345', { sport: 'Football', sessionId: 12345 }],
  ['/app/home#sessions/Rugby%20League/x/7/more', { sport: 'Rugby League', sessionId: 7 }],
  ['/app/home#sessions/Football/x/abc', undefined],
  ['/app/home#sessions/Football', undefined],
  ['/app/home', undefined],
])('finds the plan in %s', (address, plan) => {
  expect(planInAddress(address)).toEqual(plan);
});
