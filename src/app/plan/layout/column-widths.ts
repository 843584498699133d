import {
  isTimeColumn,
  type PlanTemplate,
  type PracticeLayoutType,
} from '../templates/plan-template';
import { TIME_WIDTH } from './page-sizes';

type Columned = Pick<PlanTemplate, 'columnHeaders' | 'practiceLayout'>;

/** Whether the first column on the page shows the rows' times; the records have no such column. */
export function hasTimeColumn({ columnHeaders }: Columned): boolean {
  return isTimeColumn(columnHeaders.columns[0]);
}

/** The widths of a row's columns on the page, the time column's included. */
export function columnWidths(
  template: Columned,
  inner: number,
  /** Columns in the row's record, and in that of its section's first row, which sets the shares. */
  columns: number,
  first = columns,
): number[] {
  const wanted = wantedWidths(template, columns);
  const free = wanted.filter((width) => !width).length;
  const share = free ? shareWidth(template, inner, first) / free : 0;
  // A row with fewer columns than its template leaves nothing to share: then the page itself does.
  const rest = inner - wanted.reduce((sum, width) => sum + fixedWidth(width, inner), 0);
  return wanted.map(
    (width) => fixedWidth(width, inner) || share || (free > 1 ? Math.max(0, rest / free) : 0),
  );
}

/** A column without a width takes what the time column leaves. */
export function drawnWidth(width: number, row: number): number {
  return width || row - TIME_WIDTH;
}

/** As the template names them: 0 shares the rest, below 1 is a fraction of the page. */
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

/** What a row leaves for each of its columns that the template gives no width. */
function shareWidth(template: Columned, inner: number, columns: number): number {
  const widths = wantedWidths(template, columns)
    .slice(0, columns)
    .map((width) => fixedWidth(width, inner));
  const unsized = columns - widths.filter((width) => width > 0).length;
  return unsized ? (inner - widths.reduce((sum, width) => sum + width, 0)) / unsized : 0;
}
