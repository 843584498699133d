import { mayChange } from '../../src/app/folders/folder-rights.ts';
import type { SignedInPerson } from '../person.ts';
import { newId, type Store } from '../store.ts';
import { checkItems } from './plan-items.ts';
import { isTooLong } from './plan-length.ts';
import type { PlanRecord } from './plan-record.ts';
import { isPlan, newPlan, plans } from './plan-store.ts';
import { planFor } from './rights.ts';

/** Levels of records in a plan, from the top: the name of the list and of the id. */
const LEVELS = [
  { list: 'sections', id: 'sessionSectionId' },
  { list: 'practices', id: 'sectionPracticeId' },
  { list: 'columns', id: 'practiceColumnId' },
  { list: 'notes', id: 'practiceNoteId' },
  { list: 'sessionPractices', id: 'sessionPracticeId' },
] as const;

/**
 * Saves a plan as the app sends it. Removes records marked as deleted, gives new ones an id, and
 * renumbers the rest. Another device may have changed the plan in the meantime: records that
 * weren't sent are kept, and records that it has deleted aren't restored.
 */
export function savePlan(person: SignedInPerson, sent: PlanRecord): PlanRecord | undefined {
  const { store } = person;
  const isNew = !(sent.sessionEntityId > 0);
  const stored = isNew ? undefined : planFor(person, sent.sessionEntityId, mayChange);
  if (!isNew && !stored) return undefined;
  // Another device has turned the clipboard into a plan, which must not be overwritten.
  if (stored?.template && !isPlan(sent)) return undefined;
  if (isTooLong({ ...stored, ...sent }, stored)) return undefined;
  checkItems(person, sent, stored);
  const fresh = newPlan(person, Number(sent.sessionFolderId));
  const plan = stored ?? {};
  const own = stored ? pick(stored, Object.keys(fresh)) : fresh;
  const previous = { ...plan };
  const ids = { sent: new Set(idsBelow(sent)), stored: stored && new Set(idsBelow(previous)) };
  const now = Date.now();
  const lists = { sections: [], sessionPractices: [] };
  const saved = { modified: false, modifiedMillis: now, modifiedTime: now };
  Object.assign(plan, lists, sent, own, saved);
  plan.headerFields = (sent.headerFields ?? []).map((field: PlanRecord, orderIndex: number) => ({
    ...field,
    id: field.id > 0 ? field.id : newId(store),
    orderIndex,
    modified: false,
  }));
  for (const level of [0, 4]) writeList(store, plan, previous, level, ids);
  // The app still sends the loose drills of a former clipboard, which are now in its sections.
  if (sent.sections?.length) plan.sessionPractices = [];
  if (!stored) plans(store).push(plan);
  return plan;
}

const pick = (record: PlanRecord, names: string[]): PlanRecord =>
  Object.fromEntries(names.map((name) => [name, record[name]]));

/** Ids of all records as sent and as stored; `stored` is undefined for a new plan. */
interface KnownIds {
  sent: Set<string>;
  stored: Set<string> | undefined;
}

/**
 * Returns ids such as "sessionSectionId 5" for all records, wherever they are in the plan, since
 * they may have moved.
 */
function idsBelow(record: PlanRecord, level = 0): string[] {
  return LEVELS.slice(level).flatMap(({ list, id }, index) =>
    (record[list] ?? []).flatMap((child: PlanRecord) => [
      `${id} ${child[id]}`,
      ...idsBelow(child, level + index + 1),
    ]),
  );
}

function writeList(
  store: Store,
  parent: PlanRecord,
  before: PlanRecord | undefined,
  level: number,
  ids: KnownIds,
): void {
  const { list, id } = LEVELS[level];
  const old: PlanRecord[] = before?.[list] ?? [];
  const unsent = old.filter((child) => !ids.sent.has(`${id} ${child[id]}`));
  // Another device has deleted the record, so an older copy must not restore it.
  const isGone = (child: PlanRecord) =>
    child[id] > 0 && ids.stored?.has(`${id} ${child[id]}`) === false;
  const sent = ((parent[list] ?? []) as PlanRecord[])
    .filter((child) => child && !child.deleted && !isGone(child))
    .sort((a, b) => a.orderIndex - b.orderIndex);
  const asStored = unsent.map((child, index) => ({ ...child, orderIndex: sent.length + index }));
  const written = sent.map((child, orderIndex) => {
    const stored = child[id] > 0;
    const record: PlanRecord = { ...child, orderIndex, modified: false, deleted: false };
    if (!stored) record[id] = newId(store);
    const known = stored ? old.find((one) => one[id] === child[id]) : undefined;
    if (level < LEVELS.length - 1) writeList(store, record, known, level + 1, ids);
    return record;
  });
  parent[list] = [...written, ...asStored];
  if (list === 'sessionPractices') parent.sessionPracticeCount = parent[list].length;
}
