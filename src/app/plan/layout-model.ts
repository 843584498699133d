import { reduceNote } from './note-text';
import type { PracticeNoteBean, SessionPracticeBean } from './session-plan';
import { StandardLandscapeTemplate } from './templates/landscape-templates';
import { type PlanTemplate, TemplateCell, TemplateRow } from './templates/plan-template';

/*
 * The result of a plan's layout: texts and pictures with their positions, sizes, line counts and
 * pages. Sizes are points in the editor and pixels of the document in print.
 */

/** The root of a print layout. */
export class PdfSession {
  headerHeight = 0;
  footerHeight = 0;
  evaluationHeight = 0;
  template: PlanTemplate = new StandardLandscapeTemplate();

  constructor(
    public doc: unknown,
    public pdfSessionSections: PdfSessionSection[],
  ) {}
}

/** The root of the editor's layout. */
export class SessionOverview {
  headerHeight = 0;
  footerHeight = 0;
  template: PlanTemplate = new StandardLandscapeTemplate();

  constructor(public pdfSessionSections: PdfSessionSection[]) {}
}

export class PdfSessionSection {
  constructor(
    public title: string,
    public pdfSectionPractices: PdfSectionPractice[],
  ) {}
}

/** One row. */
export class PdfSectionPractice {
  x = 0;
  y = 0;
  height = 60;
  pageNumber = 1;

  constructor(
    public title: string,
    public pdfPracticeColumns: PdfPracticeColumn[],
    public duration: string,
  ) {}
}

export class PdfPracticeColumn {
  x = 0;
  y = 0;
  /** 0 until it is given; the layout then shares the free width. */
  width = 0;
  height = 0;
  maxLineWidth = 0;
  /** Shows the row's duration. */
  timeColumn = false;

  constructor(public pdfPracticeNotes: PdfPracticeNote[]) {}
}

/** One block of notes. The editor keeps its markup; print turns it into plain text. */
export class PdfPracticeNote {
  x = 0;
  y = 0;
  width = 0;
  height = 0;
  textLinesCount = 1;
  /** Width of the lines beside the diagrams; -1 until known, 0 when the text runs below them. */
  wrappingTextWidth = -1;
  wrappingTextLines: string[] = [];
  remainingTextLines: string[] = [];
  includesHTML = false;
  sessionPracticesHeight = 0;
  sessionPracticeLineCount = 0;
  readonly imagesHeight: number;

  constructor(
    public heading: string,
    public notes: string,
    public displayHTML: boolean,
    public pdfSessionPractices: PdfSessionPractice[],
    public keepHTML = false,
    /** The block's record; only in the editor. */
    readonly record?: PracticeNoteBean,
  ) {
    if (!keepHTML) Object.assign(this, reduceNote(notes, displayHTML));
    this.imagesHeight = (pdfSessionPractices ?? []).reduce(
      (sum, { imageHeight }) => sum + imageHeight,
      0,
    );
  }
}

/** One diagram's picture. */
export class PdfSessionPractice {
  x = 0;
  y = 0;

  constructor(
    public image: string,
    public imageWidth: number,
    public imageHeight: number,
    public sessp?: SessionPracticeBean,
  ) {}
}

const cellCursor = () => ({
  row: { pdfRow: new TemplateRow(), index: 0, distributedColumnWidth: 0 },
  column: { pdfColumn: new TemplateCell(), index: 0 },
});

/** The current position of a layout while it goes through the plan. */
export class PdfLayoutCursor {
  header = cellCursor();
  footer = { ...cellCursor(), lastSPY: 0, pageNumber: 0 };
  evaluation = { ...cellCursor(), lastSPY: 0, pageNumber: 0 };
  pc = {
    pdfPC: new PdfPracticeColumn([]),
    index: 0,
    paddedWidth: 0,
    maxPaddedHeight: 0,
    totalColumnHeight: 0,
  };
  pn = { pdfPN: new PdfPracticeNote('', '', false, []), index: 0, smallestWrapWidth: -1 };
  sessp = { pdfSessP: new PdfSessionPractice('', 0, 0), index: 0 };
}
