/*
 * Breaks printed text into lines. All sizes are in points. The widths of letters come from
 * `Measure`, so this file doesn't depend on the PDF library.
 */

import { lettersOf } from '../../core/letters';

export type Face = 'normal' | 'bold' | 'italic' | 'bolditalic';

/** Measures text in the document's fonts. */
export interface Measure {
  width(text: string, face: Face, size: number): number;
  /** Distance between two baselines, as the font defines it. */
  height(size: number): number;
}

/** Text in one style: part of a word or a line. */
export interface Run {
  text: string;
  face: Face;
  underline?: boolean;
  strike?: boolean;
}

export interface Word {
  runs: Run[];
  /** Set on the rest of a word that was split, because no space comes before it. */
  joined?: true;
}

export interface Paragraph {
  words: Word[];
  /** The bullet or number of a list item, printed before its first line. */
  marker?: string;
  /** The longest marker of each list around the paragraph, from the outside. */
  lists: readonly string[];
  /** Whether there is a small gap above the paragraph. */
  apart: boolean;
}

export interface PlacedRun extends Run {
  x: number;
}

export interface TextLine {
  runs: PlacedRun[];
  /** Distance from the top of the first line. */
  top: number;
  /** The words of the line, to lay out the rest of a text again. */
  words: Word[];
  paragraph: Paragraph;
  /** Whether this is the first line of its paragraph. */
  isFirst: boolean;
}

/** Least indent of a list, at font size 1. */
const INDENT = 1;
const APART = 3;

/** Height of the letters, which is less than the distance between two lines. */
export const textHeight = (measure: Measure, size: number): number => measure.height(size) / 1.35;
export const lineHeight = (measure: Measure, size: number): number =>
  1.56 * textHeight(measure, size);

export interface TextStyle {
  size: number;
  /** Returns the width available to a line at the distance `top` from the first. */
  widthAt(top: number): number;
}

/** Breaks a text into lines at its spaces. Words are split only if they are wider than a line. */
export function linesOf(
  text: readonly Paragraph[],
  { size, widthAt }: TextStyle,
  measure: Measure,
): TextLine[] {
  const lines: TextLine[] = [];
  const step = lineHeight(measure, size);
  const blank = measure.width(' ', 'normal', size);
  const widthOf = (word: Word) =>
    word.runs.reduce((sum, { text, face }) => sum + measure.width(text, face, size), 0);
  const widthOfMarker = (marker: string) => measure.width(marker, 'normal', size) + blank;
  const indentFor = (marker: string) => Math.max(INDENT * size, widthOfMarker(marker));
  let top = 0;
  for (const paragraph of text) {
    if (paragraph.apart && lines.length) top += APART;
    const start = paragraph.lists.reduce((sum, marker) => sum + indentFor(marker), 0);
    const waiting = [...paragraph.words];
    let isFirst = true;
    do {
      const line: TextLine = { runs: [], top, words: [], paragraph, isFirst };
      const room = widthAt(top) - start;
      let x = 0;
      while (waiting.length) {
        const gap = line.words.length && !waiting[0].joined ? blank : 0;
        const width = widthOf(waiting[0]);
        if (x + gap + width > room + 0.01) {
          if (line.words.length) break;
          const [head, tail] = cutWord(waiting[0], room, size, measure);
          if (tail) waiting.splice(0, 1, head, tail);
        }
        const word = waiting.shift()!;
        place(line, word, start + x, gap, size, measure);
        x += gap + widthOf(word);
      }
      const { marker } = paragraph;
      if (marker && isFirst) {
        line.runs.unshift({ text: marker, face: 'normal', x: start - widthOfMarker(marker) });
      }
      lines.push(line);
      top += step;
      isFirst = false;
    } while (waiting.length);
  }
  return lines;
}

/** Adds a word to a line, and joins neighbouring text of the same style. */
function place(line: TextLine, word: Word, x: number, gap: number, size: number, measure: Measure) {
  let at = x + gap;
  word.runs.forEach((run, index) => {
    const last = line.runs.at(-1);
    const before = index || !gap ? '' : ' ';
    if (last && isSameStyle(last, run)) last.text += before + run.text;
    else {
      if (last) last.text += before;
      line.runs.push({ ...run, x: at });
    }
    at += measure.width(run.text, run.face, size);
  });
  line.words.push(word);
}

/**
 * Splits off the longest part of a word that fits, if possible after a hyphen or other punctuation
 * mark.
 */
function cutWord(word: Word, room: number, size: number, measure: Measure): [Word, Word?] {
  const letters = word.runs.flatMap((run) => lettersOf(run.text).map((text) => ({ ...run, text })));
  let width = 0;
  let count = letters.findIndex(({ text, face }) => {
    width += measure.width(text, face, size);
    return width > room;
  });
  if (count < 0) return [word];
  count = Math.max(1, count);
  // Not in a number, such as "10.15".
  const endsPart = (at: number) =>
    /^(?:[\u00a0\-–/;]|[,.](?!\d))/.test(letters[at].text + (letters[at + 1]?.text ?? ''));
  for (let mark = count; mark > 1; mark--) {
    if (!endsPart(mark - 1)) continue;
    count = mark;
    break;
  }
  if (count >= letters.length) return [word];
  const part = (some: Run[]) => some.reduce<Run[]>(joinRun, []);
  return [
    { ...word, runs: part(letters.slice(0, count)) },
    { runs: part(letters.slice(count)), joined: true },
  ];
}

/** Adds a run, or appends its text to the last one if both have the same style. */
export function joinRun(runs: Run[], run: Run): Run[] {
  const last = runs.at(-1);
  if (last && isSameStyle(last, run)) last.text += run.text;
  else runs.push({ ...run });
  return runs;
}

export const isSameStyle = (one: Run, other: Run): boolean =>
  one.face === other.face && !one.underline === !other.underline && !one.strike === !other.strike;

/** Returns the text of these lines, to be laid out in another width. */
export function textOf(lines: readonly TextLine[]): Paragraph[] {
  const text: Paragraph[] = [];
  let former: Paragraph | undefined;
  for (const { paragraph, words, isFirst } of lines) {
    const last = text.at(-1);
    if (last && paragraph === former) last.words.push(...words);
    else {
      const marker = isFirst ? paragraph.marker : undefined;
      text.push({ ...paragraph, words: [...words], marker });
    }
    former = paragraph;
  }
  return text;
}

export const plainText = (text: readonly Paragraph[]): string =>
  text
    .map(({ words }) =>
      words
        .map(
          ({ runs, joined }, at) => (at && !joined ? ' ' : '') + runs.map((r) => r.text).join(''),
        )
        .join(''),
    )
    .join('\n');
