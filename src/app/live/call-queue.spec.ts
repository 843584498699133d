/*
 * Runs the pure queue functions on hand-made calls at a fixed time, so that ages are exact. Calls
 * are told apart by one-letter uuids, which lets a whole queue be compared as a short string.
 */
import { expect, it } from 'vitest';
import {
  answer,
  dropDuplicates,
  join,
  mayJoin,
  sendFree,
  takeBackStuck,
  type WsQueueEntry,
} from './call-queue';

const NOW = 1_000_000;

/**
 * `more` overrides the defaults, which describe a call that is neither sent nor answered.
 */
function call(method: string, uuid: string, more: Partial<WsQueueEntry> = {}): WsQueueEntry {
  const wsSendData = { method, club: '', metadata: { uuid }, queueData: more.queueData };
  return { wsSendData, time: 0, running: -1, complete: -1, ...more };
}
const sent = (secondsAgo: number) => ({ running: NOW - secondsAgo * 1000 });
const uuids = (queue: readonly WsQueueEntry[]) =>
  queue.map(({ wsSendData }) => wsSendData.metadata?.uuid).join('');

// Sending "a" holds back "b" and "c", and its answer frees both. The answered "a" still counts in
// the next pass, so "b" has two others and holds "c" back again.
it('sends one of three equal calls at a time, and the next one when it is answered', () => {
  let queue: readonly WsQueueEntry[] = ['a', 'b', 'c'].map((uuid) => call('save', uuid));
  const order: string[] = [];
  for (const uuid of ['a', 'b', 'c']) {
    const pass = sendFree(queue, NOW);
    order.push(uuids(pass.sending));
    queue = answer(pass.queue, { method: 'r_save', uuid }, NOW);
  }
  expect(order).toEqual(['a', 'b', 'c']);
  expect(sendFree(queue, NOW).queue).toEqual([]);
});

// Two calls of a method are too few to hold any back, so "ab" go together, and a `load` between
// them doesn't count.
it.each([
  { calls: [call('save', 'a'), call('save', 'b')], goes: 'ab' },
  { calls: [call('save', 'a'), call('load', 'b'), call('save', 'c')], goes: 'abc' },
  { calls: [call('save', 'a', sent(3)), call('load', 'b', { waiting: 5 })], goes: '' },
  { calls: [call('save', 'a', { ...sent(3), complete: NOW }), call('save', 'b')], goes: 'b' },
])('of $calls.length calls, sends those that are free: "$goes"', ({ calls, goes }) => {
  expect(uuids(sendFree(calls, NOW).sending)).toBe(goes);
});

// The limit is 10 s, so 9.9 s is too short. A sent `savePoll` raises it to 60 s for all calls, an
// unsent `syncAddressBook` suspends the check, and so do eleven calls under way.
it.each([
  { calls: [call('save', 'a', sent(9.9))], stuck: '' },
  { calls: [call('save', 'a', sent(10)), call('load', 'b', sent(2))], stuck: 'a' },
  { calls: [call('save', 'a', sent(30)), call('savePoll', 'b', sent(30))], stuck: '' },
  { calls: [call('save', 'a', sent(60)), call('savePoll', 'b', sent(30))], stuck: 'a' },
  { calls: [call('save', 'a', sent(30)), call('syncAddressBook', 'b')], stuck: '' },
  { calls: 'abcdefghijk'.split('').map((uuid) => call('save', uuid, sent(90))), stuck: '' },
])('of $calls.length calls, finds those that are stuck: "$stuck"', ({ calls, stuck }) => {
  const queue = takeBackStuck(calls, NOW);
  // Comparing by index works because the order is kept.
  const back = (queue ?? []).filter(({ running }, index) => running !== calls[index].running);
  expect(uuids(back)).toBe(stuck);
  expect(!!queue).toBe(!!stuck);
});

it('a reply completes all pending calls of its method, and no others', () => {
  const queue = [
    call('save', 'a', sent(5)),
    call('save', 'b', sent(1)),
    call('save', 'c'),
    call('load', 'd', sent(5)),
  ];
  // The uuid names only "a", but "b" was sent with the same method and ends too.
  const ended = answer(queue, { method: 'r_save', uuid: 'a' }, NOW);
  expect(uuids(ended.filter(({ complete }) => complete > -1))).toBe('ab');
});

it("drops duplicate calls if their callers don't want them", () => {
  const once = { queueData: { noDuplicates: true } };
  const queue = [call('save', 'a', { ...once, ...sent(1) }), call('save', 'b', once)];
  // "a" stays because it was already sent.
  expect(uuids(dropDuplicates(queue, ['save'], ''))).toBe('a');
  const single = { method: 'save', queueData: { noDuplicatesOnQueue: true } };
  expect([mayJoin(queue, single), mayJoin([], single)]).toEqual([false, true]);
  // A timestamp of -1 marks a first sync, which keeps later ones out.
  const first = join([], { method: 'syncConversations', syncTimestamp: -1 }, NOW);
  expect(mayJoin(first, { method: 'syncConversations', syncTimestamp: 5 })).toBe(false);
});
