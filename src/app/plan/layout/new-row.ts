import { addRow, renumber } from '../plan-edits';
import type { SectionPracticeBean, SessionSectionBean } from '../session-plan';
import { isTimeColumn, type PlanTemplate, type PracticeLayout } from '../templates/plan-template';
import { listIndex } from './positions';

/** Name of a column layout for a new row. */
export type LayoutName = PracticeLayout['order'][number];

/** Returns the column layouts to choose from for a new row; nothing if there is no choice. */
export function columnChoice({
  columnHeaders,
  practiceLayout,
}: PlanTemplate): PracticeLayout | undefined {
  return columnHeaders.columns.length || !practiceLayout?.multiple ? undefined : practiceLayout;
}

/** Returns the number of columns in a new row; 0 if the template takes no rows. */
export function newRowColumns(template: PlanTemplate, chosen?: LayoutName): number {
  const headers = template.columnHeaders.columns;
  if (headers.length) return headers.filter((one) => !isTimeColumn(one)).length;
  const layout = template.practiceLayout;
  if (!layout) return 0;
  const type = layout.multiple && layout[chosen ?? layout.order[0]];
  return (type || layout.typeDefault).columns.length;
}

/** Inserts an empty row before the one at a position, or at the end of a section. */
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
