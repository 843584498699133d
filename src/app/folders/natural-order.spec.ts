/*
 * Covers numerical order, ignored case, text order for equal numbers ('007' before '7'), and
 * `true` whenever the second text is empty or missing.
 */
import { expect, it } from 'vitest';
import { cmpStringsWithNumbers } from './natural-order';

it.each<[string, string | undefined, number | true]>([
  ['Week 2', 'Week 10', -1],
  ['week 10', 'WEEK 10', 0],
  ['007', '7', -1],
  ['10 drills', 'Drills', -1],
  ['Drills', '10 drills', 1],
  ['Plan 1', 'Plan 1 b', -1],
  ['Plan 1 b', 'plan 1', 1],
  ['', 'a', -1],
  ['', '', true],
  ['anything', undefined, true],
])('compares "%s" with "%s" as %s', (a, b, order) => {
  expect(cmpStringsWithNumbers(a, b)).toBe(order);
});
