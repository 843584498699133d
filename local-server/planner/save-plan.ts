import { mayChange } from '../../src/app/folders/folder-rights.ts';
import { LONGEST } from '../incoming.ts';
import type { Member } from '../person.ts';
import { newId, type Store } from '../store.ts';
import { checkItems } from './plan-items.ts';
import { isPlan, newPlan, plans, planSummary } from './plan-store.ts';
import type { PlanRecord } from './plan-record.ts';
import { planFor } from './rights.ts';

/** The kinds of records in a plan, from the top down: the list that holds them and their id. */
const LEVELS = [
  { list: 'sections', id: 'sessionSectionId' },
  { list: 'practices', id: 'sectionPracticeId' },
  { list: 'columns', id: 'practiceColumnId' },
  { list: 'notes', id: 'practiceNoteId' },
  { list: 'sessionPractices', id: 'sessionPracticeId' },
] as const;

/**
 * Writes a plan as the app sends it: flagged records go, new ones get ids, the rest is renumbered.
 * Stored records that were not sent stay, since another device may have added them, and those that it
 * has deleted stay away.
 */
export function savePlan(person: Member, sent: PlanRecord): PlanRecord | undefined {
  const { store } = person;
  const isNew = !(sent.sessionEntityId > 0);
  const stored = isNew ? undefined : planFor(person, sent.sessionEntityId, mayChange);
  if (!isNew && !stored) return undefined;
  // Another device has made the clipboard a plan, which the rest of it would overwrite.
  if (stored?.template && !isPlan(sent)) return undefined;
  // Lists carry these fields to everybody who may see the plan.
  if (JSON.stringify(planSummary({ ...stored, ...sent })).length > LONGEST) return undefined;
  checkItems(person, sent, stored);
  const fresh = newPlan(person, Number(sent.sessionFolderId));
  const plan = stored ?? {};
  const own = stored ? pick(stored, Object.keys(fresh)) : fresh;
  const kept = { ...plan };
  const ids = { sent: new Set(idsBelow(sent)), stored: stored && new Set(idsBelow(kept)) };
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
  for (const level of [0, 4]) writeList(store, plan, kept, level, ids);
  // A clipboard that became a plan still sends its loose drills, which now stand in its sections.
  if (sent.sections?.length) plan.sessionPractices = [];
  if (!stored) plans(store).push(plan);
  return plan;
}

const pick = (record: PlanRecord, names: string[]): PlanRecord =>
  Object.fromEntries(names.map((name) => [name, record[name]]));

/** What a plan held by its id, as sent and as stored before; a new plan was not. */
interface KnownIds {
  sent: Set<string>;
  stored: Set<string> | undefined;
}

/** "section 5", "note 7": a record may have moved, so it counts wherever it stands now. */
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
  // What another device has deleted does not come back with an older copy.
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
