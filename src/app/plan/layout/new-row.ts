import { addRow, renumber } from '../plan-edits';
import type { SectionPracticeBean, SessionSectionBean } from '../session-plan';
import { isTimeColumn, type PlanTemplate, type PracticeLayout } from '../templates/plan-template';
import { listIndex } from './positions';

/** A choice of columns for a new row. */
export type LayoutName = PracticeLayout['order'][number];

/** The column layouts that the user chooses from for a new row; nothing when there is no choice. */
export function columnChoice({
  columnHeaders,
  practiceLayout,
}: PlanTemplate): PracticeLayout | undefined {
  return columnHeaders.columns.length || !practiceLayout?.multiple ? undefined : practiceLayout;
}

/** How many columns a new row of the template has; none: the template takes no rows. */
export function newRowColumns(template: PlanTemplate, chosen?: LayoutName): number {
  const headers = template.columnHeaders.columns;
  if (headers.length) return headers.filter((one) => !isTimeColumn(one)).length;
  const layout = template.practiceLayout;
  if (!layout) return 0;
  const type = layout.multiple && layout[chosen ?? layout.order[0]];
  return (type || layout.typeDefault).columns.length;
}

/** Puts an empty row at the end of a section, or before the row at a position. */
export function insertRow(
  section: SessionSectionBean,
  columns: number,
  position?: number,
): SectionPracticeBean {
  const row = addRow(section, columns);
  const list = section.practices ?? [];
  if (position !== undefined) {
    list.pop();
    list.splice(listIndex(list, position), 0, row);
    renumber(list);
  }
  return row;
}
