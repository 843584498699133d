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
 * Where things stand in a plan. The page shows no record that is flagged deleted, so a position
 * counts the others only. Columns are addressed by their place in the row's record.
 */

/** The place of a section, or of a row, block or diagram below it. */
export interface Place {
  sectionIndex: number;
  practiceRowIndex?: number;
  /** The column of the record: without the time column. */
  column?: number;
  noteIndex?: number;
  spIndex?: number;
}

export type PlacedRecord =
  SessionSectionBean | SectionPracticeBean | PracticeNoteBean | SessionPracticeBean;

/** A list of the plan and the record that holds it; the plan itself is not flagged by its list. */
export interface OwnedList {
  list: ListedRecord[];
  parent: { modified: boolean } | undefined;
}

/** The list in which a place lies; nothing when its section, row, column or block is not there. */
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

/** The record at a place. */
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

/** The place's position in its own list. */
export function ownIndex(place: Place): number {
  return place.spIndex ?? place.noteIndex ?? place.practiceRowIndex ?? place.sectionIndex;
}

/** Where a position lies in a list that still holds deleted records; its end for one behind all. */
export function listIndex(list: ListedRecord[], position: number): number {
  const record = live(list)[position];
  return record ? list.indexOf(record) : list.length;
}
