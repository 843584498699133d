import { request } from 'node:http';
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { accountById } from './samples/accounts.ts';
import { type LocalServer, startLocalServer } from './server.ts';
import { sketches } from './sketches/sketch.ts';

let server: LocalServer;
let cookie: string;

beforeAll(
  async () => void (server = await startLocalServer({ app: '.', pages: ['http://app.example'] })),
);
beforeEach(async () => {
  server.store.reset();
  const order = JSON.stringify({ user: 'coach@kestrova.test', do: 'open' });
  const opened = await fetch(`${server.origin}/local/session`, { method: 'POST', body: order });
  cookie = `JSESSIONID=${(await opened.json()).kvJSession}`;
});
afterAll(() => server.close());

interface Answer {
  status: number;
  headers: Record<string, unknown>;
}

/** Sends a request with headers that `fetch` doesn't let a script set. */
function ask(path: string, headers: Record<string, string>): Promise<Answer> {
  return new Promise((resolve, reject) => {
    const sent = request(server.origin + path, { headers: { cookie, ...headers } }, (reply) => {
      reply.resume();
      resolve({ status: reply.statusCode ?? 0, headers: reply.headers });
    });
    sent.on('error', reject).end();
  });
}

const DELETE = '/drills/User/DeleteAccount.do?dec=none';

it.each([
  ['a picture', { 'sec-fetch-dest': 'image', 'sec-fetch-site': 'same-origin' }],
  ['a link', { 'sec-fetch-dest': 'document', 'sec-fetch-site': 'same-origin' }],
  ['a frame', { 'sec-fetch-dest': 'iframe', 'sec-fetch-site': 'same-site' }],
  ['a foreign script', { 'sec-fetch-dest': 'empty', 'sec-fetch-site': 'cross-site' }],
  [
    'a script on another port',
    { 'sec-fetch-dest': 'empty', 'sec-fetch-site': 'same-site', origin: 'http://localhost:1' },
  ],
  [
    'a picture on an allowed page',
    { 'sec-fetch-site': 'same-site', referer: 'http://app.example/' },
  ],
  ['a form on another port in an older browser', { origin: 'http://localhost:1' }],
  ['a picture on another port in an older browser', { referer: 'http://localhost:1/drills' }],
  ['an older browser that doesn’t name the page', { 'user-agent': 'Mozilla/5.0' }],
  [
    'a link that another site redirects, without https',
    { host: 'club.example', referer: 'http://club.example/app', accept: 'text/html' },
  ],
])('refuses actions requested by %s', async (_, headers) => {
  expect((await ask(DELETE, headers)).status).toBe(403);
  expect((await ask(`/${DELETE.replace('?', ';jsessionid=x?')}`, headers)).status).toBe(403);
  expect((await ask('/servlet/EmailForm', headers)).status).toBe(403);
  expect(accountById(server.store, 4101)).toBeDefined();
});

it.each([
  ['the app', DELETE, { 'sec-fetch-dest': 'empty', 'sec-fetch-site': 'same-origin' }],
  [
    'a phone app',
    DELETE,
    { 'sec-fetch-dest': 'empty', 'sec-fetch-site': 'cross-site', origin: 'capacitor://localhost' },
  ],
  ['older browsers', DELETE, {}],
  [
    'an allowed page',
    DELETE,
    { 'sec-fetch-dest': 'empty', 'sec-fetch-site': 'same-site', origin: 'http://app.example' },
  ],
  [
    'a shared link on another site',
    '/drills/OCB.do?id=1',
    { 'sec-fetch-dest': 'document', 'sec-fetch-site': 'cross-site' },
  ],
  [
    'the link for a new password',
    '/drills/utils/login.jsp?iforgot=x',
    { 'sec-fetch-dest': 'document', 'sec-fetch-site': 'same-origin' },
  ],
  [
    'the picture that counts a view',
    '/AddLogEvent.do?t=prac',
    { 'sec-fetch-dest': 'image', 'sec-fetch-site': 'same-origin' },
  ],
])('allows %s', async (_, path, headers) => {
  expect((await ask(path, headers)).status).not.toBe(403);
});

it.each([
  ['a proxy', { 'x-forwarded-for': '203.0.113.7' }],
  ['a tunnel', { host: 'club.example' }],
])('keeps strangers who come through %s from acting as anybody', async (_, headers) => {
  const statusOf = async (path: string) => (await ask(path, headers)).status;
  expect(await statusOf('/local/')).toBe(404);
  expect(await statusOf('/local/desk.css')).toBe(404);
  expect(await statusOf('//networks;jsessionid=x/google')).toBe(404);
  const account = accountById(server.store, 4101)!;
  const signIn = '/Login.do?userName=coach@kestrova.test&password=practice';
  const isSignedIn = async (from: Record<string, string>) =>
    !!(await ask(signIn, from)).headers['set-cookie'];
  expect([await isSignedIn(headers), await isSignedIn({})]).toEqual([false, true]);
  // Members may choose the samples' password.
  account.user.userAccountId = 100_000_001;
  expect(await isSignedIn(headers)).toBe(true);
});

it('opens the control desk to nobody if the site has an address of its own', async () => {
  const site = await startLocalServer({ app: '.', address: 'https://club.example' });
  // Some proxies name neither the client nor the host that it wanted.
  const [desk, own] = await Promise.all(
    [site, server].map(({ origin }) => fetch(`${origin}/local/`)),
  );
  await site.close();
  expect([desk.status, own.status]).toEqual([404, 200]);
});

it('refuses to mail a password link when a page of another site asks for it', async () => {
  const headers = { 'sec-fetch-dest': 'document', 'sec-fetch-site': 'cross-site' };
  expect((await ask('/drills/utils/login.jsp?iforgot=x', headers)).status).toBe(403);
});

it('serves every drawing with headers that keep its scripts from running', async () => {
  const { key } = sketches(server.store).find(({ diagram, svgSource }) => diagram && svgSource)!;
  const animation = `/sketches/${key}/animation.svg`;
  const proxied = encodeURIComponent(server.origin + animation);
  const places = [
    animation,
    `/drills/i/v5/imageProxy.jsp?url=${proxied}`,
    `/corvane/proxy/imgProxy.jsp?imgURL=${proxied}`,
  ];
  for (const place of places) {
    const { headers, status } = await ask(place, {});
    expect([place, status, headers['content-type']]).toEqual([place, 200, 'image/svg+xml']);
    expect(headers['content-security-policy']).toBe("sandbox; script-src 'none'");
    expect(headers['x-content-type-options']).toBe('nosniff');
  }
});

it('fetches only pictures for other pages, and runs no actions', async () => {
  const statusOf = async (path: string) =>
    (await ask(`/drills/i/v5/imageProxy.jsp?url=${encodeURIComponent(server.origin + path)}`, {}))
      .status;
  expect(await statusOf('/drills/LogoutAction%2Edo')).toBe(403);
  expect(await statusOf('/local/requests')).toBe(404);
});

it('refuses live connections from pages of other sites', async () => {
  const connect = (origin: string) =>
    ask('/servlet/chat?userId=4101', {
      origin,
      connection: 'Upgrade',
      upgrade: 'websocket',
      'sec-websocket-version': '13',
      'sec-websocket-key': 'dGhlIHNhbXBsZSBub25jZQ==',
    });
  await expect(connect('https://club.example')).rejects.toThrow('socket hang up');
});
