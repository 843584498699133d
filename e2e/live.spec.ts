/*
 * Checks the app's live connection to the local server: that it comes back after it was cut or
 * closed, and that a phone app in the background gives it up once its calls are answered. One test
 * also covers the record of the app's first use. The state is mostly read on the server's side,
 * from `live` and the store; answers can be withheld with `live.failure` and sent later with
 * `live.notify`.
 */
import { findAccount } from '../local-server/samples/accounts.ts';
import { emit } from './support/phone.ts';
import { expect, test } from './support/test.ts';

const COACH = { user: 'coach@kestrova.test' };

test('a live connection that was cut or closed is open again after 5 s', async ({
  openApp,
  control,
  server,
}) => {
  const page = await openApp('/app/home', { ...COACH, clock: true });
  const { live } = server;
  const connected = () => expect.poll(() => live.connections(4101)).toBe(1);
  await expect.poll(() => live.calls.map(({ method }) => method)).toContain('getUserActions');
  await connected();
  for (const order of [{ do: 'socket' }, { do: 'socket', code: 4501 }]) {
    await control('session', { ...COACH, ...order });
    // The drop has to be seen first, or `connected` could pass on the old connection.
    await expect.poll(() => live.connections(4101)).toBe(0);
    // The page's clock is run by the test, so the 5 s pass without a real wait.
    await page.clock.runFor(5000);
    await connected();
  }
});

test('records the first use of the phone app as soon as the user is known', async ({
  openApp,
  server,
}) => {
  await openApp('/app/home', { ...COACH, phone: true });
  const summary = () => findAccount(server.store, COACH.user)?.notificationSummary;
  await expect.poll(summary).toEqual({ androidAppLogin: true });
});

test('a phone app in the background closes its live connection once its calls are answered', async ({
  openApp,
  server,
}) => {
  const { live } = server;
  // Set before the app starts, so that its first calls stay unanswered.
  live.failure = { silent: true };
  // The test can only watch connections that are opened later.
  const page = await openApp('/assets/gfx/kestrovaLogo.svg', { ...COACH, phone: true });
  const connections: string[][] = [];
  page.on('websocket', (socket) => {
    // `push` returns the new length, so the first connection gets index 0, and each keeps its own
    // list.
    const index = connections.push([]) - 1;
    const note = (event?: string) => event && connections[index].push(event);
    // Notes just the name of a reply, such as r_recordAction. A frame without one gives undefined,
    // which `note` skips.
    socket.on('framereceived', ({ payload }) => note(/r_\w+/.exec(`${payload}`)?.[0]));
    socket.on('close', () => note('closed'));
  });
  await page.goto(new URL('/app/home', page.url()).href);
  // Calls that the app still makes at its start would open the connection again.
  await page.waitForLoadState('networkidle');
  // Without duplicates: a call is repeated if its answer takes too long.
  const called = () => [...new Set(live.calls.map(({ method }) => method))].sort();
  await expect.poll(called).toEqual(['getUserActions', 'recordAction']);
  // The app is paused while its calls are still open; the answers follow afterwards.
  await emit(page, 'App.pause', {});
  live.failure = {};
  const userActionMap = findAccount(server.store, COACH.user)?.actions;
  for (const { method, uuid } of live.calls) {
    const answer = { responseType: 'success', responseData: { userActionMap } };
    // Repeated calls are answered too, each under its own `uuid`.
    live.notify(() => ({ method: `r_${method}`, metadata: { uuid }, ...answer }));
  }
  await expect.poll(() => live.connections(4101)).toBe(0);
  // The page is hidden only after the app has been told to pause.
  const opened = await page.evaluate(() => {
    const { WebSocket } = window;
    let count = 0;
    const construct = (kind: typeof WebSocket, values: [string]) => (count++, new kind(...values));
    window.WebSocket = new Proxy(WebSocket, { construct });
    document.dispatchEvent(new Event('visibilitychange'));
    window.WebSocket = WebSocket;
    return count;
  });
  expect(opened).toBe(0);
  await emit(page, 'App.resume', {});
  await expect.poll(() => live.connections(4101)).toBe(1);
  // The first connection stayed open until both calls were answered.
  expect([...new Set(connections[0])].sort()).toEqual([
    'closed',
    'r_getUserActions',
    'r_recordAction',
  ]);
});
