import { WORK } from '../core/http/patience';
import { writtenDate } from '../core/written-dates';
import {
  type EntryMark,
  isPicked,
  isSameEntry,
  mergeEntries,
  sportOf,
  withTexts,
} from './clipboard-entries';
import {
  IClipboardSession,
  type SessionEntityBean,
  type SessionPracticeBean,
} from '../plan/session-plan';

/*
 * The rules for syncing a clipboard, as pure functions: each takes the data stored on the device (`Kept`)
 * and returns the new data. All tabs share that data, and it survives a restart.
 *
 *   state     | meaning                                        | what the keeper does
 *   ----------|------------------------------------------------|------------------------------------------
 *   in doubt  | a write request got no answer                  | waits until it can't take effect any more
 *   unheard   | the server may have another clipboard by now,  | asks for its current clipboard
 *             | or this one was emptied and begun again        |
 *   ending    | a clipboard was put away here                  | saves it if needed, then ends it
 *   behind    | the server lacks changes                       | saves them
 *   even      | both have the same data                        | nothing
 *
 * `stateOf` checks for these states in this order. The user's changes (`pick` to `leaveToPlanner`) are
 * possible in every state. `sent` begins a write request; `missed`, `refused`, `saved` or `ended` finishes it.
 */
export type ClipboardState = 'in doubt' | 'unheard' | 'ending' | 'behind' | 'even';

/** A clipboard with the changes made here that the server doesn't have yet. */
export interface Held {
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

export interface Kept {
  /** The displayed clipboard. */
  present: Held;
  /** Clipboards put away here that the server doesn't know about yet, oldest first. */
  away: Held[];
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
const CALM = 3000;
/** How long after a lost connection a request may still take effect; ms. */
const LATEST = 9000;
/** After this many refusals in a row, the clipboard is taken to be deleted on the server. */
const GONE = 10;

export const isStored = ({ record }: Held): boolean => record.sessionEntityId > 0;

function blank(): Held {
  return { key: Math.random(), record: new IClipboardSession() };
}

export function nothingKept(): Kept {
  const times = { heardAt: 0, doubtUntil: 0, ticket: 0 };
  const present = { ...blank(), isUnseen: true };
  return { present, away: [], current: 0, ...times, refusals: 0, isAsked: false };
}

/** Returns whether the server lacks changes to this clipboard. */
export function isBehind(held: Held): boolean {
  const { sessionPractices: entries } = held.record;
  if (entries.some(isPicked)) return true;
  const isChanged = !!held.renamed || !!held.arranged || entries.some(({ deleted }) => deleted);
  return isStored(held) && isChanged;
}

/** Returns whether the server lacks changes, or may lack them. */
export function mayBeBehind({ present, away, doubtUntil }: Kept): boolean {
  return isBehind(present) || away.length > 0 || doubtUntil > 0;
}

export function stateOf(kept: Kept, now: number): ClipboardState {
  if (kept.doubtUntil > now) return 'in doubt';
  if (!kept.isAsked && !mayBeBehind(kept)) return 'even';
  const isOutdated = kept.doubtUntil || now - kept.heardAt >= CALM;
  if (isOutdated || isBegunAgain(kept.present)) return 'unheard';
  return kept.away.length ? 'ending' : isBehind(kept.present) ? 'behind' : 'even';
}

/** Corrects times that lie in the future because the clock was set back. */
export function inTime(kept: Kept, now: number): Kept {
  const latest = now + WORK;
  if (kept.heardAt <= now && kept.doubtUntil <= latest) return kept;
  return { ...kept, heardAt: 0, doubtUntil: Math.min(kept.doubtUntil, latest) };
}

// --- What the coach does ----------------------------------------------------------------------

function change(kept: Kept, changes: Partial<IClipboardSession>, marks: Partial<Held> = {}): Kept {
  const { present } = kept;
  const record = { ...present.record, ...changes };
  return { ...kept, present: { ...present, ...marks, record } };
}

/** Returns date and title for a new clipboard. */
function beginning(): Pick<IClipboardSession, 'date' | 'title'> {
  const now = Date.now();
  return { date: writtenDate(now, 'dd/MM/yyyy'), title: `Clipboard ${writtenDate(now, 'dd/MM')}` };
}

/** Whether a title was made by `beginning`, not typed by the coach. */
const isGivenTitle = (title: string): boolean => /^Clipboard \d\d\/\d\d$/.test(title);

/**
 * Adds an entry at the end. The first one also sets the clipboard's owner, sport and date, and a
 * title unless the coach has typed one.
 */
export function pick(
  kept: Kept,
  entry: SessionPracticeBean,
  owner: Partial<IClipboardSession>,
): Kept {
  const { sportCodeId, sessionPractices: entries, title } = kept.present.record;
  const sessionPractices = [...entries, { ...entry, orderIndex: entries.length }];
  const isEmpty = entries.every(({ deleted }) => deleted);
  if (sportCodeId > 0 && !isEmpty) return change(kept, { sessionPractices });
  const typed = title && !isGivenTitle(title) ? { title } : {};
  return change(kept, { ...owner, ...beginning(), ...typed, sessionPractices });
}

/** Returns whether the server has none of the entries, although it has the clipboard. */
function isBegunAgain(held: Held): boolean {
  const entries = held.record.sessionPractices.filter(({ deleted }) => !deleted);
  return isStored(held) && entries.length > 0 && entries.every(isPicked);
}

/**
 * Moves new entries to a new clipboard if the old one was emptied before: its link and QR code may
 * have been handed out, and must not show the next session.
 */
function partFromEmptied(kept: Kept): Kept {
  const { present } = kept;
  if (!isBegunAgain(present)) return kept;
  const { renamed, arranged } = present;
  const { title } = present.record;
  const next = replaced(kept);
  const { record } = next.present;
  const sportCodeId = sportOf(record.sessionPractices[0]);
  const named = { ...record, sportCodeId, ...(!isGivenTitle(title) && { title }) };
  const marks = { ...(renamed && { renamed }), ...(arranged && { arranged }) };
  return { ...next, present: { ...next.present, ...marks, record: named } };
}

/** Marks an entry as deleted. It is removed once the server has deleted it. */
export function takeOut(kept: Kept, entry: EntryMark): Kept {
  const entries = kept.present.record.sessionPractices;
  const index = entries.findIndex((one) => isSameEntry(one, entry));
  if (index < 0) return kept;
  const sessionPractices = entries.map((one, place) => {
    if (place < index) return one;
    if (place > index) return { ...one, orderIndex: place - 1 };
    return { ...one, deleted: true, modified: true };
  });
  return change(kept, { sessionPractices });
}

/** Sorts the entries like `list`; entries missing there follow at the end. */
export function arrange(kept: Kept, list: readonly EntryMark[]): Kept {
  const entries = kept.present.record.sessionPractices;
  const named = list.flatMap((wanted) => entries.find((one) => isSameEntry(one, wanted)) ?? []);
  const others = entries.filter((entry) => !named.includes(entry));
  const sessionPractices = [...named, ...others].map((entry, place) => ({
    ...entry,
    orderIndex: place,
    orderCode: place,
    modified: true,
  }));
  return change(kept, { sessionPractices }, { arranged: (kept.present.arranged ?? 0) + 1 });
}

export function rename(kept: Kept, title: string): Kept {
  if (title === kept.present.record.title) return kept;
  return change(kept, { title, modified: true }, { renamed: (kept.present.renamed ?? 0) + 1 });
}

/** Begins a new, empty clipboard. The old one stays as a plan if it has entries. */
export function putAway(kept: Kept): Kept {
  const { present, away } = kept;
  const { sessionPractices: entries } = present.record;
  const isSomething = isStored(present) || entries.length > 0 || present.isUnseen;
  return { ...kept, present: blank(), away: isSomething ? [...away, present] : away };
}

/**
 * Begins a new clipboard after the old one was saved as a plan in the plan editor. Entries picked
 * since then move to the new one, and the plan isn't overwritten.
 */
export function leaveToPlanner(kept: Kept): Kept {
  const plan = asPlan(kept.present.record.sessionEntityId);
  return { ...kept, ...beginAnew(kept.present), away: [...kept.away, plan] };
}

const EDITS = { pick, takeOut, arrange, rename, putAway, leaveToPlanner };

/** A user's change that can be stored as JSON: the name of its function and the arguments. */
export type Edit = {
  [Name in keyof typeof EDITS]: Parameters<(typeof EDITS)[Name]> extends [Kept, ...infer With]
    ? [name: Name, ...With]
    : never;
}[keyof typeof EDITS];

export function carryOut(kept: Kept, [name, ...rest]: Edit): Kept {
  const edit = EDITS[name] as (kept: Kept, ...rest: unknown[]) => Kept;
  return edit(kept, ...rest);
}

export const ask = (kept: Kept): Kept => ({ ...kept, isAsked: true, heardAt: 0 });

// --- What the server answers ------------------------------------------------------------------

/**
 * Notes that a write request is about to be sent; changes nothing while another tab's request is
 * pending.
 */
export function sent(kept: Kept, ticket: number, now: number): Kept {
  return kept.doubtUntil > now ? kept : { ...kept, ticket, doubtUntil: now + WORK };
}

/** Notes that a request got no answer. The server may have carried it out, or may still do so. */
export function missed(kept: Kept, now: number): Kept {
  return { ...kept, heardAt: 0, doubtUntil: Math.min(kept.doubtUntil, now + LATEST) };
}

/**
 * Notes that the server refused a request. After `GONE` refusals, the clipboard will be saved as a
 * new one.
 */
export function refused(kept: Kept, now: number): Kept {
  const refusals = kept.refusals + 1;
  const next = { ...kept, refusals, heardAt: 0 };
  if (refusals < GONE) return next;
  const [first, ...others] = kept.away;
  const again = first ? { away: [asNew(first), ...others] } : { present: asNew(kept.present) };
  return { ...next, ...again, refusals: 0, current: 0, heardAt: now };
}

/** Applies the answer to a save. Changes made since it was sent remain to be saved. */
export function saved(
  kept: Kept,
  before: Held,
  stored: SessionEntityBean,
  isCurrent: boolean,
  now: number,
): Kept {
  const settle = (held: Held): Held => {
    if (held.key !== before.key) return held;
    const { record, renamed, arranged, ...rest } = held;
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
    ...kept,
    current: isCurrent ? stored.sessionEntityId : kept.current,
    present: settle(kept.present),
    away: kept.away.map(settle),
    heardAt: now,
    doubtUntil: 0,
    refusals: 0,
  });
}

/** Notes that the user has no clipboard on the server any more. */
export function ended(kept: Kept, now: number): Kept {
  return tidy({ ...kept, current: 0, heardAt: now, doubtUntil: 0 });
}

/**
 * Applies the server's report of its current clipboard (0 for none) and its contents. Another device
 * may have added entries to an emptied one, so only now is it certain whether to begin a new one.
 */
export const heard = (...report: Parameters<typeof merged>): Kept =>
  tidy(partFromEmptied(merged(...report)));

function merged(kept: Kept, id: number, stored: SessionEntityBean | undefined, now: number): Kept {
  const all = [kept.present, ...kept.away];
  const own =
    all.find(({ record }) => record.sessionEntityId === id) ??
    all.find((held) => !isStored(held) && stored && holdsPicksOf(stored, held)) ??
    kept.away.find(({ isUnseen }) => isUnseen);
  const seen = ({ isUnseen: _, ...held }: Held): Held => held;
  const next = {
    ...kept,
    present: seen(kept.present),
    away: kept.away.map(seen),
    current: id,
    heardAt: now,
    doubtUntil: 0,
    isAsked: false,
  };
  if (!stored) return tidy(isStored(next.present) ? replaced(next) : next);
  if (own && own !== kept.present) return reopened(next, own.key, stored);
  const base = !own && isStored(next.present) ? replaced(next) : next;
  if (stored.template) {
    return tidy({ ...base, ...beginAnew(base.present), away: [...base.away, asPlan(id)] });
  }
  return tidy({ ...base, present: join(base.present, stored) });
}

/** Merges a clipboard that was put away here with the server's version. */
export function reopened(kept: Kept, key: number, stored: SessionEntityBean): Kept {
  const away = kept.away.flatMap((held) => {
    if (held.key !== key) return held;
    return stored.template
      ? [asPlan(stored.sessionEntityId), beginAnew(held).present]
      : join(held, stored);
  });
  return tidy({ ...kept, away });
}

/**
 * Merges the displayed clipboard with its last version on the server, where another one has
 * replaced it.
 */
export function lastSeen(kept: Kept, stored: SessionEntityBean): Kept {
  return stored.template ? kept : { ...kept, present: join(kept.present, stored) };
}

/**
 * Returns whether a stored clipboard contains entries picked here: it was saved by this device, but
 * the answer with its id was lost.
 */
function holdsPicksOf({ sessionPractices }: SessionEntityBean, { record }: Held): boolean {
  return record.sessionPractices.some((own) =>
    sessionPractices?.some((stored) => isSameEntry(stored, own)),
  );
}

/** Merges the server's version of a clipboard with the changes made here. */
function join(held: Held, stored: SessionEntityBean): Held {
  const { record, renamed, arranged, ...rest } = held;
  const sessionPractices = mergeEntries(record.sessionPractices, withTexts(stored), {
    isArranged: !!arranged,
    isWanted: isPicked,
  });
  // A new title is dropped if the clipboard was emptied before its first save.
  const isBegun = record.sessionPractices.some(isPicked) || holdsPicksOf(stored, held);
  const isNamed = !!renamed && (isStored(held) || isBegun);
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
function replaced(kept: Kept): Kept {
  const { present, away } = kept;
  const picks = present.record.sessionPractices.filter(isPicked);
  const rest = present.record.sessionPractices.filter((entry) => !picks.includes(entry));
  const old = { ...present, record: { ...present.record, sessionPractices: rest } };
  return { ...kept, ...beginAnew(present), away: [...away, old] };
}

/** Returns a new clipboard with the entries that the server doesn't have yet. */
function beginAnew({ record }: Held): Pick<Kept, 'present'> {
  const sessionPractices = record.sessionPractices
    .filter(isPicked)
    .map((entry, orderIndex) => ({ ...entry, orderIndex }));
  const next = blank();
  if (!sessionPractices.length) return { present: next };
  const { authorId, ownerId, sessionType, sessionFolderId, pricingTier, sportCodeId } = record;
  const owner = { authorId, ownerId, sessionType, sessionFolderId, pricingTier, sportCodeId };
  Object.assign(next.record, owner, beginning(), { sessionPractices });
  return { present: next };
}

/**
 * Returns an empty clipboard for one that has become a plan. It only has to be ended; the plan must
 * not be overwritten.
 */
function asPlan(sessionEntityId: number): Held {
  const held = blank();
  return { ...held, record: { ...held.record, sessionEntityId } };
}

/** Returns a copy that the server will save as a new record. */
function asNew({ record }: Held): Held {
  const live = record.sessionPractices.filter(({ deleted }) => !deleted);
  const sessionPractices = live.map((entry) => ({ ...entry, sessionPracticeId: -1 }));
  return { ...blank(), record: { ...record, sessionEntityId: -1, sessionPractices } };
}

/** Removes clipboards that were put away once the server has saved and ended them. */
export function tidy(kept: Kept): Kept {
  const isWanted = (held: Held) =>
    isBehind(held) || (isStored(held) && held.record.sessionEntityId === kept.current);
  return { ...kept, away: kept.away.filter(isWanted) };
}
