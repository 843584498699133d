import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { findByPath } from './action.ts';
import { readAddress } from './address.ts';
import { accountById } from './samples/accounts.ts';
import { type LocalServer, startLocalServer } from './server.ts';
import { findSession } from './sessions.ts';

const folder = mkdtempSync(join(tmpdir(), 'kestrova-'));
const options = { app: folder, data: join(folder, 'records.db') };
let server: LocalServer;

beforeAll(async () => void (server = await startLocalServer(options)));
beforeEach(() => order('reset', {}));
afterAll(async () => {
  await server.close();
  rmSync(folder, { recursive: true });
});

const ask = (path: string, init?: RequestInit) => fetch(server.origin + path, init);
const order = (path: string, body: object) =>
  ask(`/local/${path}`, { method: 'POST', body: JSON.stringify(body) });

async function logIn(userName = 'coach@kestrova.test', password = 'practice') {
  const reply = await ask(`/Login.do?userName=${userName}&password=${password}&dec=none`);
  return reply.text();
}
const session = async () => JSON.parse(await logIn()).kvJSession as string;

it.each([
  ['//drills/a.do?&ttl=1', 'drills/a.do', undefined, 'ttl=1'],
  ['/drills/a.do;jsessionid=AB?', 'drills/a.do', 'AB', ''],
  ['/drills/a.jsp?file=/x.html?dec=none', 'drills/a.jsp', undefined, 'file=%2Fx.html&dec=none'],
  ['/app/100%/x', 'app/100%/x', undefined, ''],
])('reads the address %s', (address, path, sessionId, query) => {
  const read = readAddress(address);
  expect([read.path, read.sessionId, read.query.toString()]).toEqual([path, sessionId, query]);
});

it('prefers an action with the exact name to those with stars', () => {
  const table = { 'drills/*/index.jsp': 1, 'drills/all/index.jsp': 2, 'media/**': 3 };
  const found = (path: string) => findByPath(table, path);
  expect(found('drills/all/index.jsp')).toEqual({ found: 2, pathParams: [] });
  expect(found('drills/Hockey/index.jsp')).toEqual({ found: 1, pathParams: ['Hockey'] });
  expect(found('media/a/b.png')).toEqual({ found: 3, pathParams: ['a/b.png'] });
  expect(found('drills/a/b/index.jsp')).toBeUndefined();
});

describe('sessions', () => {
  it('are opened only with the right password, and can be named in the address', async () => {
    expect(await logIn('coach@kestrova.test', 'wrong')).toContain('userLoginFailed.jsp');
    const id = await session();
    const user = await ask(`//drills/iphone/app2010/properties.jsp;jsessionid=${id}?&dec=none`);
    expect((await user.json()).user.postCode).toBe('02139');
    await ask(`/drills/LogoutAction.do;jsessionid=${id}?`);
    const after = await ask(`/drills/iphone/app2010/properties.jsp;jsessionid=${id}?`);
    expect(await after.text()).toBe('no role');
  });

  it("renew their user's cookie once a day, but sign in nobody who follows a link", async () => {
    const reply = await ask(
      '/Login.do?userName=coach@kestrova.test&password=practice&rememberMe=true',
    );
    const { kvJSession: id } = await reply.json();
    const cookieFor = async (cookie: string) => {
      const address = `/drills/iphone/app2010/properties.jsp;jsessionid=${id}?`;
      return (await ask(address, { headers: { cookie } })).headers.get('set-cookie');
    };
    const own = `JSESSIONID=${id}`;
    expect(await cookieFor(own)).toBeNull();
    Object.assign(findSession(server.store, id)!, { renewed: 0 });
    expect(await cookieFor('')).toBeNull();
    expect(await cookieFor(own)).toContain(own);
  });

  it('are reported as lost in the format in which the app reads the reply', async () => {
    const text = await ask('/ltad/GoTo/KeepAlive.do?alive=0');
    expect(await text.text()).toContain('pleaseLogin.jsp');
    expect((await ask('/drills/User/GetAttributes.do')).status).toBe(666);
  });
});

it("answers a missing action with status 404, not with the app's page", async () => {
  expect((await ask('/drills/NoSuchAction.do?a=1')).status).toBe(404);
});

it('fails as often as ordered, and keeps passwords out of the log', async () => {
  const failure = { status: 502, statusText: 'Bad Gateway', times: 2 };
  await order('next', { action: '/Login.do', ...failure });
  const replies = [
    await ask('/Login.do?password=geheim'),
    await ask('/Login.do'),
    await ask('/Login.do'),
  ];
  expect(replies.map(({ status }) => status)).toEqual([502, 502, 200]);
  expect(replies[0].statusText).toBe('Bad Gateway');
  const log = await (await ask('/local/requests')).text();
  expect(log).toContain('password=***');
  expect(log).not.toContain('geheim');
});

it('keeps saved records after a restart, and removes them when the samples are restored', async () => {
  const foreign = join(folder, 'files', 'photo.png');
  mkdirSync(dirname(foreign));
  writeFileSync(foreign, 'not ours');
  const attribute = encodeURIComponent(JSON.stringify({ name: 'colour', value: 'red' }));
  const save = `drills/User/SetAttribute.do;jsessionid=${await session()}?attribute=${attribute}`;
  await ask(`/${save}`);
  // The file must be complete even if the process is killed now.
  expect(readFileSync(options.data, 'utf8')).toContain('colour');
  await server.close();
  server = await startLocalServer(options);
  const read = async () =>
    (await ask(`/drills/User/GetAttributes.do;jsessionid=${await session()}?`)).json();
  const saved = { name: 'colour', value: 'red' };
  expect((await read()).attributes).toContainEqual(expect.objectContaining(saved));
  await order('reset', {});
  expect((await read()).attributes).not.toContainEqual(expect.objectContaining(saved));
  expect(existsSync(foreign)).toBe(true);
});

it("refuses to start with another server's records, or with damaged ones", async () => {
  await expect(startLocalServer(options)).rejects.toThrow('Another Kestrova server');
  const data = join(folder, 'damaged.db');
  const first = await startLocalServer({ ...options, data });
  expect(accountById(first.store, 4101)).toBeDefined();
  await first.close();
  // Cut more than a page of the database, because the end of the last one may be unused.
  const cut = readFileSync(data).subarray(0, -5000);
  writeFileSync(data, cut);
  // The path may also be that of an earlier version.
  for (const path of [data, data.replace(/db$/, 'json')]) {
    await expect(startLocalServer({ ...options, data: path })).rejects.toThrow(data);
    expect(readFileSync(data)).toEqual(cut);
  }
});

it('names a time zone that browsers know, and reaches the assistant through https', async () => {
  vi.stubEnv('TZ', '');
  const headers = { 'x-forwarded-proto': 'https' };
  const reply = await fetch(`${server.origin.replace('localhost', '127.0.0.1')}/settings.json`, {
    headers,
  }).finally(() => vi.unstubAllEnvs());
  const { assistantServer, serverTimeZone } = await reply.json();
  expect(serverTimeZone).toBe('UTC');
  expect(assistantServer).toMatch(/^https:/);
});

it('counts the days since a user has registered', async () => {
  const account = accountById(server.store, 4101)!;
  account.user['madeDateTimestamp'] = Date.now() - 8.5 * 86_400_000;
  expect(JSON.parse(await logIn()).user.memberDays).toBe(8);
});
