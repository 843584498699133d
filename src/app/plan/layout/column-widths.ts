import {
  isTimeColumn,
  type PlanTemplate,
  type PracticeLayoutType,
} from '../templates/plan-template';
import { TIME_WIDTH } from './page-sizes';

type Columned = Pick<PlanTemplate, 'columnHeaders' | 'practiceLayout'>;

interface Columns {
  count: number;
  timeWidth: number;
  wanted?: number[];
}

const LEAST_WIDTH = 40;

/** Whether the first column on the page shows the rows' times. That column isn't in the records. */
export function hasTimeColumn({ columnHeaders }: Columned): boolean {
  return isTimeColumn(columnHeaders.columns[0]);
}

/**
 * Returns the widths of a row's columns in the editor, including the time column. A row has at least
 * the columns of its template; `columns` is the number in its record.
 */
export function pageColumnWidths(template: Columned, page: number, columns = 0): number[] {
  const wanted = wantedWidths(template, columns);
  const count = Math.max(wanted.length, columns + (hasTimeColumn(template) ? 1 : 0));
  return columnWidths(template, page, { count, timeWidth: TIME_WIDTH, wanted });
}

/**
 * Returns the widths of `count` columns, including the time column. Columns to which the template
 * gives no width share the rest of the page.
 */
export function columnWidths(
  template: Columned,
  page: number,
  { count, timeWidth, wanted = wantedWidths(template, count) }: Columns,
): number[] {
  const isTime = (index: number) => index === 0 && hasTimeColumn(template);
  const given = Array.from({ length: count }, (_, index) => {
    const width = isTime(index) ? timeWidth : (wanted[index] ?? 0);
    return width < 1 ? width * page : width;
  });
  const sharing = given.filter((width) => !width).length;
  const rest = page - given.reduce((sum, width) => sum + width, 0);
  if (!sharing || rest / sharing >= LEAST_WIDTH) {
    return given.map((width) => width || rest / sharing);
  }
  // The template has too few columns for this row, so all get the same width.
  const time = isTime(0) ? timeWidth : 0;
  const equal = (page - time) / (count - (time ? 1 : 0));
  return given.map((_, index) => (isTime(index) ? time : equal));
}

/** Returns the template's widths: 0 shares the rest, below 1 is a fraction of the page. */
function wantedWidths({ columnHeaders, practiceLayout }: Columned, columns: number): number[] {
  if (columnHeaders.columns.length) return columnHeaders.columns.map(({ width }) => width);
  return practiceLayout ? layoutType(practiceLayout, columns).columns : [];
}

function layoutType(
  { multiple, type2, type3, typeDefault }: NonNullable<PlanTemplate['practiceLayout']>,
  columns: number,
): PracticeLayoutType {
  return (multiple && { 2: type2, 3: type3 }[columns]) || typeDefault;
}
