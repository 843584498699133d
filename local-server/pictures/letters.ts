/*
 * Turns a short word into one SVG path string by placing the table's glyph outlines side by side.
 * Each glyph carries its own width, so spacing is proportional. A character that the table lacks
 * makes `write` throw.
 */
import { placePath, type Point } from './place.ts';

/** Letters and digits as paths 10 units high, so that the drawings need no font. */
const letters: Record<string, [width: number, path: string]> = {
  A: [8, 'M0 10L4 0L8 10M1.4 6.6H6.6'],
  C: [8, 'M8 2A4.4 5 0 1 0 8 8'],
  D: [7.4, 'M0 0H2.6A4.8 5 0 0 1 2.6 10H0Z'],
  F: [6, 'M0 10V0H6M0 4.8H5'],
  G: [8.2, 'M7.8 1.8A4.5 5 0 1 0 8.2 8.2V5.4H5'],
  K: [7, 'M0 0V10M6.6 0L0 6M2.6 4L7 10'],
  S: [
    6.4,
    'M6 1.6C5 .4 4 0 3 0C1.2 0 .2 1.1 .2 2.5C.2 5.4 6.4 4.2 6.4 7.4C6.4 9 5 10 3.2 10C2 10 .8 9.5 0 8.4',
  ],
  W: [11, 'M0 0L2.8 10L5.5 1.5L8.2 10L11 0'],
  m: [7.6, 'M0 10V4M0 6A1.9 2 0 0 1 3.8 6V10M3.8 6A1.9 2 0 0 1 7.6 6V10'],
  0: [6, 'M3 0A3 5 0 0 1 3 10A3 5 0 0 1 3 0Z'],
  1: [2.6, 'M0 2L2.6 0V10'],
  2: [6, 'M.2 2.6C.4 .8 1.6 0 3 0C4.8 0 5.8 1.1 5.8 2.8C5.8 5.4 1.5 7.6 0 10H6'],
  3: [5.8, 'M.4 0H5.4L2.6 3.8C4.8 3.8 5.8 5.2 5.8 6.8C5.8 8.8 4.4 10 2.6 10C1.4 10 .5 9.5 0 8.6'],
  4: [6.4, 'M4.8 10V0L0 7H6.4'],
  5: [5.8, 'M5.4 0H1L.6 4.4C3.4 3 5.8 4.4 5.8 6.8C5.8 8.8 4.4 10 2.6 10C1.4 10 .5 9.5 0 8.6'],
};

/** Returns a word as a path, centred on a point. */
export function write(word: string, [x, y]: Point, height: number, turns: 0 | 2 = 0): string {
  const gap = 2.6;
  // Starting at -gap cancels the gap after the last letter: "AC" gives -2.6 + 10.6 + 10.6 = 18.6,
  // so A starts at -9.3 and C at 1.3.
  const width = [...word].reduce((sum, character) => sum + letters[character][0] + gap, -gap);
  let at = -width / 2;
  return [...word]
    .map((character) => {
      const scale = height / 10;
      // `at` is in glyph units, hence the scaling. For a half turn, the corner is mirrored through
      // the centre in both axes, which keeps the word centred.
      const corner: Point = turns
        ? [x - at * scale, y + height / 2]
        : [x + at * scale, y - height / 2];
      at += letters[character][0] + gap;
      return placePath(letters[character][1], { scale, turns, origin: corner });
    })
    .join('');
}
