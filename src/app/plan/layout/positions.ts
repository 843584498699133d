import { live } from '../plan-edits';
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

/** The place of a section, or of a row, block or diagram below it. */
export interface Place {
  sectionIndex: number;
  practiceRowIndex?: number;
  /** Column in the record, without the time column. */
  column?: number;
  noteIndex?: number;
  spIndex?: number;
}

export type PlacedRecord =
  SessionSectionBean | SectionPracticeBean | PracticeNoteBean | SessionPracticeBean;

/** A list in the plan, and the record to flag when it changes; none for the plan's own sections. */
export interface OwnedList {
  list: ListedRecord[];
  parent: { modified: boolean } | undefined;
}

/**
 * Returns the list that a place belongs to; nothing if its section, row, column or block is
 * missing.
 */
export function listAt(plan: SessionEntityBean, place: Place): OwnedList | undefined {
  const { sectionIndex, practiceRowIndex, column, noteIndex, spIndex } = place;
  if (practiceRowIndex === undefined) {
    return { list: (plan.sections ??= []), parent: undefined };
  }
  const section = live(plan.sections)[sectionIndex];
  if (!section) return undefined;
  if (column === undefined) return { list: (section.practices ??= []), parent: section };
  const columnRecord = columnAt(plan, { sectionIndex, practiceRowIndex, column });
  if (!columnRecord) return undefined;
  if (spIndex === undefined) return { list: (columnRecord.notes ??= []), parent: columnRecord };
  const block = live(columnRecord.notes)[noteIndex ?? -1];
  return block && { list: (block.sessionPractices ??= []), parent: block };
}

export function recordAt(plan: SessionEntityBean, place: Place): PlacedRecord | undefined {
  return live(listAt(plan, place)?.list)[ownIndex(place)] as PlacedRecord | undefined;
}

export function rowAt(
  plan: SessionEntityBean,
  { sectionIndex, practiceRowIndex }: Place,
): SectionPracticeBean | undefined {
  return live(live(plan.sections)[sectionIndex]?.practices)[practiceRowIndex ?? -1];
}

export function columnAt(plan: SessionEntityBean, place: Place): PracticeColumnBean | undefined {
  return rowAt(plan, place)?.columns?.[place.column ?? -1];
}

export function blockAt(plan: SessionEntityBean, place: Place): PracticeNoteBean | undefined {
  return live(columnAt(plan, place)?.notes)[place.noteIndex ?? -1];
}

/** Returns the place's position in its own list. */
export function ownIndex(place: Place): number {
  return place.spIndex ?? place.noteIndex ?? place.practiceRowIndex ?? place.sectionIndex;
}

/**
 * Returns the index in a list with deleted records for a position that doesn't count them; the
 * list's length if the position is past the end.
 */
export function listIndex(list: ListedRecord[], position: number): number {
  const record = live(list)[position];
  return record ? list.indexOf(record) : list.length;
}
