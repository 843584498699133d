import type { QueueOptions, WsSendData } from './socket-data';

/** One call that waits for its turn or its answer; times are epoch ms. */
export interface WsQueueEntry {
  wsSendData: WsSendData;
  time: number;
  /** When it was last sent; -1 while it is not under way. */
  running: number;
  /** When it was answered or given up; -1 while it is open. */
  complete: number;
  queueData?: QueueOptions;
  /** When it was held back because the same call is under way already; 0 once it is free again. */
  waiting?: number;
}

/** A call that was sent; it leaves the list when the server answers that very call. */
export type SentCall = Pick<WsQueueEntry, 'wsSendData' | 'time' | 'running' | 'complete'>;

/** The calls of the app, oldest first. Every function here leaves the queue it gets as it was. */
export type CallQueue = readonly WsQueueEntry[];

/** Ms after which a call without an answer is looked into. */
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

/** Whether a call still waits for its turn or its answer. */
export const hasOpen = (queue: CallQueue): boolean => queue.some(isOpen);

/** Whether a new call may join the queue, going by those that are in it. */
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

/** Without the unsent calls that want no duplicates while one of their method is under way. */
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

/** Without all calls that want no duplicates: a connection begins and ends without them. */
export function dropNoDuplicates(queue: CallQueue): CallQueue {
  return queue.filter(({ queueData }) => !queueData?.noDuplicates);
}

/**
 * Takes the answered calls out and marks the free ones as sent. Of three or more same calls one
 * goes out; the others are held until an answer frees them.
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

/** Puts a call back that could not be sent. */
export function takeBack(queue: CallQueue, uuid: string | undefined): CallQueue {
  return queue.map((entry) => (uuidOf(entry) === uuid ? { ...entry, running: -1 } : entry));
}

/** Ends one call, whatever became of it. */
export function finish(queue: CallQueue, uuid: string | undefined, now: number): CallQueue {
  return queue.map((entry) =>
    uuidOf(entry) === uuid ? { ...entry, complete: now, running: -1 } : entry,
  );
}

/** Takes back the calls that wait too long for an answer; absent when there are none. */
export function takeBackStuck(queue: CallQueue, now: number): CallQueue | undefined {
  const underWay = queue.filter((entry) => isOpen(entry) && isSent(entry));
  if (underWay.length > 10 || queue.some(suspendsTheCheck)) return undefined;
  const patient = queue.some((entry) => isSent(entry) && LONG_RUNNING.has(entry.wsSendData.method));
  const limit = patient ? LONG_RUNNING_STUCK_AFTER : STUCK_AFTER;
  // The check's own timer comes exactly at the limit.
  const stuck = new Set(underWay.filter(({ running }) => now - running >= limit));
  if (!stuck.size) return undefined;
  return queue.map((entry) => (stuck.has(entry) ? { ...entry, running: -1 } : entry));
}

function suspendsTheCheck(entry: WsQueueEntry): boolean {
  const { method } = entry.wsSendData;
  return method === 'syncAddressBook' || method === 'statsScanner' || isFirstSync(entry);
}

/** Gives up the calls that the server did not answer although it is alive. */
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

/** A reply ends every call of its method that is under way, and frees the same calls held back. */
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

/** The call that a failure is about when the server names its method alone: it answers in order. */
export function oldestUnderWay(
  sent: readonly SentCall[],
  reply: string | undefined,
): WsSendData | undefined {
  return sent.find((call) => isOpen(call) && reply === `r_${call.wsSendData.method}`)?.wsSendData;
}

/**
 * What a new connection has to send again: the calls that were under way on the lost one, and those
 * that only seemed answered, because a reply ends all calls of its method.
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
