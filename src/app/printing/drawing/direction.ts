import bidiFactory from 'bidi-js';
import type { PlacedRun, Run } from '../layout/text';

const bidi = bidiFactory();

/** Invisible; makes the signs after it run from right to left. */
const MARK = '\u200f';
const FOREIGN = /[\p{Script=Arabic}\p{Script=Hebrew}]/u;
/** Matches a text whose first word is Arabic or Hebrew. */
export const RIGHT_TO_LEFT = /^\P{L}*[\u200f\p{Script=Arabic}\p{Script=Hebrew}]/u;

/**
 * Splits a line wherever Arabic or Hebrew text begins or ends, and gives each part its place. The
 * parts stay in reading order.
 */
export function placeByDirection(
  runs: readonly PlacedRun[],
  isRightToLeft: () => boolean,
  widthOf: (run: Run) => number,
): readonly PlacedRun[] {
  const line = runs.map(({ text }) => text).join('');
  if (!FOREIGN.test(line)) return runs;
  const embedding = bidi.getEmbeddingLevels(line, isRightToLeft() ? 'rtl' : 'ltr');
  const { levels } = embedding;
  /** For each letter of the line, the part to which it belongs. */
  const parts: PlacedRun[] = [];
  let at = line.length;
  for (const run of [...runs].reverse()) {
    let part: PlacedRun | undefined;
    for (const letter of run.text.split('').reverse()) {
      at--;
      // The space after a Hebrew word is a part of its own, because it is on the word's left.
      const isBeforeSpace = levels[at] % 2 && letter.trim() && !part?.text.trim();
      if (!part || isBeforeSpace || levels[at] !== levels[at + 1]) part = { ...run, text: '' };
      part.text = letter + part.text;
      parts[at] = part;
    }
  }
  let [{ x }] = runs;
  const placed = new Set<PlacedRun>();
  for (const index of bidi.getReorderedIndices(line, embedding)) {
    const part = parts[index];
    if (placed.has(part)) continue;
    placed.add(part);
    const isSign = levels[index] % 2 && part.text.trim() && !FOREIGN.test(part.text);
    if (isSign) part.text = MARK + part.text;
    part.x = x;
    x += widthOf(part);
  }
  return [...new Set(parts)];
}
