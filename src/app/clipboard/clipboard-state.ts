import { CHANGE_TIMEOUT_MS } from '../core/http/timeout';
import { writtenDate } from '../core/written-dates';
import {
  IClipboardSession,
  type SessionEntityBean,
  type SessionPracticeBean,
} from '../plan/session-plan';
import {
  type EntryIds,
  isPicked,
  isSameEntry,
  mergeEntries,
  sportOf,
  withTexts,
} from './clipboard-entries';

/*
 * The rules for syncing a clipboard, as pure functions: each takes the data stored on the device
 * (`SyncData`) and returns the new data. All tabs share that data, and it survives a restart.
 *
 *   state       | meaning                                        | what the keeper does
 *   ------------|------------------------------------------------|------------------------------------------
 *   unconfirmed | a write request got no answer                  | waits until it can't take effect any more
 *   outdated    | the server may have another clipboard by now,  | asks for its current clipboard
 *               | or this one was emptied and begun again        |
 *   ending      | a clipboard was put away here                  | saves it if needed, then ends it
 *   unsaved     | the server lacks changes                       | saves them
 *   synced      | both have the same data                        | nothing
 *
 * `stateOf` checks for these states in this order. The user's changes (`pick` to `leaveToPlanner`) are
 * possible in every state. `sent` begins a write request; `missed`, `refused`, `saved` or `ended` finishes it.
 */
export type ClipboardState = 'unconfirmed' | 'outdated' | 'ending' | 'unsaved' | 'synced';

/** A clipboard with the changes made here that the server doesn't have yet. */
export interface LocalClipboard {
  /** Identifies the clipboard on this device, even before the server has given it an id. */
  key: number;
  record: IClipboardSession;
  /**
   * Whether it was begun before this device knew if the server has a clipboard. It is then merged
   * with that one.
   */
  isUnseen?: boolean;
  /** Number of changes to the title and to the order; undefined if the server has them all. */
  renamed?: number;
  arranged?: number;
}

export interface SyncData {
  /** The displayed clipboard. */
  present: LocalClipboard;
  /** Clipboards put away here that the server doesn't know about yet, oldest first. */
  away: LocalClipboard[];
  /** Id of the user's clipboard on the server; 0 for none. */
  current: number;
  /** When the server last reported its clipboard; epoch ms. */
  heardAt: number;
  /**
   * Until then, a request without an answer may still take effect; epoch ms, 0 if there is none.
   */
  doubtUntil: number;
  /** Identifies the last write request. Answers to earlier requests are outdated. */
  ticket: number;
  /** Number of refusals in a row. */
  refusals: number;
  /** Whether the server must be asked for its current version. */
  isAsked: boolean;
}

/** For this long after an answer, no changes from other devices are expected; ms. */
const MAX_AGE_MS = 3000;
/** How long after a lost connection a request may still take effect; ms. */
const MAX_DELAY_MS = 9000;
/** After this many refusals in a row, the clipboard is taken to be deleted on the server. */
const MAX_REFUSALS = 10;

export const isStored = ({ record }: LocalClipboard): boolean => record.sessionEntityId > 0;

function blank(): LocalClipboard {
  return { key: Math.random(), record: new IClipboardSession() };
}

export function noData(): SyncData {
  const times = { heardAt: 0, doubtUntil: 0, ticket: 0 };
  const present = { ...blank(), isUnseen: true };
  return { present, away: [], current: 0, ...times, refusals: 0, isAsked: false };
}

/** Returns whether the server lacks changes to this clipboard. */
export function hasUnsavedChanges(local: LocalClipboard): boolean {
  const { sessionPractices: entries } = local.record;
  if (entries.some(isPicked)) return true;
  const isChanged = !!local.renamed || !!local.arranged || entries.some(({ deleted }) => deleted);
  return isStored(local) && isChanged;
}

/** Returns whether the server lacks changes, or may lack them. */
export function mayHaveUnsavedChanges({ present, away, doubtUntil }: SyncData): boolean {
  return hasUnsavedChanges(present) || away.length > 0 || doubtUntil > 0;
}

export function stateOf(data: SyncData, now: number): ClipboardState {
  if (data.doubtUntil > now) return 'unconfirmed';
  if (!data.isAsked && !mayHaveUnsavedChanges(data)) return 'synced';
  const isOutdated = data.doubtUntil || now - data.heardAt >= MAX_AGE_MS;
  if (isOutdated || hasOnlyNewEntries(data.present)) return 'outdated';
  return data.away.length ? 'ending' : hasUnsavedChanges(data.present) ? 'unsaved' : 'synced';
}

/** Corrects times that lie in the future because the clock was set back. */
export function correctTimes(data: SyncData, now: number): SyncData {
  const latest = now + CHANGE_TIMEOUT_MS;
  if (data.heardAt <= now && data.doubtUntil <= latest) return data;
  return { ...data, heardAt: 0, doubtUntil: Math.min(data.doubtUntil, latest) };
}

// --- The user's changes -----------------------------------------------------------------------

function change(
  data: SyncData,
  changes: Partial<IClipboardSession>,
  marks: Partial<LocalClipboard> = {},
): SyncData {
  const { present } = data;
  const record = { ...present.record, ...changes };
  return { ...data, present: { ...present, ...marks, record } };
}

/** Returns date and title for a new clipboard. */
function defaultDateAndTitle(): Pick<IClipboardSession, 'date' | 'title'> {
  const now = Date.now();
  return { date: writtenDate(now, 'dd/MM/yyyy'), title: `Clipboard ${writtenDate(now, 'dd/MM')}` };
}

/** Whether a title was made by `defaultDateAndTitle`, not typed by the user. */
const isDefaultTitle = (title: string): boolean => /^Clipboard \d\d\/\d\d$/.test(title);

/**
 * Adds an entry at the end. The first one also sets the clipboard's owner, sport and date, and a
 * title unless the coach has typed one.
 */
export function pick(
  data: SyncData,
  entry: SessionPracticeBean,
  owner: Partial<IClipboardSession>,
): SyncData {
  const { sportCodeId, sessionPractices: entries, title } = data.present.record;
  const sessionPractices = [...entries, { ...entry, orderIndex: entries.length }];
  const isEmpty = entries.every(({ deleted }) => deleted);
  if (sportCodeId > 0 && !isEmpty) return change(data, { sessionPractices });
  const typed = title && !isDefaultTitle(title) ? { title } : {};
  return change(data, { ...owner, ...defaultDateAndTitle(), ...typed, sessionPractices });
}

/** Returns whether the server has none of the entries, although it has the clipboard. */
function hasOnlyNewEntries(local: LocalClipboard): boolean {
  const entries = local.record.sessionPractices.filter(({ deleted }) => !deleted);
  return isStored(local) && entries.length > 0 && entries.every(isPicked);
}

/**
 * Moves new entries to a new clipboard if the old one was emptied before: its link and QR code may
 * have been handed out, and must not show the next session.
 */
function replaceEmptied(data: SyncData): SyncData {
  const { present } = data;
  if (!hasOnlyNewEntries(present)) return data;
  const { renamed, arranged } = present;
  const { title } = present.record;
  const next = beginNext(data);
  const { record } = next.present;
  const sportCodeId = sportOf(record.sessionPractices[0]);
  const named = { ...record, sportCodeId, ...(!isDefaultTitle(title) && { title }) };
  const marks = { ...(renamed && { renamed }), ...(arranged && { arranged }) };
  return { ...next, present: { ...next.present, ...marks, record: named } };
}

/** Marks an entry as deleted. It is removed once the server has deleted it. */
export function takeOut(data: SyncData, entry: EntryIds): SyncData {
  const entries = data.present.record.sessionPractices;
  const index = entries.findIndex((one) => isSameEntry(one, entry));
  if (index < 0) return data;
  const sessionPractices = entries.map((one, position) => {
    if (position < index) return one;
    if (position > index) return { ...one, orderIndex: position - 1 };
    return { ...one, deleted: true, modified: true };
  });
  return change(data, { sessionPractices });
}

/** Sorts the entries like `list`; entries missing there follow at the end. */
export function arrange(data: SyncData, list: readonly EntryIds[]): SyncData {
  const entries = data.present.record.sessionPractices;
  const named = list.flatMap((wanted) => entries.find((one) => isSameEntry(one, wanted)) ?? []);
  const others = entries.filter((entry) => !named.includes(entry));
  const sessionPractices = [...named, ...others].map((entry, index) => ({
    ...entry,
    orderIndex: index,
    orderCode: index,
    modified: true,
  }));
  return change(data, { sessionPractices }, { arranged: (data.present.arranged ?? 0) + 1 });
}

export function rename(data: SyncData, title: string): SyncData {
  if (title === data.present.record.title) return data;
  return change(data, { title, modified: true }, { renamed: (data.present.renamed ?? 0) + 1 });
}

/** Begins a new, empty clipboard. The old one stays as a plan if it has entries. */
export function putAway(data: SyncData): SyncData {
  const { present, away } = data;
  const { sessionPractices: entries } = present.record;
  const isSomething = isStored(present) || entries.length > 0 || present.isUnseen;
  return { ...data, present: blank(), away: isSomething ? [...away, present] : away };
}

/**
 * Begins a new clipboard after the old one was saved as a plan in the plan editor. Entries picked
 * since then move to the new one, and the plan isn't overwritten.
 */
export function leaveToPlanner(data: SyncData): SyncData {
  const plan = asPlan(data.present.record.sessionEntityId);
  return { ...data, ...moveNewEntries(data.present), away: [...data.away, plan] };
}

const EDITS = { pick, takeOut, arrange, rename, putAway, leaveToPlanner };

/** A user's change that can be stored as JSON: the name of its function and the arguments. */
export type Edit = {
  [Name in keyof typeof EDITS]: Parameters<(typeof EDITS)[Name]> extends [SyncData, ...infer With]
    ? [name: Name, ...With]
    : never;
}[keyof typeof EDITS];

export function carryOut(data: SyncData, [name, ...rest]: Edit): SyncData {
  const edit = EDITS[name] as (data: SyncData, ...rest: unknown[]) => SyncData;
  return edit(data, ...rest);
}

export const requestRefresh = (data: SyncData): SyncData => ({
  ...data,
  isAsked: true,
  heardAt: 0,
});

// --- The server's replies ---------------------------------------------------------------------

/**
 * Notes that a write request is about to be sent; changes nothing while another tab's request is
 * pending.
 */
export function sent(data: SyncData, ticket: number, now: number): SyncData {
  return data.doubtUntil > now ? data : { ...data, ticket, doubtUntil: now + CHANGE_TIMEOUT_MS };
}

/** Notes that a request got no answer. The server may have carried it out, or may still do so. */
export function missed(data: SyncData, now: number): SyncData {
  return { ...data, heardAt: 0, doubtUntil: Math.min(data.doubtUntil, now + MAX_DELAY_MS) };
}

/**
 * Notes that the server refused a request. After `GONE` refusals, the clipboard will be saved as a
 * new one.
 */
export function refused(data: SyncData, now: number): SyncData {
  const refusals = data.refusals + 1;
  const next = { ...data, refusals, heardAt: 0 };
  if (refusals < MAX_REFUSALS) return next;
  const [first, ...others] = data.away;
  const again = first ? { away: [asNew(first), ...others] } : { present: asNew(data.present) };
  return { ...next, ...again, refusals: 0, current: 0, heardAt: now };
}

/** Applies the answer to a save. Changes made since it was sent remain to be saved. */
export function saved(
  data: SyncData,
  before: LocalClipboard,
  stored: SessionEntityBean,
  isCurrent: boolean,
  now: number,
): SyncData {
  const settle = (local: LocalClipboard): LocalClipboard => {
    if (local.key !== before.key) return local;
    const { record, renamed, arranged, ...rest } = local;
    const marks = {
      ...(renamed !== before.renamed && { renamed }),
      ...(arranged !== before.arranged && { arranged }),
    };
    const wasSent = (entry: SessionPracticeBean) =>
      before.record.sessionPractices.some((one) => isSameEntry(one, entry));
    const entries = mergeEntries(record.sessionPractices, withTexts(stored), {
      isArranged: 'arranged' in marks,
      isWanted: (entry) => isPicked(entry) && !wasSent(entry),
    });
    const { sessionEntityId } = stored;
    const modified = 'renamed' in marks;
    return {
      ...rest,
      ...marks,
      record: { ...record, sessionEntityId, modified, sessionPractices: entries },
    };
  };
  return tidy({
    ...data,
    current: isCurrent ? stored.sessionEntityId : data.current,
    present: settle(data.present),
    away: data.away.map(settle),
    heardAt: now,
    doubtUntil: 0,
    refusals: 0,
  });
}

/** Notes that the user has no clipboard on the server any more. */
export function ended(data: SyncData, now: number): SyncData {
  return tidy({ ...data, current: 0, heardAt: now, doubtUntil: 0 });
}

/**
 * Applies the server's report of its current clipboard (0 for none) and its contents. Another device
 * may have added entries to an emptied one, so only now is it certain whether to begin a new one.
 */
export const heard = (...report: Parameters<typeof merged>): SyncData =>
  tidy(replaceEmptied(merged(...report)));

function merged(
  data: SyncData,
  id: number,
  stored: SessionEntityBean | undefined,
  now: number,
): SyncData {
  const all = [data.present, ...data.away];
  const own =
    all.find(({ record }) => record.sessionEntityId === id) ??
    all.find((local) => !isStored(local) && stored && hasEntriesOf(stored, local)) ??
    data.away.find(({ isUnseen }) => isUnseen);
  const seen = ({ isUnseen: _, ...others }: LocalClipboard): LocalClipboard => others;
  const next = {
    ...data,
    present: seen(data.present),
    away: data.away.map(seen),
    current: id,
    heardAt: now,
    doubtUntil: 0,
    isAsked: false,
  };
  if (!stored) return tidy(isStored(next.present) ? beginNext(next) : next);
  if (own && own !== data.present) return reopened(next, own.key, stored);
  const base = !own && isStored(next.present) ? beginNext(next) : next;
  if (stored.template) {
    return tidy({ ...base, ...moveNewEntries(base.present), away: [...base.away, asPlan(id)] });
  }
  return tidy({ ...base, present: join(base.present, stored) });
}

/** Merges a clipboard that was put away here with the server's version. */
export function reopened(data: SyncData, key: number, stored: SessionEntityBean): SyncData {
  const away = data.away.flatMap((local) => {
    if (local.key !== key) return local;
    return stored.template
      ? [asPlan(stored.sessionEntityId), moveNewEntries(local).present]
      : join(local, stored);
  });
  return tidy({ ...data, away });
}

/**
 * Merges the displayed clipboard with its last version on the server, where another one has
 * replaced it.
 */
export function lastSeen(data: SyncData, stored: SessionEntityBean): SyncData {
  return stored.template ? data : { ...data, present: join(data.present, stored) };
}

/**
 * Returns whether a stored clipboard contains entries picked here: it was saved by this device, but
 * the answer with its id was lost.
 */
function hasEntriesOf(
  { sessionPractices }: SessionEntityBean,
  { record }: LocalClipboard,
): boolean {
  return record.sessionPractices.some((own) =>
    sessionPractices?.some((stored) => isSameEntry(stored, own)),
  );
}

/** Merges the server's version of a clipboard with the changes made here. */
function join(local: LocalClipboard, stored: SessionEntityBean): LocalClipboard {
  const { record, renamed, arranged, ...rest } = local;
  const sessionPractices = mergeEntries(record.sessionPractices, withTexts(stored), {
    isArranged: !!arranged,
    isWanted: isPicked,
  });
  // A new title is dropped if the clipboard was emptied before its first save.
  const isBegun = record.sessionPractices.some(isPicked) || hasEntriesOf(stored, local);
  const isNamed = !!renamed && (isStored(local) || isBegun);
  const title = isNamed ? { title: record.title, modified: true } : {};
  const lists = { headerFields: [], sections: [], keywords: [], sessionPractices };
  const joined = Object.assign(new IClipboardSession(), stored, lists, title);
  const marks = { ...(isNamed && { renamed }), ...(arranged && { arranged }) };
  return { ...rest, ...marks, record: joined };
}

/**
 * Begins a new clipboard because another device has ended this one. Entries not saved yet move to
 * the new one.
 */
function beginNext(data: SyncData): SyncData {
  const { present, away } = data;
  const picks = present.record.sessionPractices.filter(isPicked);
  const rest = present.record.sessionPractices.filter((entry) => !picks.includes(entry));
  const old = { ...present, record: { ...present.record, sessionPractices: rest } };
  return { ...data, ...moveNewEntries(present), away: [...away, old] };
}

/** Returns a new clipboard with the entries that the server doesn't have yet. */
function moveNewEntries({ record }: LocalClipboard): Pick<SyncData, 'present'> {
  const sessionPractices = record.sessionPractices
    .filter(isPicked)
    .map((entry, orderIndex) => ({ ...entry, orderIndex }));
  const next = blank();
  if (!sessionPractices.length) return { present: next };
  const { authorId, ownerId, sessionType, sessionFolderId, pricingTier, sportCodeId } = record;
  const owner = { authorId, ownerId, sessionType, sessionFolderId, pricingTier, sportCodeId };
  Object.assign(next.record, owner, defaultDateAndTitle(), { sessionPractices });
  return { present: next };
}

/**
 * Returns an empty clipboard for one that has become a plan. It only has to be ended; the plan must
 * not be overwritten.
 */
function asPlan(sessionEntityId: number): LocalClipboard {
  const local = blank();
  return { ...local, record: { ...local.record, sessionEntityId } };
}

/** Returns a copy that the server will save as a new record. */
function asNew({ record }: LocalClipboard): LocalClipboard {
  const live = record.sessionPractices.filter(({ deleted }) => !deleted);
  const sessionPractices = live.map((entry) => ({ ...entry, sessionPracticeId: -1 }));
  return { ...blank(), record: { ...record, sessionEntityId: -1, sessionPractices } };
}

/** Removes clipboards that were put away once the server has saved and ended them. */
export function tidy(data: SyncData): SyncData {
  const isWanted = (local: LocalClipboard) =>
    hasUnsavedChanges(local) || (isStored(local) && local.record.sessionEntityId === data.current);
  return { ...data, away: data.away.filter(isWanted) };
}
