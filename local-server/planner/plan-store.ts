import { mayChange } from '../../src/app/folders/folder-rights.ts';
import { accessTo, homeOf, mayAddTo } from '../folders/folder-tree.ts';
import { numberField, type SignedInRequest } from '../action.ts';
import type { Account } from '../samples/accounts.ts';
import { findSession, isTeacher, pupilOf } from '../sessions.ts';
import { samplePlans } from './sample-plans.ts';
import { collection, newId, type Store } from '../store.ts';

/** A record of a plan's tree; its id stands under a name of its own kind. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any -- plans keep every field that the app sends
export type PlanRecord = Record<string, any>;

/** The kinds of records in a plan, from the top down: the list that holds them and their id. */
const LEVELS = [
  { list: 'sections', id: 'sessionSectionId' },
  { list: 'practices', id: 'sectionPracticeId' },
  { list: 'columns', id: 'practiceColumnId' },
  { list: 'notes', id: 'practiceNoteId' },
  { list: 'sessionPractices', id: 'sessionPracticeId' },
] as const;

/** What only the server decides about a plan. */
const OWN_FIELDS = [
  'sessionEntityId',
  'ownerId',
  'authorId',
  'directory',
  'resourceLocation',
  'pdfUrl',
  'publishId',
  'publishedSessionUrl',
  'publishedDate',
  'isPublished',
  'rating',
  'ratingCount',
  'ratings',
  'userRating',
  'madeDate',
  'editors',
  'viewers',
  'modifiedMillis',
  // Folders move their plans themselves: a plan that was opened before still names the old place.
  'sessionFolderId',
  'userProfileId',
];

export const plans = collection<PlanRecord>('plans', samplePlans, 'ownerId');

export function planById(store: Store, id: number): PlanRecord | undefined {
  return plans(store).find((plan) => plan.sessionEntityId === id);
}

/** A clipboard has neither template nor sections, until somebody makes it a plan. */
export const isPlan = ({ sections, template }: PlanRecord): boolean =>
  !!template || !!sections?.length;

/** Also whoever may change the contents of the folder that the plan lies in. */
export function mayEdit(store: Store, plan: PlanRecord, account: Account): boolean {
  const { superAdmin, userAccountId: id } = account.user;
  return (
    plan.ownerId === id ||
    !!plan.editors?.includes(id) ||
    superAdmin === true ||
    mayChange(accessTo(store, plan.sessionFolderId, account))
  );
}

/** Words, picture and document of a plan: all staff look after those of the library. */
export function mayTend(store: Store, plan: PlanRecord, account: Account): boolean {
  return mayEdit(store, plan, account) || !!(account.user['adminAccess'] && plan.openToPublic);
}

export function mayView(store: Store, plan: PlanRecord, account: Account): boolean {
  return (
    mayEdit(store, plan, account) ||
    !!plan.openToPublic ||
    !!plan.viewers?.includes(account.user.userAccountId) ||
    !!accessTo(store, plan.sessionFolderId, account)
  );
}

/** What this person may do with a plan, as lists and pages read it. */
export function rightsIn(store: Store, plan: PlanRecord, account: Account) {
  return { canEdit: mayEdit(store, plan, account), canView: mayView(store, plan, account) };
}

/**
 * Pupils share an account, and each has plans of their own in it. Until one of them has signed in, the
 * class reads none of these; its teacher reads all.
 */
export function isOtherPupils(request: SignedInRequest, plan: PlanRecord): boolean {
  const { account, sessionId, store } = request;
  if (plan.ownerId !== account.user.userAccountId) return false;
  const pupil = pupilOf(account, findSession(store, sessionId));
  if (!pupil && (!account.user['isStudentUser'] || isTeacher(account))) return false;
  return (plan.userProfileId ?? -1) !== (pupil?.userProfileId ?? -1);
}

/** The plan that a request names. Every action asks here, so that none shows or changes another pupil's. */
export function namedPlan(
  request: SignedInRequest,
  id = numberField(request, 'seId'),
): PlanRecord | undefined {
  const plan = planById(request.store, id);
  return plan && !isOtherPupils(request, plan) ? plan : undefined;
}

/** The same for reading: whatever shows of a plan, or of what was said about it, asks here. */
export function seenPlan(request: SignedInRequest, id?: number): PlanRecord | undefined {
  const plan = namedPlan(request, id);
  return plan && mayView(request.store, plan, request.account) ? plan : undefined;
}

/**
 * Writes a plan as the app sends it: flagged records go, new ones get ids, the rest is renumbered.
 * Stored records that were not sent stay, since another device may have added them, and those that it
 * has deleted stay away.
 */
export function savePlan(request: SignedInRequest, sent: PlanRecord): PlanRecord | undefined {
  const { account, sessionId, store } = request;
  const stored = sent.sessionEntityId > 0 ? namedPlan(request, sent.sessionEntityId) : undefined;
  if (sent.sessionEntityId > 0 && !(stored && mayEdit(store, stored, account))) return undefined;
  // Another device has made the clipboard a plan, which the rest of it would overwrite.
  if (stored?.template && !isPlan(sent)) return undefined;
  const now = Date.now();
  const plan = stored ?? newPlan(store, account, sent, now);
  if (!stored) {
    plan.userProfileId = pupilOf(account, findSession(store, sessionId))?.userProfileId ?? -1;
  }
  const own = Object.fromEntries(OWN_FIELDS.map((name) => [name, plan[name]]));
  const kept = { ...plan };
  const ids = { sent: new Set(idsBelow(sent)), stored: stored && new Set(idsBelow(kept)) };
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

/** It begins in the folder that it names, where its author may add to that. */
export function newPlan(store: Store, account: Account, sent: PlanRecord, now: number): PlanRecord {
  const { user } = account;
  const wanted = Number(sent.sessionFolderId);
  return {
    sessionFolderId: mayAddTo(store, wanted, account) ? wanted : homeOf(account),
    sessionEntityId: newId(store),
    ownerId: user.userAccountId,
    authorId: user.userAccountId,
    directory: '',
    resourceLocation: '',
    pdfUrl: '',
    publishId: '',
    publishedSessionUrl: '',
    publishedDate: '',
    isPublished: 'UNCHECKED',
    rating: 0,
    ratingCount: 0,
    ratings: [],
    userRating: null,
    madeDate: new Date(now).toISOString(),
    editors: [],
    viewers: [],
  };
}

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
