import type { SessionEntityBean } from '../../plan/session-plan';
import { nameOf, row, text } from '../../plan/templates/template-cells';
import { calculateBody, fillPages, placeNotes } from './body';
import { calculateCells, placeRows } from './cells';
import { type PrintedCell, type PrintedPlan, type Sheet, sheetOf } from './printed-plan';
import type { Measure } from './text';

/** A plan with a place on a page for each of its words. */
export interface PlanLayout extends PrintedPlan {
  sheet: Sheet;
  header: PrintedCell[][];
  /** The footer, the evaluation, and in full what the header had to shorten. */
  closing: PrintedCell[][];
  pages: number;
}

const GAP = 10;

/** Lays a converted plan out from the header to the last row; each page is filled in turn. */
export function layOut(
  printed: PrintedPlan,
  plan: SessionEntityBean,
  { hasCode, measure }: { hasCode: boolean; measure: Measure },
): PlanLayout {
  const { template } = printed;
  const sheet = sheetOf(template, hasCode);
  const cells = (rows: typeof template.header.rows, isHeader = false) =>
    calculateCells(rows, plan, { nominalWidth: template.width, sheet, isHeader }, measure);

  const headerCells = cells(template.header.rows, true);
  const header = placeRows(headerCells.rows, { page: 1, y: sheet.top }, sheet, measure);
  let end = calculateBody(printed, header.end, sheet, measure);
  fillPages(printed, sheet);
  placeNotes(printed, sheet, measure);

  const footer = cells(template.footer.rows);
  const evaluation = cells(template.evaluation.rows);
  const tooLong = [headerCells, footer, evaluation].flatMap((part) => part.tooLong);
  const inFull = cells(
    tooLong.map((cell) =>
      row(text(`${nameOf(cell)} in full`, '', { sessionVar: cell.sessionVar })),
    ),
  );
  const closing = [footer, evaluation, inFull].flatMap(({ rows }, index) => {
    if (!rows.length) return [];
    // The evaluation follows the footer without a gap.
    const gap = index === 1 && footer.rows.length ? 0 : GAP;
    const placed = placeRows(rows, { ...end, gap }, sheet, measure);
    end = placed.end;
    return placed.rows;
  });
  return { ...printed, sheet, header: header.rows, closing, pages: end.page };
}
