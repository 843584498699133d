import { TEXT_WIDTH } from '../../plan/layout/page-sizes';
import { noteStyleOf } from '../../plan/plan-styles';
import { htmlToText } from '../../ui/texts';
import type { PrintedNote, PrintedPicture } from './printed-plan';
import {
  lineHeight,
  linesOf,
  type Measure,
  type Paragraph,
  textHeight,
  textOf,
  type TextLine,
} from './text';

/* Layout of the notes in a practice row: a heading, pictures, and text beside or below them. */

export const PADDING = 5;
export const BODY_SIZE = 9;
export const HEADING_SIZE = 10;
/** A picture fills its column if less than this would be left beside it, in points. */
const LEAST_TEXT_WIDTH = 30;
const LEAST_SIZE = 6;
const ICON_ROOM = 23.5;

/** Distance from the left edge to the heading's text, which follows the icon if there is one. */
export const headingLeft = (heading: string, width: number): number =>
  width < 40 ? notePadding(width) : 2 * PADDING + (noteStyleOf(heading) ? ICON_ROOM : 0);

export function headingLines(heading: string, width: number, measure: Measure): TextLine[] {
  const style = noteStyleOf(heading);
  const room = width - 2 * headingLeft(heading, width);
  const words = (style?.title ?? htmlToText(heading)).split(/\s+/).filter(Boolean);
  const text: Paragraph = {
    words: words.map((word) => ({ runs: [{ text: word, face: 'normal' }] })),
    lists: [],
    apart: false,
  };
  return words.length ? linesOf([text], { size: HEADING_SIZE, widthAt: () => room }, measure) : [];
}

export function calculatePracticeNoteHeadingHeight(
  heading: string,
  width: number,
  measure: Measure,
): number {
  const last = headingLines(heading, width, measure).at(-1);
  if (!last) return 0;
  return last.top + textHeight(measure, HEADING_SIZE) + (noteStyleOf(heading) ? 20 : 10);
}

/** Narrow columns, such as the one for minutes, have less space at their sides. */
export const notePadding = (width: number): number => (width < 40 ? 2 : PADDING);

/**
 * Calculates the sizes of a note's pictures and lines. `room` is the height available on a page.
 */
export function calculatePracticeNote(
  note: PrintedNote,
  width: number,
  room: number,
  measure: Measure,
): void {
  const inner = width - 2 * notePadding(width);
  const headingHeight = calculatePracticeNoteHeadingHeight(note.heading, width, measure);
  const limit = room - headingHeight - 2 * PADDING;
  note.pictures = note.pictures.map((picture) => fitPicture(picture, inner, limit));
  const widest = Math.max(0, ...note.pictures.map((picture) => picture.width));
  const beside = inner - widest - PADDING;
  note.isBeside = widest > 0 && width - widest >= TEXT_WIDTH;
  note.fontSize = fontSizeFor(note.text, inner, measure);

  const breakLines = (widthAt: (top: number) => number) =>
    linesOf(note.text, { size: note.fontSize, widthAt }, measure);
  const stack = picturesHeight(note);
  const step = lineHeight(measure, note.fontSize);
  if (note.isBeside) {
    note.lines = breakLines(() => beside);
    // Continue in full width below the pictures, unless only a line or two would be left.
    if ((note.lines.at(-1)?.top ?? 0) > stack + step) {
      note.lines = breakLines((top) => (top < stack ? beside : inner));
    }
  } else {
    note.lines = breakLines(() => inner);
  }
  note.height = noteHeight(note, width, measure);
}

/**
 * Fits a picture to the column. It takes the full width if there is no room for text beside it, but
 * is never higher than `limit`.
 */
function fitPicture(picture: PrintedPicture, inner: number, limit: number): PrintedPicture {
  const fillsWidth = inner - picture.width - PADDING < LEAST_TEXT_WIDTH;
  const width = fillsWidth ? inner : picture.width;
  const height = (picture.height * width) / picture.width;
  return height > limit
    ? { ...picture, width: (width * limit) / height, height: limit }
    : { ...picture, width, height };
}

/** Returns the font size. In a very narrow column, text shrinks so that words don't break. */
function fontSizeFor(text: readonly Paragraph[], inner: number, measure: Measure): number {
  if (inner > LEAST_TEXT_WIDTH) return BODY_SIZE;
  const widths = text.flatMap(({ words }) =>
    words.map(({ runs }) =>
      runs.reduce((sum, run) => sum + measure.width(run.text, run.face, BODY_SIZE), 0),
    ),
  );
  const fitting = (BODY_SIZE * inner) / Math.max(inner, ...widths);
  return fitting < LEAST_SIZE ? BODY_SIZE : fitting;
}

export function picturesHeight({ pictures }: PrintedNote): number {
  const gaps = PADDING * Math.max(0, pictures.length - 1);
  return pictures.reduce((sum, { height }) => sum + height, gaps);
}

/** Distance from the top of the note to its text. */
export function textTop(note: PrintedNote, width: number, measure: Measure): number {
  const above = calculatePracticeNoteHeadingHeight(note.heading, width, measure) + PADDING;
  return note.pictures.length && !note.isBeside ? above + picturesHeight(note) + PADDING : above;
}

function noteHeight(note: PrintedNote, width: number, measure: Measure): number {
  const heading = calculatePracticeNoteHeadingHeight(note.heading, width, measure);
  const last = note.lines.at(-1);
  const text = last ? last.top + 2 * lineHeight(measure, note.fontSize) : 0;
  const besideOrBelow = textTop(note, width, measure) - PADDING + text;
  const height = Math.max(heading + picturesHeight(note), last ? besideOrBelow : heading);
  return height && height + 2 * PADDING;
}

/**
 * Splits a note at the height `room`. Only text is split, or pictures that are too high for one
 * page together. Anything else moves to the next page as a whole, together with its heading.
 */
export function cutNote(
  note: PrintedNote,
  width: number,
  room: number,
  isFirst: boolean,
  measure: Measure,
): { kept?: PrintedNote; rest?: PrintedNote } {
  const heading = calculatePracticeNoteHeadingHeight(note.heading, width, measure);
  const roomForPictures = room - heading - 2 * PADDING;
  const hasRoom = picturesHeight(note) <= roomForPictures + 0.01;
  if (!hasRoom && (!isFirst || note.pictures.length < 2)) return { rest: note };
  const pictures = hasRoom ? note.pictures.length : picturesThatFit(note, roomForPictures);
  const top = textTop(note, width, measure);
  const step = lineHeight(measure, note.fontSize);
  // Text below the pictures moves on with them.
  const count =
    hasRoom || note.isBeside
      ? note.lines.filter((line) => top + line.top + 2 * step + PADDING <= room + 0.01).length
      : 0;
  if (!count && !note.pictures.length) return { rest: note };
  const kept = {
    ...note,
    pictures: note.pictures.slice(0, pictures),
    lines: note.lines.slice(0, count),
  };
  kept.height = noteHeight(kept, width, measure);
  const rest = {
    ...note,
    heading: '',
    pictures: note.pictures.slice(pictures),
    text: textOf(note.lines.slice(count)),
    lines: [],
    y: 0,
    height: 0,
  };
  return { kept, rest: rest.text.length || rest.pictures.length ? rest : undefined };
}

function picturesThatFit({ pictures }: PrintedNote, room: number): number {
  let height = 0;
  const count = pictures.findIndex((picture) => {
    height += picture.height + PADDING;
    return height - PADDING > room;
  });
  return Math.max(1, count);
}
