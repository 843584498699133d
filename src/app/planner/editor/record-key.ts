interface Numbered {
  sessionSectionId?: number;
  sectionPracticeId?: number;
  practiceNoteId?: number;
  sessionPracticeId?: number;
}

const given = new WeakMap<object, string>();
let last = 0;

/**
 * Returns a key that is unique among a record's siblings, even before the server has given it an
 * id.
 */
export function recordKey(record: Numbered): string {
  const { sessionSectionId, sectionPracticeId, practiceNoteId, sessionPracticeId } = record;
  const id = sessionSectionId ?? sectionPracticeId ?? practiceNoteId ?? sessionPracticeId ?? -1;
  if (id > 0) return String(id);
  const key = given.get(record) ?? `new ${++last}`;
  given.set(record, key);
  return key;
}
