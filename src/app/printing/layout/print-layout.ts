/*
 * Places a converted plan on its pages from top to bottom: header, body, then footer and
 * evaluation, each starting from the spot where the part before it ended. The steps for the body
 * work on `printed` itself, so the result shares its sections with the argument. Their order
 * matters, since notes are placed in rows that `fillPages` has already stretched.
 */
import type { SessionEntityBean } from '../../plan/session-plan';
import { calculateBody, fillPages, placeNotes } from './body';
import { calculateCells, placeRows } from './cells';
import { type PrintedCell, type PrintedPlan, type Sheet, sheetOf } from './printed-plan';
import type { Measure } from './text';

/** A plan with the position of all its texts and pictures. */
export interface PlanLayout extends PrintedPlan {
  sheet: Sheet;
  header: PrintedCell[][];
  /** The footer and the evaluation. */
  closing: PrintedCell[][];
  pages: number;
}

const GAP = 10;

/** Calculates the position of everything in a converted plan. */
export function layOut(
  printed: PrintedPlan,
  plan: SessionEntityBean,
  { hasCode, hasBadge, measure }: { hasCode: boolean; hasBadge: boolean; measure: Measure },
): PlanLayout {
  const { template } = printed;
  const sheet = sheetOf(template, hasCode);
  const cells = (rows: typeof template.header.rows, isHeader = false) =>
    calculateCells(
      rows,
      plan,
      { nominalWidth: template.width, sheet, isHeader, hasBadge },
      measure,
    );

  const header = placeRows(
    cells(template.header.rows, true),
    { page: 1, y: sheet.top },
    sheet,
    measure,
  );
  let end = calculateBody(printed, header.end, sheet, measure);
  fillPages(printed, sheet);
  placeNotes(printed, sheet, measure);

  const footer = cells(template.footer.rows);
  const evaluation = cells(template.evaluation.rows);
  // `end` moves on with each block, so the evaluation follows the footer. A block without rows is
  // skipped and leaves `end` alone, so it adds no gap.
  const closing = [footer, evaluation].flatMap((rows) => {
    if (!rows.length) return [];
    const placed = placeRows(rows, { ...end, gap: GAP }, sheet, measure);
    end = placed.end;
    return placed.rows;
  });
  return { ...printed, sheet, header: header.rows, closing, pages: end.page };
}
