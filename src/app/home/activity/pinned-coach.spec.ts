/*
 * Checks where the pinned coach lands in lists of different lengths.
 */
import { expect, it } from 'vitest';
import { withPinned } from './pinned-coach';

// With ten coaches, number 99 takes fourth place and number 10 drops out. With two, 99 simply
// comes last.
it.each([
  [10, 99, '1 2 3 99 4 5 6 7 8 9'],
  [2, 99, '1 2 99'],
  [4, 2, '1 2 3 4'],
  [0, 99, ''],
])('shows %i coaches with number %i pinned', (count, pinned, shown) => {
  const coaches = Array.from({ length: count }, (_, index) => ({ userAccountId: index + 1 }));
  const list = withPinned(coaches, { userAccountId: pinned });
  expect(list.map(({ userAccountId }) => userAccountId).join(' ')).toBe(shown);
});
