import type { SessionEntityBean } from '../session-plan';
import { PLAN_FIELDS, type PlanTemplate, type TemplateCell } from '../templates/plan-template';
import { PADDING } from './page-sizes';
import type { CellsBlock } from './render-object';

const LABEL_HEIGHT = 6 + PADDING.header;
const FONT_SIZE = 9;
const HEADING_SIZE = 11;

/**
 * Returns the text that a cell shows. A `sessionVar` with a space is a heading that all plans
 * share.
 */
export function getFieldValue(
  plan: Partial<SessionEntityBean>,
  { sessionVar }: Pick<TemplateCell, 'sessionVar'>,
): string {
  const number = headerFieldNumber(sessionVar);
  if (number !== undefined) return plan.headerFields?.[number]?.value ?? '';
  const field = PLAN_FIELDS.find((name) => name === sessionVar);
  if (field) return plan[field] ?? '';
  return isFixedHeading(sessionVar) ? sessionVar : '';
}

/** Returns the number of the header field that a path names, if it names one. */
export function headerFieldNumber(field: string): number | undefined {
  const number = /^headerFields\[(\d+)]/.exec(field)?.[1];
  return number === undefined ? undefined : Number(number);
}

const isFixedHeading = (sessionVar: string): boolean => sessionVar.indexOf(' ') > 0;

/** Lays out one area of the template; returns nothing for an area without rows. */
export function layoutCells(
  type: CellsBlock['type'],
  plan: SessionEntityBean,
  template: PlanTemplate,
  inner: number,
): CellsBlock | undefined {
  const { rows } = template[type];
  if (!rows.length) return undefined;
  const keepsTitle = type === 'header' && (plan.template ?? '').includes('fenk');
  for (const { columns } of rows) {
    setWidths(columns, template.width, inner);
    for (const cell of columns) {
      cell.htmlText = getFieldValue(plan, cell);
      cell.pdfLayout.label = labelOf(cell, keepsTitle);
      if (type === 'evaluation' && isFixedHeading(cell.sessionVar)) {
        Object.assign(cell, { sessionVar: '', fontSize: HEADING_SIZE });
      }
    }
    const height = Math.max(...columns.map((cell) => cellHeight(cell, type, keepsTitle)));
    for (const { pdfLayout } of columns) pdfLayout.height = height;
  }
  return { type, headerHeight: 0, rows };
}

function setWidths(cells: TemplateCell[], nominal: number, inner: number): void {
  const widths = cells.map(({ width }) => (width < 1 ? width * inner : (inner * width) / nominal));
  const free = widths.filter((width) => !width).length;
  const share = (inner - widths.reduce((sum, width) => sum + width, 0)) / free;
  cells.forEach(({ pdfLayout }, index) => (pdfLayout.width = widths[index] || share));
}

const isTitle = ({ name }: TemplateCell): boolean => name.toLowerCase() === 'title';

function labelOf(cell: TemplateCell, keepsTitle: boolean): string {
  if (isTitle(cell) && !keepsTitle) return '';
  return cell.name.toUpperCase().replaceAll('\n', '<br>');
}

/** Returns a cell's height from its font size, without measuring the text. */
function cellHeight(cell: TemplateCell, type: CellsBlock['type'], keepsTitle: boolean): number {
  let height = 2 * PADDING.header;
  if (isTitle(cell) && !keepsTitle) height += 8;
  if (cell.pdfLayout.label && !cell.sideBySide) height += LABEL_HEIGHT;
  if (!cell.multiLine) height += cell.fontSize || FONT_SIZE;
  if (type === 'header' && cell.image && cell.imageHeight > height) {
    height = cell.imageHeight + 2 * PADDING.header;
  }
  return Math.max(height, cell.minHeight);
}
