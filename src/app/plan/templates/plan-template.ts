/*
 * How a plan looks on paper and in the editor. Each layout creates a new template and writes the
 * computed sizes into its cells; a plan stores only the template's key.
 */

export interface PlanTemplate {
  /** Nominal page width; fixed cell widths are relative to it. */
  width: number;
  orientation: 'Portrait' | 'Landscape';
  documentName: string;
  /** Scale of the diagrams in per cent, if the plan sets none. */
  movieScale: number;
  header: { rows: TemplateRow[] };
  footer: { rows: TemplateRow[] };
  evaluation: { rows: TemplateRow[] };
  columnHeaders: ColumnHeaders;
  /** Column layouts to choose from, if there are no column headers. */
  practiceLayout?: PracticeLayout;
}

/** The plan's own texts that a cell can show and edit. */
export const PLAN_FIELDS = ['title', 'date', 'venue', 'equipment', 'purpose'] as const;
export type PlanField = (typeof PLAN_FIELDS)[number];

/** Computed size and position of a cell. */
export class PdfLayout {
  height = 0;
  label = '';
  labelWidth = 0;
  pageNumber = 0;
  textLines: string[] = [];
  textLineWidth = 0;
  width = 0;
  x = 10;
  y = 10;
}

export class TemplateCell {
  backgroundColour = '';
  /** Draws a box around the cell. */
  borders = true;
  printDisplay = true;
  fontColour = '';
  /** 0 uses the default size. */
  fontSize = 0;
  fontWeight: '' | 'bold' = '';
  image = '';
  imageWidth = 0;
  imageHeight = 0;
  minHeight = 0;
  multiLine = false;
  /** The label; a line break starts a new line. */
  name = '';
  /** The plan's field that the cell shows and edits; a text with a space is a fixed heading. */
  sessionVar = '';
  /** Puts the label and the value on one line. */
  sideBySide = false;
  textAlign: '' | 'left' | 'center' | 'right' = '';
  /** 0 shares the rest of the row, below 1 is a fraction of it, else nominal units. */
  width = 0;
  readonly pdfLayout = new PdfLayout();
  htmlText = '';

  constructor(values: Partial<TemplateCell> = {}) {
    Object.assign(this, values);
  }
}

export class TemplateRow {
  constructor(public columns: TemplateCell[] = []) {}
}

export interface ColumnHeader {
  title: string;
  width: number;
}

/** Whether a column shows the times of the rows; other columns are stored in the plan. */
export const isTimeColumn = (header?: ColumnHeader): boolean => header?.title === 'Time';

export class ColumnHeaders {
  constructor(public columns: ColumnHeader[] = []) {}
}

export interface PracticeLayoutType {
  title: string;
  columns: number[];
}

export class PracticeLayout {
  readonly typeDefault: PracticeLayoutType = { title: '2 Columns', columns: [0.5, 0.5] };

  constructor(
    /** Whether rows can have different layouts. */
    public multiple: boolean,
    /** The choices for a new row; the first is the default. */
    public order: ('type2' | 'type3')[],
    public type2: PracticeLayoutType,
    public type3: PracticeLayoutType,
  ) {}
}
