import { columnWidths } from '../../plan/layout/column-widths';
import { TIME_WIDTH } from '../../plan/layout/page-sizes';
import type { PlanTemplate } from '../../plan/templates/plan-template';
import { paragraphsOf } from './markup';
import { calculatePracticeNote, cutNote } from './notes';
import { PracticesTooLarge } from './print-errors';
import type {
  PrintedColumn,
  PrintedPlan,
  PrintedRow,
  PrintedSection,
  Sheet,
  Spot,
} from './printed-plan';
import { linesOf, type Measure, textHeight, type TextLine } from './text';

/* Places the sections of a plan on the pages. */

export const SECTION_SIZE = 10;
export const ROW_SIZE = 9;
export const COLUMN_SIZE = 6;
/** Number of rows that may be split before the plan counts as too large to print. */
const MOST_CUTS = 20;

export function titleLines(
  title: string,
  size: number,
  sheet: Sheet,
  measure: Measure,
): TextLine[] {
  return linesOf(paragraphsOf(title), { size, widthAt: () => sheet.innerWidth - 25 }, measure);
}

function titleHeight(title: string, size: number, padding: number, sheet: Sheet, measure: Measure) {
  const last = titleLines(title, size, sheet, measure).at(-1);
  return last ? last.top + textHeight(measure, size) + padding : 0;
}

/** Returns 0 except for the first row of a section, which has the section's title above it. */
export function calculateSessionSectionTitleHeight(
  { title, rows }: PrintedSection,
  row: PrintedRow,
  sheet: Sheet,
  measure: Measure,
): number {
  return row === rows[0] ? titleHeight(title, SECTION_SIZE, 15, sheet, measure) : 0;
}

export const calculateSectionPracticeTitleHeight = (
  { title }: PrintedRow,
  sheet: Sheet,
  measure: Measure,
): number => titleHeight(title, ROW_SIZE, 10, sheet, measure);

/** Height of the column titles above the plan's first row. */
export const columnHeadersHeight = ({ columnHeaders }: PlanTemplate, measure: Measure): number =>
  columnHeaders.columns.length ? textHeight(measure, COLUMN_SIZE) + 8 : 0;

/** Places all rows below the plan's header; returns the end of the last one. */
export function calculateBody(
  { template, sections }: PrintedPlan,
  start: Spot,
  sheet: Sheet,
  measure: Measure,
): Spot {
  let { page, y } = start;
  let isFirst = true;
  let cuts = 0;
  for (const section of sections) {
    // The list can grow in this loop, because the rest of a split row is inserted after it.
    for (let index = 0; index < section.rows.length; index++) {
      const row = section.rows[index];
      const above =
        calculateSessionSectionTitleHeight(section, row, sheet, measure) +
        (isFirst ? columnHeadersHeight(template, measure) : 0);
      const limit = sheet.bottom - sheet.top - above;
      calculateSectionPractice(row, template, { sheet, room: limit }, measure);
      let free = sheet.bottom - y - above;
      const rest = checkPageOverflow(row, { free, limit, sheet, isFirst }, measure);
      if (rest) {
        section.rows.splice(index + 1, 0, rest);
        if (++cuts >= MOST_CUTS) throw new PracticesTooLarge();
      }
      if (row.height > free + 0.01) {
        page++;
        y = sheet.top;
        free = limit;
      }
      row.page = page;
      row.y = y + above;
      y = row.y + row.height;
      isFirst = false;
    }
  }
  return { page, y };
}

function calculateSectionPractice(
  row: PrintedRow,
  template: PlanTemplate,
  { sheet, room }: { sheet: Sheet; room: number },
  measure: Measure,
): void {
  const title = calculateSectionPracticeTitleHeight(row, sheet, measure);
  const widths = columnWidths(template, sheet.innerWidth, {
    count: row.columns.length,
    timeWidth: TIME_WIDTH,
  });
  let x = sheet.left;
  row.columns.forEach((column, index) => {
    Object.assign(column, { x, width: widths[index] });
    x += column.width;
    for (const note of column.notes) {
      calculatePracticeNote(note, column.width, room - title, measure);
    }
  });
  row.height = rowHeight(row, title);
}

const rowHeight = ({ columns }: PrintedRow, title: number): number =>
  title + Math.max(0, ...columns.map(notesHeight));

const notesHeight = ({ notes }: PrintedColumn): number =>
  notes.reduce((sum, { height }) => sum + height, 0);

/**
 * Splits a row that is higher than a page. The row keeps what fits; the rest is returned as a new
 * row. The first part goes on the current page if at least a third of it is free. The plan's first
 * row is also split if it doesn't fit below the header, which would otherwise stand alone.
 */
export function checkPageOverflow(
  row: PrintedRow,
  {
    free,
    limit,
    sheet,
    isFirst = false,
  }: { free: number; limit: number; sheet: Sheet; isFirst?: boolean },
  measure: Measure,
): PrintedRow | undefined {
  const hasOwnPage = row.height <= limit + 0.01;
  if (hasOwnPage && (!isFirst || row.height <= free + 0.01)) return undefined;
  const title = calculateSectionPracticeTitleHeight(row, sheet, measure);
  const cutAt = (height: number) =>
    row.columns.map((column) => cutColumn(column, height - title, measure));
  let cut = free > limit / 3 ? cutAt(free) : [];
  const keepsAll = cut.length && cut.every(({ kept, rest }) => kept.length || !rest.length);
  if (!keepsAll && hasOwnPage) return undefined;
  if (!keepsAll) cut = cutAt(limit);
  const rest = row.columns.map((column, index) => ({ ...column, notes: cut[index].rest }));
  row.columns.forEach((column, index) => (column.notes = cut[index].kept));
  row.height = rowHeight(row, title);
  return { title: '', columns: rest, y: 0, height: 0, page: 0 };
}

function cutColumn(
  { notes, width }: PrintedColumn,
  room: number,
  measure: Measure,
): { kept: PrintedColumn['notes']; rest: PrintedColumn['notes'] } {
  let used = 0;
  const index = notes.findIndex(({ height }) => {
    used += height;
    return used > room + 0.01;
  });
  if (index < 0) return { kept: notes, rest: [] };
  const left = room - (used - notes[index].height);
  const { kept, rest } = cutNote(notes[index], width, left, index === 0, measure);
  return {
    kept: [...notes.slice(0, index), ...(kept ? [kept] : [])],
    rest: [...(rest ? [rest] : []), ...notes.slice(index + 1)],
  };
}

/**
 * Stretches the rows of all pages except the last, so that they reach the bottom. Rows without
 * notes, as in empty sections, keep their height.
 */
export function fillPages({ sections }: PrintedPlan, sheet: Sheet): void {
  const rows = sections.flatMap((section) => section.rows);
  const lastPage = rows.at(-1)?.page ?? 0;
  const hasNotes = ({ columns }: PrintedRow) => columns.some(({ notes }) => notes.length);
  for (const page of new Set(rows.map((row) => row.page))) {
    const own = rows.filter((row) => row.page === page);
    const last = own.at(-1);
    const filled = own.filter(hasNotes);
    if (page === lastPage || !last || !filled.length) continue;
    const spare = (sheet.bottom - last.y - last.height) / filled.length;
    let moved = 0;
    for (const row of own) {
      row.y += moved;
      if (!hasNotes(row)) continue;
      row.height += spare;
      moved += spare;
    }
  }
}

/**
 * Sets the position of each note, and spreads the spare height of a row over the notes of each
 * column.
 */
export function placeNotes({ sections }: PrintedPlan, sheet: Sheet, measure: Measure): void {
  for (const row of sections.flatMap((section) => section.rows)) {
    const top = row.y + calculateSectionPracticeTitleHeight(row, sheet, measure);
    for (const column of row.columns) {
      const spare = row.y + row.height - top - notesHeight(column);
      let y = top;
      for (const note of column.notes) {
        note.y = y;
        note.height += spare / column.notes.length;
        y += note.height;
      }
    }
  }
}
