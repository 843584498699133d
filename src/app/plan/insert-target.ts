import type { CustomPracticeBean } from '../core/records/custom-practice';
import type { PracticeVariantBean } from './practice-variant';

/** A diagram that a plan waits for: the block it goes into, and the picked item once there is one. */
export interface InsertTarget {
  /** Finds the block wherever it stands by now; the positions are those from before the search. */
  blockKey?: string;
  sectionIndex: number;
  practiceRowIndex: number;
  /** The column as laid out, the time column counted. */
  colIndex: number;
  /** The column in the record. */
  targetColIndex: number;
  noteIndex: number;
  sportCodeId?: number;
  attachment?: PracticeVariantBean | CustomPracticeBean;
}
