/*
 * How a plan looks on paper and in the editor. A layout builds a fresh template, writes computed
 * sizes into its cells and drops it; a plan keeps only the template's key.
 */

export interface PlanTemplate {
  /** Nominal page width on which fixed cell widths are measured. */
  width: number;
  orientation: 'Portrait' | 'Landscape';
  documentName: string;
  /** Scale of the diagrams in per cent, for plans that set none. */
  movieScale: number;
  header: { rows: TemplateRow[] };
  footer: { rows: TemplateRow[] };
  evaluation: { rows: TemplateRow[] };
  columnHeaders: ColumnHeaders;
  /** Column layouts to choose from, where there are no column headers. */
  practiceLayout?: PracticeLayout;
}

/** The plan's own texts that a cell can show and edit. */
export const PLAN_FIELDS = ['title', 'date', 'venue', 'equipment', 'purpose'] as const;
export type PlanField = (typeof PLAN_FIELDS)[number];

/** The computed box of a cell. */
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
  /** Drawn as a box. */
  borders = true;
  printDisplay = true;
  fontColour = '';
  /** 0 takes the default size. */
  fontSize = 0;
  fontWeight: '' | 'bold' = '';
  image = '';
  imageWidth = 0;
  imageHeight = 0;
  minHeight = 0;
  multiLine = false;
  /** The label; a line break starts a new line. */
  name = '';
  /** The plan's field that the cell shows and edits; a text with a blank is a fixed heading. */
  sessionVar = '';
  /** Label and value on one line. */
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
    /** Rows may differ in their layout. */
    public multiple: boolean,
    /** Offered for a new row; the first is the default. */
    public order: ('type2' | 'type3')[],
    public type2: PracticeLayoutType,
    public type3: PracticeLayoutType,
  ) {}
}
