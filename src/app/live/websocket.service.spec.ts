/*
 * Tests the live connection's service against the real local server, which is started once and
 * shared by the tests. Each test gets its own client, and most compare the collected replies with
 * the calls that the server recorded. Network traffic is real while the clock is fake, so tests
 * wait for an event with until before they advance the timers. The cleanup closes the client,
 * resets the server and waits until no connection is left.
 */
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, type Mock, vi } from 'vitest';
import type { SocketData } from './socket-data';
import {
  COACH,
  hashOf,
  liveClient,
  type LiveServer,
  startLiveServer,
  until,
} from './testing/live-server';
import type { WebsocketService } from './websocket.service';

let server: LiveServer;
let service: WebsocketService;
let toasts: string[];
let state: string;
let replies: SocketData[];
let recovering: Mock;

beforeAll(async () => void (server = await startLiveServer()));
afterAll(() => server.close());

beforeEach(async () => {
  // setImmediate stays real because until awaits it to let network events through; if it were
  // faked, those waits would hang.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  ({ service, toasts, recovering } = liveClient(server));
  replies = [];
  service.socketConnected.subscribe((now) => (state = now));
  service.socketData.subscribe((record) => record.method && replies.push(record));
  service.initSocketWithCredentials(COACH, 'corvane', undefined, 'kestrova');
  await until(() => state === 'isOpenWs');
});

afterEach(async () => {
  service.closeConnection(true);
  server.live.failure = {};
  // Empties the server's own array in place, so that received() starts at 0 in the next test.
  server.live.calls.length = 0;
  vi.useRealTimers();
  await until(() => server.live.connections() === 0);
});

const record = (category: string, more?: object) =>
  service.push({ method: 'recordAction', appId: 'kestrova', category, ...more });
/**
 * Returns how often the server had done the action at each reply. Every test uses its own action
 * names.
 */
const done = () => replies.map(({ data }) => data?.userAction?.action.count);
const received = () => server.live.calls.length;

async function reconnected(): Promise<void> {
  // Waits for the loss first; otherwise the old isOpenWs would satisfy the last wait before the
  // connection had broken.
  await until(() => state !== 'isOpenWs');
  // The client reconnects 5 s after a loss.
  vi.advanceTimersByTime(5000);
  await until(() => state === 'isOpenWs');
}

it.each([
  { failure: { deaf: true }, lost: 'the call' },
  { failure: { silent: true }, lost: 'its answer' },
  { failure: { deaf: true }, lost: 'the call by HTTP', more: { filler: 'x'.repeat(9000) } },
  {
    failure: { silent: true },
    lost: 'the answer to one by HTTP',
    more: { filler: 'x'.repeat(9000) },
  },
])('does a call exactly once if the connection breaks and $lost is lost', async (cut) => {
  server.live.failure = cut.failure;
  record(`cut ${cut.lost}`, cut.more);
  await until(() => received() === 1);
  // The failure ends before the drop, so that the call can be answered over the new connection.
  server.live.failure = {};
  server.live.drop(COACH.userAccountId);
  await reconnected();
  await until(() => replies.length === 1);
  // One reply with count 1 means that the action ran once, even if the call arrived twice. The
  // single uuid shows that a resent call keeps its id.
  expect(done()).toEqual([1]);
  expect(new Set(server.live.calls.map(({ uuid }) => uuid)).size).toBe(1);
});

it('resends a call that only seemed answered, because another call of its method got a reply', async () => {
  record('first of two');
  server.live.failure = { method: 'recordAction', deaf: true };
  record('second of two');
  // The server ignores the first call, too, so both are lost. Then it sends a single made-up reply.
  await until(() => received() === 2);
  // This reply carries no uuid, so it does not say which of the two calls it answers.
  server.live.notify(() => ({ method: 'r_recordAction', responseType: 'success' }));
  await until(() => replies.length === 1);
  server.live.failure = {};
  server.live.drop(COACH.userAccountId);
  await reconnected();
  await until(() => replies.length === 3);
  // The made-up reply has no data and gives undefined. The two actions have different names, so
  // each is counted as 1.
  expect(done()).toEqual([undefined, 1, 1]);
});

it('keeps calls made without a connection, and sends equal ones one after another', async () => {
  server.live.drop(COACH.userAccountId);
  await until(() => state === 'noWs');
  const length = vi.fn();
  service.queueLength.subscribe(length);
  for (let times = 0; times < 3; times++) record('three times');
  expect(length).toHaveBeenLastCalledWith(3);
  // A waiting call opens the connection at once.
  await until(() => replies.length === 3);
  expect(done()).toEqual([1, 2, 3]);
  expect(length).toHaveBeenLastCalledWith(0);
});

it("sends none of one user's calls over the next user's connection", async () => {
  server.live.failure = { deaf: true };
  record('by the first');
  // The call must have reached the server before the users change, so that it is unanswered, not
  // just unsent, at the switch.
  await until(() => received() === 1);
  server.live.failure = {};
  const next = { userAccountId: 4102, userHash: hashOf(4102), lastClubCode: '' };
  service.initSocketWithCredentials(next);
  record('by the second');
  await until(() => replies.length === 1);
  expect(server.live.calls.map(({ userAccountId }) => userAccountId)).toEqual([4101, 4102]);
});

it('sends up to 8100 characters over the socket and longer calls by HTTP', async () => {
  // The measured call has an empty filler, so room is what is left up to the limit: if it were 100
  // characters long, room would be 8000, and a filler of 8001 would exceed the limit by one.
  const room = 8100 - (await lengthOfACall());
  service.push({ method: 'recordAction', category: 'long', filler: 'x'.repeat(room) });
  await until(() => replies.length === 2);
  service.push({ method: 'recordAction', category: 'long', filler: 'x'.repeat(room + 1) });
  await until(() => replies.length === 3);
  // The first entry is the call from lengthOfACall. It has the same category, so the counts below
  // include it, too.
  expect(server.live.calls.map(({ road }) => road)).toEqual(['socket', 'socket', 'http']);
  expect(done()).toEqual([1, 2, 3]);
});

it('gets the answer to a long call that was made without a connection', async () => {
  server.live.drop(COACH.userAccountId);
  await until(() => state === 'noWs');
  record('long and late', { filler: 'x'.repeat(9000) });
  await until(() => replies.length === 1);
  expect(server.live.calls.map(({ road }) => road)).toEqual(['http']);
});

async function lengthOfACall(): Promise<number> {
  const call = { method: 'recordAction', category: 'long', filler: '' };
  service.push(call);
  await until(() => replies.length === 1);
  return JSON.stringify(call).length;
}

it('reconnects when neither a call nor a ping is answered', async () => {
  vi.advanceTimersByTime(10_000);
  server.live.failure = { silent: true };
  record('stuck');
  await until(() => received() === 1);
  // First 10 s pass without an answer to the call, then the 5000 ms after which Ping gives up.
  vi.advanceTimersByTime(10_000);
  vi.advanceTimersByTime(5000);
  expect(toasts).toEqual(['Reconnecting']);
  server.live.failure = {};
  await until(() => replies.length === 1);
  expect(done()).toEqual([1]);
});

it('gives up a call that the server ignores while it answers pings', async () => {
  vi.advanceTimersByTime(10_000);
  // Naming the method limits the failure to recordAction, so pings are still answered.
  server.live.failure = { method: 'recordAction', silent: true };
  record('ignored');
  await until(() => received() === 1);
  vi.advanceTimersByTime(10_000);
  await until(() => !service.qetActiveSocket('recordAction').length);
  server.live.drop(COACH.userAccountId);
  await reconnected();
  server.live.failure = {};
  record('next');
  await until(() => replies.length === 1);
  // The two calls are the ignored one and the next one; the reconnect did not resend the call that
  // was given up.
  expect(received()).toBe(2);
  expect(toasts).toEqual([]);
});

it("reconnects after a long silence, at the server's request and after status 501", async () => {
  const states: string[] = [];
  service.socketConnected.subscribe((now) => states.push(now));
  vi.advanceTimersByTime(60_000);
  await until(() => states.length === 3);
  server.live.sendCloser(COACH.userAccountId);
  await until(() => states.length === 5);
  server.live.drop(COACH.userAccountId, 4501);
  await reconnected();
  const [open, closed] = ['isOpenWs', 'noWs'];
  // The subscription first delivers the current open state. The silence and the server's request
  // each add closed and open, which makes 3 and then 5 states. Close code 4501 becomes status 501,
  // which is reported here in place of noWs.
  expect(states).toEqual([open, closed, open, closed, open, '501', open]);
  await until(() => server.live.connections() === 1);
});

it('tells the caller when the server failed to run a method', async () => {
  server.live.failure = { says: 'Error invoking r_recordAction for the user' };
  record('failing');
  await until(() => replies.length === 1);
  const [{ uuid }] = server.live.calls;
  const failure = { method: 'r_recordAction', responseType: 'error', metadata: { uuid } };
  expect(replies[0]).toMatchObject(failure);
  server.live.drop(COACH.userAccountId);
  await reconnected();
  server.live.failure = { says: 'Conflict with recovery' };
  record('during a recovery');
  await until(() => recovering.mock.calls.length === 1);
  // The recovery message goes to ConflictWithRecoveryService and not to the replies, so the
  // failure above remains the single one.
  expect(replies.length).toBe(1);
  // A call that was reported as failed must not be sent again.
  expect(received()).toBe(2);
});
