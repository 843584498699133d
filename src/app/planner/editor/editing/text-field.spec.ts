import { expect, it } from 'vitest';
import { editsInPlace } from './text-field';

it.each([
  { width: 767, scale: 1.2, isInPlace: false },
  { width: 1023, scale: 1.2, isInPlace: false },
  { width: 1024, scale: 1, isInPlace: true },
  { width: 1024, scale: 0.9, isInPlace: false },
  { width: 1280, scale: 1.2, editInFooter: true, isInPlace: false },
])('edits on the page: %o', ({ width, scale, editInFooter, isInPlace }) => {
  expect(editsInPlace({ editInFooter }, scale, width)).toBe(isInPlace);
});
