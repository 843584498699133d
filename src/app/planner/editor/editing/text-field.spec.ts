/*
 * Checks where a text is edited and how formatted text becomes one line.
 */
import { expect, it } from 'vitest';
import { editsInPlace, lineOf } from './text-field';

// At 1024 px, scale 1 passes and 0.9 doesn't; the last case fails only through `editInFooter`.
it.each([
  { width: 767, scale: 1.2, isInPlace: false },
  { width: 1023, scale: 1.2, isInPlace: false },
  { width: 1024, scale: 1, isInPlace: true },
  { width: 1024, scale: 0.9, isInPlace: false },
  { width: 1280, scale: 1.2, editInFooter: true, isInPlace: false },
])(
  'edits a text on the page only in a wide window, at full scale and with enough room: %o',
  ({ width, scale, editInFooter, isInPlace }) => {
    expect(editsInPlace({ editInFooter }, scale, width)).toBe(isInPlace);
  },
);

// The last text has no closed tag or entity, so even its trailing spaces stay.
it.each([
  ['<p>Pass &amp; <b>move</b></p><p>under pressure</p>', 'Pass & move under pressure'],
  ['<ul><li>Bibs</li><li>12&nbsp;balls</li></ul>', 'Bibs 12 balls'],
  ['U14 <U16 & more  ', 'U14 <U16 & more  '],
])('turns "%s" into a single line', (text, line) => {
  expect(lineOf(text)).toBe(line);
});
