import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { loadSettings } from './settings';

const file = { mainServer: 'https://main.test' };
const held = () => new Promise<Response>(() => undefined);
const answer = async () => new Response(JSON.stringify(file));
const page = async () => new Response('<html><app-root></app-root></html>');
const fail = () => Promise.reject(new TypeError('Failed to fetch'));

beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it.each([
  { what: 'arrive', replies: [answer], server: file.mainServer, after: 0 },
  { what: 'do not exist', replies: [page], server: location.origin, after: 0 },
  { what: 'fail to load once', replies: [fail, answer], server: file.mainServer, after: 1000 },
  { what: 'get no reply at first', replies: [held, answer], server: file.mainServer, after: 1000 },
  { what: 'never get a reply', replies: [held], server: location.origin, after: 6000 },
  {
    what: 'never get a reply, but were stored before',
    replies: [held],
    server: file.mainServer,
    after: 3000,
    stored: true,
  },
  {
    what: 'fail to load, but were stored before',
    replies: [fail],
    server: file.mainServer,
    after: 0,
    stored: true,
  },
])('starts after $after ms when the settings $what', async ({ replies, server, after, stored }) => {
  if (stored) localStorage.setItem('settings', JSON.stringify(file));
  const fetch = vi.fn(replies.at(-1));
  for (const reply of replies.slice(0, -1)) fetch.mockImplementationOnce(reply);
  vi.stubGlobal('fetch', fetch);
  const start = Date.now();
  const loading = loadSettings().then(({ mainServer }) => [mainServer, Date.now() - start]);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await loading).toEqual([server, after]);
});

it.each([
  ['Europe/London', 'Europe/London'],
  ['Etc/Unknown', ''],
])('reads the servers’ time zone "%s" as "%s"', async (serverTimeZone, used) => {
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ serverTimeZone })));
  const loading = loadSettings();
  await vi.advanceTimersByTimeAsync(10_000);
  expect((await loading).serverTimeZone).toBe(used);
});

it('names the fault in a settings file that it cannot read', async () => {
  const report = vi.spyOn(console, 'error').mockReturnValue();
  vi.stubGlobal('fetch', async () => new Response('{ "mainServer": "https://main.test" "a": 1 }'));
  const loading = loadSettings();
  await vi.advanceTimersByTimeAsync(10_000);
  expect((await loading).mainServer).toBe(location.origin);
  expect(report).toHaveBeenCalledWith('settings.json is ignored:', expect.stringMatching(/JSON/));
});
