/*
 * Runs the same samples through both ways of splitting in `lettersOf`.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { lettersOf } from './letters';

afterEach(() => vi.unstubAllGlobals());

it.each([
  ['Zoe\u0308 ran', ['Z', 'o', 'e\u0308', ' ', 'r', 'a', 'n']],
  ['👍🏽ok', ['👍🏽', 'o', 'k']],
  ['👨‍👩‍👧!', ['👨‍👩‍👧', '!']],
  ['🇩🇪🇫🇷', ['🇩🇪', '🇫🇷']],
  ['', []],
])('splits %s into letters, also in browsers without a function for it', (text, letters) => {
  expect(lettersOf(text)).toEqual(letters);
  // Without `Intl.Segmenter`, the second call has to use the regular expression.
  vi.stubGlobal('Intl', {});
  expect(lettersOf(text)).toEqual(letters);
});
