import { writtenDate } from '../core/written-dates';
import {
  type EntryMark,
  isPicked,
  isSameEntry,
  mergeEntries,
  withTexts,
} from './clipboard-entries';
import {
  IClipboardSession,
  type SessionEntityBean,
  type SessionPracticeBean,
} from '../plan/session-plan';

/*
 * What becomes of a person's clipboard, as plain functions: each takes what the device keeps and gives
 * what it keeps next. The device's store holds it over restarts and for all tabs.
 *
 *   state     | means                                             | then the keeper
 *   ----------|---------------------------------------------------|--------------------------------------
 *   in doubt  | a request that writes brought no answer           | waits until it can't take effect any more
 *   unheard   | the server may have another clipboard by now      | asks which it has, and what is in it
 *   ending    | a clipboard was put away here                     | saves what it lacks there, then ends it
 *   behind    | the server lacks something                        | saves
 *   even      | both hold the same                                | rests
 *
 * `stateOf` tells them apart, in this order. The coach's changes (`pick` to `putAway`) come at any time
 * and in any state; the server's answers (`refused` to `ended`) end what `sent` began.
 */
export type ClipboardState = 'in doubt' | 'unheard' | 'ending' | 'behind' | 'even';

/** One clipboard, with what was done to it here since the server took it. */
export interface Held {
  /** Tells it from others, also before it has an id. */
  key: number;
  record: IClipboardSession;
  /** Begun before this device knew whether the server has a clipboard: that will be the same one. */
  isUnseen?: boolean;
  /** Count what was typed and arranged; absent once the server has it. */
  renamed?: number;
  arranged?: number;
}

export interface Kept {
  /** The one on the screen. */
  present: Held;
  /** Those put away here of which the server still has to hear, in their order. */
  away: Held[];
  /** The one that the server has for its user; 0 for none. */
  current: number;
  /** When that was last heard; epoch ms. */
  heardAt: number;
  /** Until when a request without an answer may still take effect; epoch ms, 0 without one. */
  doubtUntil: number;
  /** Tells the last request that writes: what was asked before it is out of date. */
  ticket: number;
  /** Refusals in a row. */
  refusals: number;
  /** Somebody wants to know what the server has. */
  isAsked: boolean;
}

/** How long nobody is expected to have changed the clipboard on another device; ms. */
const CALM = 3000;
/** Within this time after it was sent, a request has taken effect or never will; ms. */
const SLOWEST = 30_000;
/** The same once the connection has failed; ms. */
const LATEST = 9000;
/** After so many refusals in a row a clipboard is gone from the server. */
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

/** Whether the server lacks something of it. */
export function isBehind(held: Held): boolean {
  const { sessionPractices: entries } = held.record;
  if (entries.some(isPicked)) return true;
  const isChanged = !!held.renamed || !!held.arranged || entries.some(({ deleted }) => deleted);
  return isStored(held) && isChanged;
}

/** Whether the server lacks something, or may do so. */
export function isOpen({ present, away, doubtUntil }: Kept): boolean {
  return isBehind(present) || away.length > 0 || doubtUntil > 0;
}

export function stateOf(kept: Kept, now: number): ClipboardState {
  if (kept.doubtUntil > now) return 'in doubt';
  if (!kept.isAsked && !isOpen(kept)) return 'even';
  if (kept.doubtUntil || now - kept.heardAt >= CALM) return 'unheard';
  return kept.away.length ? 'ending' : isBehind(kept.present) ? 'behind' : 'even';
}

/** No wait ends later than this, and nothing was heard later than now, unless the clock was set back. */
export function inTime(kept: Kept, now: number): Kept {
  const latest = now + SLOWEST;
  if (kept.heardAt <= now && kept.doubtUntil <= latest) return kept;
  return { ...kept, heardAt: 0, doubtUntil: Math.min(kept.doubtUntil, latest) };
}

// --- What the coach does ----------------------------------------------------------------------

function change(kept: Kept, changes: Partial<IClipboardSession>, marks: Partial<Held> = {}): Kept {
  const { present } = kept;
  const record = { ...present.record, ...changes };
  return { ...kept, present: { ...present, ...marks, record } };
}

/** The title and the day of a clipboard that begins now. */
function beginning(): Pick<IClipboardSession, 'date' | 'title'> {
  const now = Date.now();
  return { date: writtenDate(now, 'dd/MM/yyyy'), title: `Clipboard ${writtenDate(now, 'dd/MM')}` };
}

/** Adds an entry at the end; the first one makes the record a clipboard of its `owner`. */
export function pick(
  kept: Kept,
  entry: SessionPracticeBean,
  owner: Partial<IClipboardSession>,
): Kept {
  const { sportCodeId, sessionPractices: entries, title } = kept.present.record;
  const placed = { ...entry, orderIndex: entries.length };
  return change(kept, {
    ...(sportCodeId > 0 ? {} : { ...owner, ...beginning(), ...(title && { title }) }),
    sessionPractices: [...entries, placed],
  });
}

/** The entry stays, marked, until the server has taken it out. */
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

/** Brings the entries into the order of `list`; those that it lacks follow. */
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

/** Begins a new, empty clipboard; the old one stays a plan if it holds anything. */
export function putAway(kept: Kept): Kept {
  const { present, away } = kept;
  const { sessionPractices: entries } = present.record;
  const isSomething = isStored(present) || entries.length > 0 || present.isUnseen;
  return { ...kept, present: blank(), away: isSomething ? [...away, present] : away };
}

/** The same after it became a plan: that is not to be overwritten, and what was picked since stays. */
export function leaveToPlanner(kept: Kept): Kept {
  const plan = asPlan(kept.present.record.sessionEntityId);
  return { ...kept, ...beginAnew(kept.present), away: [...kept.away, plan] };
}

const DEEDS = { pick, takeOut, arrange, rename, putAway, leaveToPlanner };

/** What a coach does, as a record that the device can write down: its name, and with what. */
export type Deed = {
  [Name in keyof typeof DEEDS]: Parameters<(typeof DEEDS)[Name]> extends [Kept, ...infer With]
    ? [name: Name, ...With]
    : never;
}[keyof typeof DEEDS];

export function carryOut(kept: Kept, [name, ...rest]: Deed): Kept {
  const deed = DEEDS[name] as (kept: Kept, ...rest: unknown[]) => Kept;
  return deed(kept, ...rest);
}

export const ask = (kept: Kept): Kept => ({ ...kept, isAsked: true, heardAt: 0 });

// --- What the server answers ------------------------------------------------------------------

/** A request that writes is about to go out; unchanged while that of another tab is on its way. */
export function sent(kept: Kept, ticket: number, now: number): Kept {
  return kept.doubtUntil > now ? kept : { ...kept, ticket, doubtUntil: now + SLOWEST };
}

/** It brought no answer: the server may have done it all the same, or be doing it. */
export function missed(kept: Kept, now: number): Kept {
  return { ...kept, heardAt: 0, doubtUntil: Math.min(kept.doubtUntil, now + LATEST) };
}

/** The server would not do what it was asked. */
export function refused(kept: Kept, now: number): Kept {
  const refusals = kept.refusals + 1;
  const next = { ...kept, refusals, heardAt: 0 };
  if (refusals < GONE) return next;
  const [first, ...others] = kept.away;
  const again = first ? { away: [asNew(first), ...others] } : { present: asNew(kept.present) };
  return { ...next, ...again, refusals: 0, current: 0, heardAt: now };
}

/** The server has taken a clipboard, or a plan that was one, as it was when it was sent. */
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

/** The server has no clipboard for its user any more. */
export function ended(kept: Kept, now: number): Kept {
  return tidy({ ...kept, current: 0, heardAt: now, doubtUntil: 0 });
}

/** The server has said which clipboard it has, 0 for none, and what is in it. */
export function heard(
  kept: Kept,
  id: number,
  stored: SessionEntityBean | undefined,
  now: number,
): Kept {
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

/** What a clipboard that was put away here holds on the server by now. */
export function reopened(kept: Kept, key: number, stored: SessionEntityBean): Kept {
  const away = kept.away.flatMap((held) => {
    if (held.key !== key) return held;
    return stored.template
      ? [asPlan(stored.sessionEntityId), beginAnew(held).present]
      : join(held, stored);
  });
  return tidy({ ...kept, away });
}

/** What the one on the screen held on the server before another took its place there. */
export function lastSeen(kept: Kept, stored: SessionEntityBean): Kept {
  return stored.template ? kept : { ...kept, present: join(kept.present, stored) };
}

/** Whether a stored clipboard came from this device, which never heard of its id. */
function holdsPicksOf({ sessionPractices }: SessionEntityBean, { record }: Held): boolean {
  return record.sessionPractices.some((own) =>
    sessionPractices?.some((stored) => isSameEntry(stored, own)),
  );
}

/** A clipboard as the server has it, with what was done here since. */
function join(held: Held, stored: SessionEntityBean): Held {
  const { record, renamed, arranged, ...rest } = held;
  const sessionPractices = mergeEntries(record.sessionPractices, withTexts(stored), {
    isArranged: !!arranged,
    isWanted: isPicked,
  });
  // The name of one that was emptied before it was ever saved went with it.
  const isBegun = record.sessionPractices.some(isPicked) || holdsPicksOf(stored, held);
  const isNamed = !!renamed && (isStored(held) || isBegun);
  const title = isNamed ? { title: record.title, modified: true } : {};
  const lists = { headerFields: [], sections: [], keywords: [], sessionPractices };
  const joined = Object.assign(new IClipboardSession(), stored, lists, title);
  return { ...rest, ...(isNamed && { renamed }), ...(arranged && { arranged }), record: joined };
}

/** Another device has ended the clipboard: what was picked here since goes into the next. */
function replaced(kept: Kept): Kept {
  const { present, away } = kept;
  const picks = present.record.sessionPractices.filter(isPicked);
  const rest = present.record.sessionPractices.filter((entry) => !picks.includes(entry));
  const old = { ...present, record: { ...present.record, sessionPractices: rest } };
  return { ...kept, ...beginAnew(present), away: [...away, old] };
}

/** A new clipboard with what the server has not got yet. */
function beginAnew({ record }: Held): Pick<Kept, 'present'> {
  const sessionPractices = record.sessionPractices.filter(isPicked);
  const next = blank();
  if (!sessionPractices.length) return { present: next };
  const { authorId, ownerId, sessionType, sessionFolderId, pricingTier, sportCodeId } = record;
  const owner = { authorId, ownerId, sessionType, sessionFolderId, pricingTier, sportCodeId };
  Object.assign(next.record, owner, beginning(), { sessionPractices });
  return { present: next };
}

/** A clipboard that became a plan: it is only to be ended, and nothing here written over it. */
function asPlan(sessionEntityId: number): Held {
  const held = blank();
  return { ...held, record: { ...held.record, sessionEntityId } };
}

/** All that it shows, for a new record on the server. */
function asNew({ record }: Held): Held {
  const live = record.sessionPractices.filter(({ deleted }) => !deleted);
  const sessionPractices = live.map((entry) => ({ ...entry, sessionPracticeId: -1 }));
  return { ...blank(), record: { ...record, sessionEntityId: -1, sessionPractices } };
}

/** Forgets what was put away once the server has it all and has ended it. */
export function tidy(kept: Kept): Kept {
  const isWanted = (held: Held) =>
    isBehind(held) || (isStored(held) && held.record.sessionEntityId === kept.current);
  return { ...kept, away: kept.away.filter(isWanted) };
}
