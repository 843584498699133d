import { TestBed } from '@angular/core/testing';
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { AnalyticsService } from '../core/analytics.service';
import {
  COACH,
  liveClient,
  type LiveServer,
  startLiveServer,
  until,
} from '../live/testing/live-server';
import type { WebsocketService } from '../live/websocket.service';
import { UserAccountService } from './user-account.service';
import { type UserActionEntry, UserActionService } from './user-action.service';

let server: LiveServer;
let socket: WebsocketService;
let actions: UserActionService;

beforeAll(async () => void (server = await startLiveServer()));
afterAll(() => server.close());

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  ({ service: socket } = liveClient(server, [
    { provide: AnalyticsService, useValue: { logEvent: () => undefined } },
    { provide: UserAccountService, useValue: { currentUser: () => ({ user: COACH }) } },
  ]));
  actions = TestBed.inject(UserActionService);
  socket.initSocketWithCredentials(COACH);
});

afterEach(async () => {
  socket.closeConnection(true);
  server.live.failure = {};
  server.live.calls.length = 0;
  vi.useRealTimers();
  await until(() => server.live.connections() === 0);
});

const asked = () => server.live.calls.filter(({ method }) => method === 'getUserActions').length;

function follow(name: string): { answers: (UserActionEntry | false | undefined)[] } {
  const answers: (UserActionEntry | false | undefined)[] = [];
  actions.hasAction(name).subscribe((answer) => answers.push(answer));
  return { answers };
}

it('loads the actions once for all callers within 3 s', async () => {
  server.live.failure = { method: 'getUserActions', silent: true };
  const [missing, known] = [follow('neverDone'), follow('usedSearch')];
  await until(() => asked() === 1);
  vi.advanceTimersByTime(2999);
  follow('usedSearch');
  expect(asked()).toBe(1);
  server.live.failure = {};
  vi.advanceTimersByTime(1);
  follow('usedSearch');
  await until(() => !!known.answers.at(-1));
  expect(asked()).toBe(2);
  expect(known.answers.at(-1)).toMatchObject({ action: { count: 2 } });
  expect([missing.answers[0], missing.answers.at(-1)]).toEqual([undefined, false]);
});

it('counts each of two actions that are recorded together', async () => {
  const { answers } = follow('seenBoth');
  await until(() => answers.length === 2);
  actions.recordUserAction('usedSearch');
  actions.recordUserAction('seenBoth');
  await until(() => !!answers.at(-1));
  const counts = ['usedSearch', 'seenBoth'].map((name) => {
    const entry = follow(name).answers[0];
    return entry && entry.action.count;
  });
  expect(counts).toEqual([3, 1]);
  expect(asked()).toBe(1);
});
