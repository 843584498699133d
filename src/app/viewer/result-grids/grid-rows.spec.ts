/*
 * Checks that cards fill rows in order and keep their index in the whole list.
 */
import { expect, it } from 'vitest';
import { colWidthAt, gridRows } from './grid-rows';

// Width 0 gives four columns; 767/768 and 1023/1024 are the two sides of each limit.
it.each([
  [0, 10, [4, 4, 2]],
  [600, 4, [2, 2]],
  [767, 3, [2, 1]],
  [768, 10, [4, 4, 2]],
  [1023, 4, [4]],
  [1024, 8, [5, 3]],
  [1100, 0, []],
])('in a column of %i px, arranges %i cards in rows of %o', (width, count, rows) => {
  const items = Array.from({ length: count }, (_, index) => `card ${index}`);
  const laidOut = gridRows(items, colWidthAt(width));
  expect(laidOut.map((row) => row.length)).toEqual(rows);
  expect(laidOut.flat()).toEqual(items.map((item, index) => ({ item, index })));
});
