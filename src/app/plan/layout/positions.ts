import { withoutDeleted } from '../plan-edits';
import type {
  ListedRecord,
  PracticeColumnBean,
  PracticeNoteBean,
  SectionPracticeBean,
  SessionEntityBean,
  SessionPracticeBean,
  SessionSectionBean,
} from '../session-plan';

/*
 * Positions in a plan. They don't count records that are flagged deleted, because the page doesn't
 * show them. Columns are counted as in the row's record.
 */

/** The position of a section, or of a row, block or diagram below it. */
export interface PlanPosition {
  sectionIndex: number;
  practiceRowIndex?: number;
  /** Column in the record, without the time column. */
  column?: number;
  noteIndex?: number;
  spIndex?: number;
}

export type PlanItem =
  SessionSectionBean | SectionPracticeBean | PracticeNoteBean | SessionPracticeBean;

/** A list in the plan, and the record to flag when it changes; none for the plan's own sections. */
export interface OwnedList {
  list: ListedRecord[];
  parent: { modified: boolean } | undefined;
}

/**
 * Returns the list that a position belongs to; nothing if its section, row, column or block is
 * missing.
 */
export function listAt(plan: SessionEntityBean, position: PlanPosition): OwnedList | undefined {
  const { sectionIndex, practiceRowIndex, column, noteIndex, spIndex } = position;
  if (practiceRowIndex === undefined) {
    return { list: (plan.sections ??= []), parent: undefined };
  }
  const section = withoutDeleted(plan.sections)[sectionIndex];
  if (!section) return undefined;
  if (column === undefined) return { list: (section.practices ??= []), parent: section };
  const columnRecord = columnAt(plan, { sectionIndex, practiceRowIndex, column });
  if (!columnRecord) return undefined;
  if (spIndex === undefined) return { list: (columnRecord.notes ??= []), parent: columnRecord };
  const block = withoutDeleted(columnRecord.notes)[noteIndex ?? -1];
  return block && { list: (block.sessionPractices ??= []), parent: block };
}

export function recordAt(plan: SessionEntityBean, position: PlanPosition): PlanItem | undefined {
  const items = withoutDeleted(listAt(plan, position)?.list) as PlanItem[];
  return items[ownIndex(position)];
}

export function rowAt(
  plan: SessionEntityBean,
  { sectionIndex, practiceRowIndex }: PlanPosition,
): SectionPracticeBean | undefined {
  const section = withoutDeleted(plan.sections)[sectionIndex];
  return withoutDeleted(section?.practices)[practiceRowIndex ?? -1];
}

export function columnAt(
  plan: SessionEntityBean,
  position: PlanPosition,
): PracticeColumnBean | undefined {
  return rowAt(plan, position)?.columns?.[position.column ?? -1];
}

export function blockAt(
  plan: SessionEntityBean,
  position: PlanPosition,
): PracticeNoteBean | undefined {
  return withoutDeleted(columnAt(plan, position)?.notes)[position.noteIndex ?? -1];
}

/** Returns the index of a position's item in its own list. */
export function ownIndex(position: PlanPosition): number {
  return (
    position.spIndex ?? position.noteIndex ?? position.practiceRowIndex ?? position.sectionIndex
  );
}

/**
 * Returns the index in a list with deleted records for a position that doesn't count them; the
 * list's length if the position is past the end.
 */
export function listIndex(list: ListedRecord[], position: number): number {
  const record = withoutDeleted(list)[position];
  return record ? list.indexOf(record) : list.length;
}
