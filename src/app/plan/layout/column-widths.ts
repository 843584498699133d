import {
  isTimeColumn,
  type PlanTemplate,
  type PracticeLayoutType,
} from '../templates/plan-template';
import { TIME_WIDTH } from './page-sizes';

type Columned = Pick<PlanTemplate, 'columnHeaders' | 'practiceLayout'>;

/** Whether the first column on the page shows the rows' times. That column isn't in the records. */
export function hasTimeColumn({ columnHeaders }: Columned): boolean {
  return isTimeColumn(columnHeaders.columns[0]);
}

/** Returns the widths of a row's columns on the page, including the time column. */
export function columnWidths(
  template: Columned,
  inner: number,
  /**
   * Number of columns in the row's record, and in the first row of its section, which sets the
   * shared widths.
   */
  columns: number,
  first = columns,
): number[] {
  const wanted = wantedWidths(template, columns);
  const free = wanted.filter((width) => !width).length;
  const share = free ? shareWidth(template, inner, first) / free : 0;
  // A row with fewer columns than its template may leave no width to share. Then share what is left
  // of the page.
  const rest = inner - wanted.reduce((sum, width) => sum + fixedWidth(width, inner), 0);
  return wanted.map(
    (width) => fixedWidth(width, inner) || share || (free > 1 ? Math.max(0, rest / free) : 0),
  );
}

/** Returns a column's width; one without a width takes what the time column leaves. */
export function drawnWidth(width: number, row: number): number {
  return width || row - TIME_WIDTH;
}

/** Returns the template's widths: 0 shares the rest, below 1 is a fraction of the page. */
function wantedWidths({ columnHeaders, practiceLayout }: Columned, columns: number): number[] {
  if (columnHeaders.columns.length) {
    return columnHeaders.columns.map((one) => (isTimeColumn(one) ? TIME_WIDTH : one.width));
  }
  return practiceLayout ? layoutType(practiceLayout, columns).columns : [];
}

function layoutType(
  { multiple, type2, type3, typeDefault }: NonNullable<PlanTemplate['practiceLayout']>,
  columns: number,
): PracticeLayoutType {
  return (multiple && { 2: type2, 3: type3 }[columns]) || typeDefault;
}

function fixedWidth(width: number, inner: number): number {
  return width < 1 ? width * inner : width;
}

/** Returns the width that is left for a column to which the template gives none. */
function shareWidth(template: Columned, inner: number, columns: number): number {
  const widths = wantedWidths(template, columns)
    .slice(0, columns)
    .map((width) => fixedWidth(width, inner));
  const unsized = columns - widths.filter((width) => width > 0).length;
  return unsized ? (inner - widths.reduce((sum, width) => sum + width, 0)) / unsized : 0;
}
