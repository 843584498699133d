import type { CustomPracticeBean } from '../core/records/custom-practice';
import type { PracticeVariantBean } from './practice-variant';

/** The block that the user is choosing a diagram for, and the drill or item once it is chosen. */
export interface InsertTarget {
  /**
   * Key that finds the block even if it has moved since; the positions are those from before the
   * search.
   */
  blockKey?: string;
  sectionIndex: number;
  practiceRowIndex: number;
  /** Column on the page, counting the time column. */
  colIndex: number;
  /** Column in the record, without the time column. */
  targetColIndex: number;
  noteIndex: number;
  sportCodeId?: number;
  attachment?: PracticeVariantBean | CustomPracticeBean;
}
