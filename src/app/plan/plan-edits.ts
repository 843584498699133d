import {
  type HeaderField,
  type ListedRecord,
  PracticeColumnBean,
  PracticeNoteBean,
  SectionPracticeBean,
  type SessionEntityBean,
  SessionPracticeBean,
  SessionSectionBean,
} from './session-plan';

/** The record to mark as modified when its list changes; `undefined` for the plan's own lists. */
type Parent = { modified: boolean } | undefined;

/** Returns a list without its deleted and missing records. */
export function withoutDeleted<T extends ListedRecord>(
  list: readonly (T | null | undefined)[] | undefined,
): T[] {
  return (list ?? []).filter((record): record is T => !!record && !record.deleted);
}

export function renumber(list: ListedRecord[]): void {
  withoutDeleted(list).forEach((record, index) =>
    Object.assign(record, { orderIndex: index, modified: true }),
  );
}

/** Appends a new record to a list. */
export function addRecord<T extends ListedRecord>(list: T[], record: T, parent: Parent): T {
  list.push(Object.assign(record, { orderIndex: list.length, modified: true }));
  if (parent) parent.modified = true;
  return record;
}

export function addSection(plan: SessionEntityBean): SessionSectionBean {
  const section = Object.assign(new SessionSectionBean(), { title: '', practices: [] });
  return addRecord((plan.sections ??= []), section, undefined);
}

/** Adds a row with the given number of columns, each with one empty block. */
export function addRow(section: SessionSectionBean, columns: number): SectionPracticeBean {
  const row = Object.assign(new SectionPracticeBean(), { title: '', duration: '', columns: [] });
  addRecord((section.practices ??= []), row, section);
  for (let index = 0; index < columns; index++) addNote(row, index, '');
  return row;
}

export function addNote(
  row: SectionPracticeBean,
  column: number,
  heading: string,
): PracticeNoteBean {
  const columns = (row.columns ??= []);
  while (columns.length <= column) {
    addRecord(columns, Object.assign(new PracticeColumnBean(), { heading: '', notes: [] }), row);
  }
  const block = { heading, notes: '', sessionPractices: [] };
  const notes = (columns[column].notes ??= []);
  return addRecord(notes, Object.assign(new PracticeNoteBean(), block), columns[column]);
}

/** Adds a diagram to a block: a drill, an item or a video. */
export function addDiagram(
  block: PracticeNoteBean,
  content: Partial<SessionPracticeBean>,
): SessionPracticeBean {
  const list = (block.sessionPractices ??= []);
  const entry = Object.assign(new SessionPracticeBean(), { title: '' }, content);
  addRecord(list, entry, block);
  renumber(list);
  block.sessionPracticeCount = list.length;
  return entry;
}

/** Flags a record for deletion at the next save, and renumbers the others. */
export function deleteRecord<T extends ListedRecord>(list: T[], record: T, parent: Parent): void {
  Object.assign(record, { deleted: true, modified: true });
  renumber(list);
  if (parent) parent.modified = true;
}

/** Moves a record; `to` is the index in the target list before the move. */
export function moveRecord<T extends ListedRecord>(
  source: { list: T[]; parent: Parent },
  from: number,
  target: { list: T[]; parent: Parent },
  to: number,
): void {
  const [record] = source.list.splice(from, 1);
  if (!record) return;
  const sameList = source.list === target.list;
  target.list.splice(sameList && to > from ? to - 1 : to, 0, record);
  renumber(source.list);
  if (!sameList) renumber(target.list);
  for (const parent of [source.parent, target.parent]) if (parent) parent.modified = true;
}

/** Writes a header field, and adds the missing ones before it. */
export function writeHeaderField(
  plan: SessionEntityBean,
  index: number,
  value: string,
): HeaderField {
  const fields = (plan.headerFields ??= []);
  while (fields.length <= index) {
    fields.push({ value: '', id: -1, orderIndex: fields.length, title: '', modified: true });
  }
  return Object.assign(fields[index], { value, modified: true });
}

/** Returns a copy of a plan without ids, with "Copy of" before its title. */
export function duplicatePlan(plan: SessionEntityBean): SessionEntityBean {
  return Object.assign(asNewPlan(plan), { title: `Copy of ${plan.title ?? ''}` });
}

/** Returns a copy of a plan without ids, as if it had never been saved. */
export function asNewPlan(plan: SessionEntityBean): SessionEntityBean {
  const copy = structuredClone(plan);
  // Lists from the server can have empty entries.
  const fresh = <T extends { modified: boolean }>(
    records: (T | null)[] | undefined,
    ids: Partial<T>,
  ): T[] =>
    (records ?? [])
      .filter((record) => !!record)
      .map((record) => Object.assign(record, ids, { modified: true }));
  fresh([copy], { sessionEntityId: -1 });
  fresh(copy.headerFields, { id: -1 });
  fresh(copy.sessionPractices, { sessionPracticeId: -1 });
  for (const section of fresh(copy.sections, { sessionSectionId: -1 })) {
    for (const row of fresh(section.practices, { sectionPracticeId: -1 })) {
      for (const column of fresh(row.columns, { practiceColumnId: -1 })) {
        for (const block of fresh(column.notes, { practiceNoteId: -1 })) {
          fresh(block.sessionPractices, { sessionPracticeId: -1 });
        }
      }
    }
  }
  return copy;
}
