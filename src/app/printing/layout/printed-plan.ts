import type { PlanTemplate, TemplateCell } from '../../plan/templates/plan-template';
import type { Paragraph, TextLine } from './text';

/*
 * A plan prepared for printing. `setupDoc` sets its texts and pictures, `layOut` the positions and
 * sizes. They are in points from the page's upper left corner.
 */

export interface PrintedPlan {
  template: PlanTemplate;
  sections: PrintedSection[];
}

export interface PrintedSection {
  title: string;
  rows: PrintedRow[];
}

export interface PrintedRow {
  title: string;
  columns: PrintedColumn[];
  /** Top of the row, below the section's title and the column headers. */
  y: number;
  height: number;
  page: number;
}

export interface PrintedColumn {
  isTime: boolean;
  x: number;
  width: number;
  notes: PrintedNote[];
}

/** A note. Its text is beside its pictures if there is room, otherwise below them. */
export interface PrintedNote {
  heading: string;
  text: Paragraph[];
  pictures: PrintedPicture[];
  lines: TextLine[];
  fontSize: number;
  isBeside: boolean;
  y: number;
  height: number;
}

export interface PrintedPicture {
  address: string;
  /** Description for screen readers. */
  name: string;
  width: number;
  height: number;
}

/** A cell of the header, footer or evaluation. */
export interface PrintedCell {
  cell: TemplateCell;
  label: TextLine[];
  /** Width of a label beside its value; otherwise 0. */
  labelWidth: number;
  lines: TextLine[];
  x: number;
  y: number;
  width: number;
  height: number;
  page: number;
}

/** An A4 page and the area for the plan's content. */
export interface Sheet {
  width: number;
  height: number;
  left: number;
  top: number;
  innerWidth: number;
  /** Top of the area for the page's footer line. */
  bottom: number;
}

const [SHORT, LONG] = [595.28, 841.89];
const MARGIN = { top: 15, side: 15, bottom: 35 };

/** Extra height for the QR code, which is higher than the footer line. */
const CODE_ROOM = 17;

export function sheetOf({ orientation }: PlanTemplate, hasCode: boolean): Sheet {
  const [width, height] = orientation === 'Landscape' ? [LONG, SHORT] : [SHORT, LONG];
  return {
    width,
    height,
    left: MARGIN.side,
    top: MARGIN.top,
    innerWidth: width - 2 * MARGIN.side,
    bottom: height - MARGIN.bottom - (hasCode ? CODE_ROOM : 0),
  };
}

/** Position of the next item. */
export interface Spot {
  page: number;
  y: number;
}
