import type { QueueOptions, WsSendData } from './socket-data';

/** A call that has to be sent or answered; times are epoch ms. */
export interface WsQueueEntry {
  wsSendData: WsSendData;
  time: number;
  /** When it was last sent; -1 while it isn't waiting for an answer. */
  running: number;
  /** When it was answered or given up; -1 until then. */
  complete: number;
  queueData?: QueueOptions;
  /** When it was held back because an equal call is pending; 0 once it may be sent. */
  waiting?: number;
}

/** A call that was sent. It is removed from the list when the server answers it by its uuid. */
export type SentCall = Pick<WsQueueEntry, 'wsSendData' | 'time' | 'running' | 'complete'>;

/**
 * The app's calls, oldest first. The functions in this file return a new queue and don't change the
 * old one.
 */
export type CallQueue = readonly WsQueueEntry[];

/** A call without an answer counts as stuck after this time; ms. */
export const STUCK_AFTER = 10_000;
const LONG_RUNNING_STUCK_AFTER = 60_000;

const LONG_RUNNING = new Set([
  'saveEvent',
  'publishEvent',
  'unviewedNotifications',
  'initUser',
  'clubContacts',
  'uploadSuccess',
  'savePoll',
  'getFilteredEvents',
  'statsScanner',
  'pushLog',
]);

const isOpen = (entry: SentCall) => entry.complete === -1;
const isSent = (entry: SentCall) => entry.running > -1;
const uuidOf = (entry: SentCall) => entry.wsSendData.metadata?.uuid;

/** Returns whether any call still has to be sent or answered. */
export const hasOpen = (queue: CallQueue): boolean => queue.some(isOpen);

/** Returns whether a new call may be added to the queue, which refuses some duplicates. */
export function mayJoin(queue: CallQueue, call: WsSendData): boolean {
  const same = queue.filter(({ wsSendData }) => wsSendData.method === call.method);
  if (call.queueData?.noDuplicatesOnQueue) return !same.length;
  return call.method !== 'syncConversations' || !same.some(isFirstSync);
}

function isFirstSync({ wsSendData }: WsQueueEntry): boolean {
  return wsSendData.method === 'syncConversations' && wsSendData['syncTimestamp'] === -1;
}

export function join(queue: CallQueue, call: WsSendData, now: number): CallQueue {
  const entry = { wsSendData: call, time: now, running: -1, complete: -1 };
  return [...queue, { ...entry, queueData: call.queueData }];
}

/** Removes unsent calls that don't allow duplicates if a call of the same method is pending. */
export function dropDuplicates(
  queue: CallQueue,
  underWay: readonly string[],
  clubCode: string | undefined,
): CallQueue {
  return queue.filter(
    ({ wsSendData, queueData, running }) =>
      !queueData?.noDuplicates ||
      running > -1 ||
      wsSendData.club !== clubCode ||
      !underWay.includes(wsSendData.method),
  );
}

/** Removes all calls that don't allow duplicates, when a connection is opened or lost. */
export function dropNoDuplicates(queue: CallQueue): CallQueue {
  return queue.filter(({ queueData }) => !queueData?.noDuplicates);
}

/**
 * Removes answered calls and marks those to be sent now. If a method has three or more calls in the
 * queue, equal ones wait for the first one's answer.
 */
export function sendFree(
  queue: CallQueue,
  now: number,
): { queue: CallQueue; sending: WsQueueEntry[] } {
  const next = queue.filter(isOpen).map((entry) => ({ ...entry }));
  const sending: WsQueueEntry[] = [];
  for (const entry of next) {
    if (entry.running > 0 || entry.waiting) continue;
    const isOther = (other: WsQueueEntry) =>
      other.wsSendData.method === entry.wsSendData.method && uuidOf(other) !== uuidOf(entry);
    if (queue.filter(isOther).length >= 2) {
      const text = textOf(entry);
      for (const other of next) if (isOther(other) && textOf(other) === text) other.waiting = now;
    }
    entry.running = now;
    sending.push(entry);
  }
  return { queue: next, sending };
}

function textOf({ wsSendData }: WsQueueEntry): string {
  return JSON.stringify({ ...wsSendData, metadata: undefined });
}

/** Puts back a call that could not be sent. */
export function takeBack(queue: CallQueue, uuid: string | undefined): CallQueue {
  return queue.map((entry) => (uuidOf(entry) === uuid ? { ...entry, running: -1 } : entry));
}

/** Marks a call as complete, whether it was answered or not. */
export function finish(queue: CallQueue, uuid: string | undefined, now: number): CallQueue {
  return queue.map((entry) =>
    uuidOf(entry) === uuid ? { ...entry, complete: now, running: -1 } : entry,
  );
}

/** Puts back calls that have waited too long for an answer. Returns undefined if there are none. */
export function takeBackStuck(queue: CallQueue, now: number): CallQueue | undefined {
  const underWay = queue.filter((entry) => isOpen(entry) && isSent(entry));
  if (underWay.length > 10 || queue.some(suspendsTheCheck)) return undefined;
  const patient = queue.some((entry) => isSent(entry) && LONG_RUNNING.has(entry.wsSendData.method));
  const limit = patient ? LONG_RUNNING_STUCK_AFTER : STUCK_AFTER;
  // `>=`, because the timer for this check fires exactly at the limit.
  const stuck = new Set(underWay.filter(({ running }) => now - running >= limit));
  if (!stuck.size) return undefined;
  return queue.map((entry) => (stuck.has(entry) ? { ...entry, running: -1 } : entry));
}

function suspendsTheCheck(entry: WsQueueEntry): boolean {
  const { method } = entry.wsSendData;
  return method === 'syncAddressBook' || method === 'statsScanner' || isFirstSync(entry);
}

/** Gives up calls without an answer after the server has answered a ping. */
export function giveUpStale<T extends SentCall>(
  calls: readonly T[],
  checkedAt: number,
  now: number,
): T[] {
  return calls.map((call) =>
    call.complete === -1 && now - call.running >= STUCK_AFTER
      ? { ...call, complete: checkedAt }
      : call,
  );
}

/**
 * Completes all pending calls of the reply's method, and releases equal calls that were held back.
 */
export function answer(
  queue: CallQueue,
  reply: { method: string; uuid?: string },
  now: number,
): CallQueue {
  return queue.map((entry) => {
    const { method } = entry.wsSendData;
    const isMine = reply.method === `r_${method}`;
    const isMessage = method === 'sendMessageMkII' && reply.method === 'r_sendMessage';
    if (isOpen(entry) && ((isMine && isSent(entry)) || isMessage)) {
      return { ...entry, complete: now };
    }
    const isFreed = isMine && entry.waiting && uuidOf(entry) !== reply.uuid;
    return isFreed ? { ...entry, waiting: 0 } : entry;
  });
}

/**
 * Returns the call that failed if the server names only its method: the oldest one, because the
 * server answers in order.
 */
export function oldestUnderWay(
  sent: readonly SentCall[],
  reply: string | undefined,
): WsSendData | undefined {
  return sent.find((call) => isOpen(call) && reply === `r_${call.wsSendData.method}`)?.wsSendData;
}

/**
 * Puts back the calls that a new connection must send again: those that were pending, and those
 * that only seemed answered, because a reply completes all calls of its method.
 */
export function takeBackLost(queue: CallQueue, sent: readonly SentCall[]): CallQueue {
  const known = new Set(queue.filter(isOpen).map(uuidOf));
  const lost = new Map<string | undefined, WsQueueEntry>();
  for (const call of sent) {
    if (!isOpen(call) || known.has(uuidOf(call))) continue;
    const { queueData } = call.wsSendData;
    lost.set(uuidOf(call), { ...call, queueData, running: -1 });
  }
  const open = queue.filter(isOpen).map((entry) => ({ ...entry, running: -1 }));
  return [...lost.values(), ...open];
}
