import type { PlanTemplate, TemplateCell } from '../../plan/templates/plan-template';
import type { Paragraph, TextLine } from './text';

/*
 * A plan on its way to paper. The conversion fills in texts and pictures, the layout the boxes.
 * Sizes are points from the page's upper left corner.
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
  /** Below the section's title and the column headers. */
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

/** A block: its text runs beside its pictures where there is room, else below them. */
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
  /** What it shows, for those who hear the plan. */
  name: string;
  width: number;
  height: number;
}

/** A cell of the header, footer or evaluation. */
export interface PrintedCell {
  cell: TemplateCell;
  label: TextLine[];
  /** Room that the label takes on the value's own line. */
  labelWidth: number;
  lines: TextLine[];
  x: number;
  y: number;
  width: number;
  height: number;
  page: number;
}

/** A sheet of A4, and the part of it that the plan may fill. */
export interface Sheet {
  width: number;
  height: number;
  left: number;
  top: number;
  innerWidth: number;
  /** Where the room for the page's footer line begins. */
  bottom: number;
}

const [SHORT, LONG] = [595.28, 841.89];
const MARGIN = { top: 15, side: 15, bottom: 35 };

/** The code in the lower right corner is higher than the footer line. */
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

/** Where the next thing goes. */
export interface Spot {
  page: number;
  y: number;
}
