import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import type { SocketData } from './socket-data';
import { COACH, liveClient, type LiveServer, startLiveServer, until } from './testing/live-server';
import type { WebsocketService } from './websocket.service';

let server: LiveServer;
let service: WebsocketService;
let toasts: string[];
let state: string;
let replies: SocketData[];

beforeAll(async () => void (server = await startLiveServer()));
afterAll(() => server.close());

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  ({ service, toasts } = liveClient(server));
  replies = [];
  service.socketConnected.subscribe((now) => (state = now));
  service.socketData.subscribe((record) => record.method && replies.push(record));
  service.initSocketWithCredentials(COACH, 'corvane', undefined, 'kestrova');
  await until(() => state === 'isOpenWs');
});

afterEach(async () => {
  service.closeConnection(true);
  server.live.trouble = {};
  server.live.calls.length = 0;
  vi.useRealTimers();
  await until(() => server.live.connections() === 0);
});

const record = (category: string) => service.push({ method: 'recordAction', category });
const counts = () => replies.map(({ data }) => data.userAction?.action.count);

it('answers', async () => {
  record('one');
  await until(() => replies.length === 1);
  expect(counts()).toEqual([1]);
  expect(toasts).toEqual([]);
});
