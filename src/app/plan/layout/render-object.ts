import type { PdfPracticeNote } from '../layout-model';
import type { SectionPracticeBean, SessionSectionBean } from '../session-plan';
import type { TemplateRow } from '../templates/plan-template';

/*
 * A laid-out plan: its blocks in the order of the page. Their positions count what the page shows,
 * so nothing that is flagged deleted.
 */

/** The rows above the plan's body, below it, or of the evaluation form after it. */
export interface CellsBlock {
  type: 'header' | 'footer' | 'evaluation';
  /** For a consumer that measures it. */
  headerHeight: number;
  rows: TemplateRow[];
}

export interface SectionHeadingBlock {
  type: 'sectionHeader';
  pdfLayout: { height: number };
  fontSize: number;
  /** The title in capitals. */
  heading: { sectionIndex: number; title: string; width: number; height: number };
  /** Above the first section only. */
  columnHeaders?: {
    width: number;
    height: number;
    columns: { title: string; width: number }[];
  };
}

export interface PracticeRowBlock {
  type: 'sessionPracticeRow';
  sectionIndex: number;
  practiceIndex: number;
  width: number;
  /** In capitals. */
  title: string;
  /** Where the template has a time column. */
  duration?: string;
  columns: PageColumn[];
  record: SectionPracticeBean;
}

export interface PageColumn {
  /** 0 takes what the time column leaves: see `drawnWidth`. */
  width: number;
  isTime?: true;
  pdfPracticeNotes: PdfPracticeNote[];
}

export type RenderObject = CellsBlock | SectionHeadingBlock | PracticeRowBlock;

export interface PageSection {
  header: SectionHeadingBlock;
  practiceRows: PracticeRowBlock[];
  record: SessionSectionBean;
}
