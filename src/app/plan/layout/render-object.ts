import type { PdfPracticeNote } from '../layout-model';
import type { SectionPracticeBean, SessionSectionBean } from '../session-plan';
import type { TemplateRow } from '../templates/plan-template';

/* A laid-out plan: its blocks in page order. Positions don't count deleted records. */

/** The rows above or below the plan's body, or those of the evaluation form. */
export interface CellsBlock {
  type: 'header' | 'footer' | 'evaluation';
  /** Always 0 in this layout. */
  headerHeight: number;
  rows: TemplateRow[];
}

export interface SectionHeadingBlock {
  type: 'sectionHeader';
  pdfLayout: { height: number };
  fontSize: number;
  /** The title in capitals. */
  heading: { sectionIndex: number; title: string; width: number; height: number };
  /** Only above the first section. */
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
  /** Only if the template has a time column. */
  duration?: string;
  columns: PageColumn[];
  record: SectionPracticeBean;
}

export interface PageColumn {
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
