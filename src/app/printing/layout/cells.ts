import { getFieldValue } from '../../plan/layout/cell-rows';
import type { SessionEntityBean } from '../../plan/session-plan';
import { TemplateCell, type TemplateRow } from '../../plan/templates/plan-template';
import { LOGO } from '../../plan/templates/template-cells';
import { paragraphsOf } from './markup';
import type { PrintedCell, Sheet, Spot } from './printed-plan';
import { lineHeight, linesOf, type Measure, textHeight, textOf, type TextLine } from './text';

/*
 * Layout of the rows above and below a plan's practices: the header, the footer and the evaluation.
 */

export const CELL_PADDING = 4;
export const LABEL_SIZE = 6;
const TITLE_ROOM = 8;
const LOGO_HEIGHT = 13.3;
/** Width of the club's badge before the title, and of the gap after it. */
export const BADGE = { width: 23, gap: 5 };
/** Smallest width in points that remains for a value beside its label. */
const LEAST_VALUE_WIDTH = 30;

export const sizeOf = ({ fontSize }: TemplateCell): number => fontSize || 9;
export const isTitle = ({ name }: TemplateCell): boolean => name.toLowerCase() === 'title';

interface CellsKind {
  isHeader: boolean;
  /** Whether the club's badge is printed before the title. */
  hasBadge: boolean;
}

/** Calculates the size of each cell. All cells of a row are as high as the highest. */
export function calculateCells(
  rows: readonly TemplateRow[],
  plan: SessionEntityBean,
  { nominalWidth, sheet, ...kind }: CellsKind & { nominalWidth: number; sheet: Sheet },
  measure: Measure,
): PrintedCell[][] {
  const printed = rows.map(({ columns }) => {
    const widths = cellWidths(columns, sheet.innerWidth, nominalWidth);
    let x = sheet.left;
    const cells = columns.map((cell, index) => {
      const printedCell = calculateCell(cell, plan, { x, width: widths[index], ...kind }, measure);
      x += widths[index];
      return printedCell;
    });
    const height = Math.max(0, ...cells.map((cell) => cell.height));
    return cells.map((cell) => ({ ...cell, height }));
  });
  return printed.filter((cells) => cells.length);
}

/**
 * Returns the widths in points. In a template, 0 means a share of the remaining space, a value
 * below 1 a fraction of the page, and any other value the template's own units.
 */
function cellWidths(cells: TemplateCell[], whole: number, nominalWidth: number): number[] {
  const given = cells.map(({ width }) =>
    width < 1 ? width * whole : (whole * width) / nominalWidth,
  );
  const sharing = given.filter((width) => !width).length;
  const share = Math.max(0, whole - given.reduce((sum, width) => sum + width, 0)) / (sharing || 1);
  return given.map((width) => width || share);
}

function calculateCell(
  cell: TemplateCell,
  plan: SessionEntityBean,
  { x, width, isHeader, hasBadge }: CellsKind & { x: number; width: number },
  measure: Measure,
): PrintedCell {
  const size = sizeOf(cell);
  const inner = width - 2 * CELL_PADDING;
  const label = labelOf(cell, inner, measure);
  const labelWidth = cell.sideBySide ? widthOf(label, LABEL_SIZE, measure) : 0;
  const badgeWidth = hasBadge && isTitle(cell) ? BADGE.width + BADGE.gap : 0;
  const valueWidth = Math.max(LEAST_VALUE_WIDTH, inner - labelWidth - badgeWidth);
  const text = paragraphsOf(getFieldValue(plan, cell), cell.fontWeight || 'normal');
  const lines = linesOf(text, { size, widthAt: () => valueWidth }, measure);

  let height = 2 * CELL_PADDING + (hasTitleRoom(cell, isHeader) ? TITLE_ROOM : 0);
  if (label.length && !cell.sideBySide) height += labelHeight(label, measure) + CELL_PADDING;
  if (lines.length) {
    const last = lines[lines.length - 1].top;
    height += last + (cell.multiLine ? lineHeight(measure, size) : textHeight(measure, size));
  }
  if (label.length && cell.sideBySide) {
    height = Math.max(height, 2 * CELL_PADDING + lineHeight(measure, size));
  }
  if (isHeader && cell.image && cell.imageHeight > height) height = cell.imageHeight + TITLE_ROOM;
  if (isHeader && cell.image === LOGO) height = Math.max(height, LOGO_HEIGHT + 2 * CELL_PADDING);
  height = Math.max(height, cell.minHeight);
  return { cell, label, labelWidth, lines, x, y: 0, width, height, page: 0 };
}

function hasTitleRoom(cell: TemplateCell, isHeader: boolean): boolean {
  return isTitle(cell) || (isHeader && cell.name.toLowerCase() === 'problem to solve');
}

/** Returns the cell's name in capitals, with its line breaks. */
function labelOf(cell: TemplateCell, width: number, measure: Measure): TextLine[] {
  if (isTitle(cell) || !cell.name) return [];
  const text = paragraphsOf(cell.name.toUpperCase());
  return linesOf(text, { size: LABEL_SIZE, widthAt: () => width }, measure);
}

export const labelHeight = (label: readonly TextLine[], measure: Measure): number =>
  (label.at(-1)?.top ?? 0) + textHeight(measure, LABEL_SIZE);

function widthOf(lines: readonly TextLine[], size: number, measure: Measure): number {
  const ends = lines.flatMap(({ runs }) =>
    runs.map(({ x, text, face }) => x + measure.width(text, face, size)),
  );
  return ends.length ? Math.max(...ends) + CELL_PADDING : 0;
}

/**
 * Places rows below each other from `start` on, and adds pages as needed. Rows higher than a page
 * are split; a heading stays with the row below it.
 */
export function placeRows(
  rows: readonly PrintedCell[][],
  start: Spot & { gap?: number },
  sheet: Sheet,
  measure: Measure,
): { rows: PrintedCell[][]; end: Spot } {
  const waiting = [...rows];
  const placed: PrintedCell[][] = [];
  let { page } = start;
  let y = start.y + (start.gap ?? 0);
  for (let row = waiting.shift(); row; row = waiting.shift()) {
    const [{ height }] = row;
    const next = isHeadingRow(row) ? (waiting[0]?.[0].height ?? 0) : 0;
    const whole = sheet.bottom - sheet.top;
    const needed = height + next <= whole ? height + next : height;
    if (
      needed > sheet.bottom - y &&
      y > sheet.top &&
      (needed <= whole || sheet.bottom - y < whole / 4)
    ) {
      page++;
      y = sheet.top;
    }
    const room = sheet.bottom - y;
    let fitting = row;
    if (height > room) {
      const [head, rest] = cutCells(row, room, measure);
      fitting = head;
      waiting.unshift(rest);
    }
    placed.push(fitting.map((cell) => ({ ...cell, y, page })));
    y += fitting[0].height;
  }
  return { rows: placed, end: { page, y } };
}

/** Whether the row is only a heading for the rows below it. */
function isHeadingRow(row: readonly PrintedCell[]): boolean {
  return row.every(({ cell }) => !cell.borders && !cell.name && cell.sessionVar.includes(' '));
}

/** Splits a row at the height `room`; returns both parts. */
function cutCells(
  row: readonly PrintedCell[],
  room: number,
  measure: Measure,
): [PrintedCell[], PrintedCell[]] {
  const pairs = row.map((cell): [PrintedCell, PrintedCell] => {
    const size = sizeOf(cell.cell);
    const step = lineHeight(measure, size);
    const above = cell.label.length ? labelHeight(cell.label, measure) + CELL_PADDING : 0;
    const kept = cell.lines.filter(({ top }) => 2 * CELL_PADDING + above + top + step <= room);
    const count = Math.max(1, kept.length);
    const lines = linesOf(
      textOf(cell.lines.slice(count)),
      { size, widthAt: () => cell.width - 2 * CELL_PADDING },
      measure,
    );
    const { borders, fontSize, fontWeight, fontColour, width } = cell.cell;
    const look = new TemplateCell({ borders, fontSize, fontWeight, fontColour, width });
    const height = 2 * CELL_PADDING + (lines.length ? lines[lines.length - 1].top + step : 0);
    return [
      { ...cell, lines: cell.lines.slice(0, count), height: room },
      { ...cell, cell: look, label: [], labelWidth: 0, lines, height },
    ];
  });
  const restHeight = Math.max(...pairs.map(([, rest]) => rest.height));
  return [pairs.map(([head]) => head), pairs.map(([, rest]) => ({ ...rest, height: restHeight }))];
}
