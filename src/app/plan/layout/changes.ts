import { addNote, deleteRecord, withoutDeleted, writeHeaderField } from '../plan-edits';
import type { ListedRecord, SectionPracticeBean, SessionEntityBean } from '../session-plan';
import { headerFieldNumber } from './cell-rows';
import { listAt, type PlanPosition, recordAt, rowAt } from './positions';

/** An edit of one of the plan's texts. */
export interface FieldEdit {
  value?: string;
  /** Path to the text, such as "sections[0].title". The positions don't count deleted records. */
  field: string;
  /** Path to the record to flag as modified. */
  modified?: string;
}

export interface Deletion {
  deleted: true;
  target: PlanPosition;
}

export interface NewBlock {
  newPracticeNote: true;
  target: Required<Pick<PlanPosition, 'sectionIndex' | 'practiceRowIndex' | 'column'>>;
  heading: string;
}

/** Applies a change to the plan; returns false if its target is missing. */
export function applyChange(
  plan: SessionEntityBean,
  change: FieldEdit | Deletion | NewBlock,
): boolean {
  if ('deleted' in change) return deleteAt(plan, change.target);
  if ('newPracticeNote' in change) {
    const row = rowAt(plan, change.target);
    if (row) addNote(row, change.target.column, change.heading);
    return !!row;
  }
  return writeField(plan, change);
}

function deleteAt(plan: SessionEntityBean, position: PlanPosition): boolean {
  const owned = listAt(plan, position);
  const record = recordAt(plan, position);
  if (!owned || !record) return false;
  deleteRecord(owned.list, record as ListedRecord, owned.parent);
  return true;
}

function writeField(plan: SessionEntityBean, { value, field, modified }: FieldEdit): boolean {
  const text = (value ?? '').replaceAll('`', "'");
  const number = headerFieldNumber(field);
  if (number !== undefined) return !!writeHeaderField(plan, number, text);
  const end = field.lastIndexOf('.');
  const owner = end < 0 ? plan : recordAtPath(plan, field.slice(0, end));
  if (!owner) return false;
  Object.assign(owner, { [field.slice(end + 1)]: text });
  const flagged = modified === undefined ? undefined : recordAtPath(plan, modified);
  if (flagged) Object.assign(flagged, { modified: true });
  return modified === undefined || !!flagged;
}

/** Returns the record at a path such as "sections[0].practices[2]". */
function recordAtPath(plan: SessionEntityBean, path: string): object | undefined {
  let record: object | undefined = plan;
  for (const [, list, position] of path.matchAll(/([a-zA-Z]+)\[(\d+)]/g)) {
    const records: ListedRecord[] | undefined = record && (record as never)[list];
    // Columns are never deleted one by one, so their index in the record is used as it is.
    record = (list === 'columns' ? records : withoutDeleted(records))?.[Number(position)];
  }
  return record;
}

/** Returns the row that a change may have made taller. */
export function rowOf(
  plan: SessionEntityBean,
  change: FieldEdit | Deletion | NewBlock,
): SectionPracticeBean | undefined {
  if ('deleted' in change) return undefined;
  if (!('field' in change)) return rowAt(plan, change.target);
  const path = /^sections\[\d+]\.practices\[\d+]/.exec(change.field)?.[0];
  return path === undefined ? undefined : (recordAtPath(plan, path) as SectionPracticeBean);
}

/** Returns the path to the record at a position, such as "sections[0].practices[2]". */
export function pathTo(position: PlanPosition): string {
  const { sectionIndex, practiceRowIndex, column, noteIndex, spIndex } = position;
  const steps = { practices: practiceRowIndex, columns: column, notes: noteIndex };
  return Object.entries({ ...steps, sessionPractices: spIndex }).reduce(
    (path, [list, position]) => (position === undefined ? path : `${path}.${list}[${position}]`),
    `sections[${sectionIndex}]`,
  );
}
