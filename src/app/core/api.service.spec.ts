/*
 * Exercises ApiService through Angular's injector, with FakeServer supplying the HTTP replies and
 * recording what was sent. A shared setup builds a new server and service before each test; the
 * tests then script replies, call the service and compare the result, the rejection or the
 * recorded requests. They cover how addresses and bodies are built, how failures surface, when
 * stored replies stand in for the server, and script loading. Several tests change global state
 * such as the page address, the clock or the online state, and set it back themselves.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, type Observable } from 'rxjs';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { FakeServer } from '../../testing/fake-server';
import { ApiService } from './api.service';
import { HttpFiltersService } from './http/http-filters.service';
import { HttpQueueService } from './http/http-queue.service';
import { LocalLiveService } from './local-live.service';
import { defaultSettings, SETTINGS } from './settings';
import { StorageService } from './storage.service';

const main = 'https://main.test';
const deployments = {
  tavrelServer: 'https://tavrel.test',
  testInstanceServer: 'https://instance.test',
};
/**
 * Subscribes and gives the first emission as a promise, so a stream that fails shows up as a
 * rejection.
 */
const value = <T>(stream: Observable<T>) => firstValueFrom(stream);

let server: FakeServer;
let api: ApiService;

beforeEach(async () => {
  server = new FakeServer();
  TestBed.configureTestingModule({
    providers: [
      ...server.providers(),
      { provide: SETTINGS, useValue: { ...defaultSettings(main), ...deployments } },
      { provide: HttpFiltersService, useValue: { httpError: () => undefined } },
    ],
  });
  // The providers have to be complete by now, because the first inject creates the injector and
  // TestBed accepts no further configuration after it.
  await TestBed.inject(StorageService).loggingOut();
  // Creating the service fixes apiUrl, so a page address changed later in a test no longer alters
  // it.
  api = TestBed.inject(ApiService);
});

describe('server addresses', () => {
  // The service puts a slash of its own between host and path, so a path that starts with one
  // yields two. An empty query still leaves the "&" before ttl, and an address that starts with
  // http or contains the main host gets no prefix.
  it.each([
    ['drills/x.do', 'a=1', `${main}/drills/x.do?a=1&ttl=60&dt=`],
    ['/drills/x.do', '', `${main}//drills/x.do?&ttl=60&dt=`],
    [`${main}/x.do`, 'a=1', `${main}/x.do?a=1&ttl=60&dt=`],
    ['https://other.test/x', 'a=1', 'https://other.test/x?a=1&ttl=60&dt='],
  ])('joins the path %s and the query "%s"', (path, params, start) => {
    // Dots and question marks are escaped to match literally. The address must end in digits, as
    // getFullUrl stamps it with the current time after "dt=".
    expect(api.getFullUrl(path, 60, params)).toMatch(
      new RegExp(`^${start.replace(/[.?]/g, '\\$&')}\\d+$`),
    );
  });

  it.each([
    ['/kv/app/home', main],
    ['/tavrel/app/home', 'https://tavrel.test'],
    ['/test-instance/app/home', 'https://instance.test'],
  ])('of a page under %s belong to %s', (page, host) => {
    history.replaceState(null, '', page);
    // This is the instance that ApiService already received in the setup, before the page address
    // changed. The expected hosts therefore depend on the path being read after that.
    const localLive = TestBed.inject(LocalLiveService);
    expect(localLive.localSwitch(`${main}/a.do`)).toBe(`${host}/a.do`);
    expect(localLive.localSwitch('https://media.test/a.png')).toBe('https://media.test/a.png');
    // The address belongs to the window and not to the injector, so it would carry over into later
    // tests.
    history.replaceState(null, '', '/');
  });

  it.each([
    [`${main}/a.do`, 'https://machine.test/a.do'],
    ['https://machine.test/a.do', 'https://machine.test/a.do'],
    ['https://media.test/a.png', 'https://media.test/a.png'],
    ['./assets/i18n/en.json', './assets/i18n/en.json'],
    ['/drills/a.do', 'http://localhost/drills/a.do'],
  ])('with a virtual machine in the settings change from %s to %s', (address, switched) => {
    const virtualMachine = 'https://machine.test';
    // The setup has already created an injector with other settings, so it must be dropped before
    // new providers can be given.
    TestBed.resetTestingModule().configureTestingModule({
      providers: [{ provide: SETTINGS, useValue: { ...defaultSettings(main), virtualMachine } }],
    });
    expect(TestBed.inject(LocalLiveService).localSwitch(address)).toBe(switched);
  });

  it('sends forms as they are, and records as JSON', async () => {
    server.on('.do', '{"done":1}');
    // This call joins apiUrl and path without a slash, so the path needs its own. Values go out
    // unencoded, which is why the space in "x y" survives and a "&" trails.
    await value(api.kvJSONPost('/drills/a.do', { a: 'x y', b: 2 }));
    // With a body the address gets no ttl or dt stamp; in the next call, without one, the values
    // move into the address and "{}" is sent.
    await value(api.postKvText('drills/b.do', {}, { body: { c: 'x & y' } }));
    await value(api.postKvText('drills/c.do', { d: 4 }, { ttl: 5 }));
    await value(api.postKv('drills/f.do', new URLSearchParams({ f: '6' })));
    expect(await value(api.postJsonContent('drills/d.do', { e: 5 }))).toEqual({ done: 1 });
    // The time stamp differs on each run, so its digits are cut before comparing.
    const sent = server.requests.map(({ url, body }) => [url.replace(/dt=\d+/, 'dt='), body]);
    expect(sent).toEqual([
      [`${main}/drills/a.do`, 'a=x y&b=2&'],
      [`${main}/drills/b.do`, 'c=x%20%26%20y&dec=none'],
      [`${main}/drills/c.do?d=4&dec=none&ttl=5&dt=`, '{}'],
      [`${main}/drills/f.do?&ttl=-1&dt=`, 'f=6'],
      [`${main}/drills/d.do?&ttl=0&dt=`, { e: 5 }],
    ]);
  });
});

it('rejects with the HTTP status, or with a message if nothing answered', async () => {
  // Status 0 is falsy, so formatErrors replaces it with the general message, while 404 is passed
  // on as a bare number.
  server.answer('a.do', () => ({ status: 404 })).answer('b.do', () => ({ status: 0 }));
  server.on('c.do', '<html>no JSON</html>');
  await expect(value(api.getKvText('a.do'))).rejects.toBe(404);
  await expect(value(api.getKvText('b.do'))).rejects.toMatch(/Something bad happened/);
  // The reply arrives with status 200 but can't be parsed as JSON, so the HTTP client reports an
  // error that still carries 200.
  await expect(value(api.postKv('c.do', {}))).rejects.toBe(200);
  // getKv does not pass through formatErrors, so the caller gets the whole error object.
  await expect(value(api.getKv('a.do'))).rejects.toMatchObject({ status: 404 });
  server.on('d.do', {});
  // An empty record is valid JSON but no array, so isGood turns it into an error with status 200.
  const list = api.getKv('d.do', {}, { isGood: Array.isArray });
  await expect(value(list)).rejects.toMatchObject({ status: 200 });
});

const HOTEL = '<!DOCTYPE html>\n<html><title>Free Wi-Fi</title></html>';
/**
 * Here the product's word stands only inside addresses: after a dot, after a slash and after an
 * encoded slash. The pattern in namesProduct must count none of these.
 */
const LEADING_BACK = HOTEL.replace(
  'Free',
  'Sign in to reach www.kestrova.com <a href="https://kestrova.com/x">Go</a> <a href="/login?to=https%3A%2F%2Fkestrova.com">',
);

// The expected outcomes are in the order text, web page, record. A rejection shows as 200: either
// refusePage threw it, or the body was no JSON. The last body starts with a brace, so the page
// inside it does not make it a whole page.
it.each([
  ['a page of the network', HOTEL, [200, 200, 200]],
  ['one that leads back to the site', LEADING_BACK, [200, 200, 200]],
  ['a page of the site', '<html><title>Kestrova</title>Thanks</html>', [200, 'taken', 200]],
  ['a part of a page', '<div>Saved</div>', ['taken', 'taken', 200]],
  [
    'a record that holds a page',
    `{"story":"${HOTEL.replace('\n', '')}"}`,
    ['taken', 'taken', 'taken'],
  ],
])('accepts %s as a text, as a web page or as a record: %s', async (_case, body, expected) => {
  server.on('.do', body);
  const requests: Observable<unknown>[] = [
    api.getKvText('a.do'),
    api.formPost('b.do', {}, { page: true }),
    api.postKv('c.do', {}),
  ];
  // Rejections become plain values, so Promise.all waits for all three outcomes instead of
  // stopping at the first failure.
  const outcomes = requests.map((request) =>
    value(request).then(
      () => 'taken',
      (error) => error,
    ),
  );
  expect(await Promise.all(outcomes)).toEqual(expected);
});

it.each([
  { action: 'drills/Search.do', seconds: 20 },
  { action: 'drills/AddComment.do', seconds: 30 },
])('waits $seconds seconds for an answer from $action', async ({ action, seconds }) => {
  vi.useFakeTimers();
  server.answer(action, () => new Promise(() => undefined));
  let failure = '';
  // The handler is attached before the clock moves, so the rejection is caught when the timeout
  // fires.
  value(api.getKvText(action)).catch((error) => (failure = error));
  // Brackets the limit: for 20 seconds, nothing may have failed at 19 and the failure must be
  // there at 21.
  await vi.advanceTimersByTimeAsync((seconds - 1) * 1000);
  expect(failure).toBe('');
  await vi.advanceTimersByTimeAsync(2000);
  vi.useRealTimers();
  expect(failure).toMatch(/Something bad/);
});

describe('cached replies', () => {
  // Path and values stay the same, so these reads share one stored reply, although ttl and time
  // stamp in the address differ.
  const read = (ttl = 0, cacheFirst = false) => {
    const options = { ttl, cacheFirst, responseType: 'text' } as const;
    return value(api.getApiData<string>('drills/list.jsp', { a: 1 }, options));
  };

  it('replace a request while they are fresh, or if the caller prefers them', async () => {
    server.on('list.jsp', 'one');
    expect(await read()).toEqual({ body: 'one' });
    server.on('list.jsp', 'two');
    expect(await read(0, true)).toMatchObject({ body: 'one', wasCached: 'cacheFirst' });
    // The stored "one" was saved with a ttl of 0 and isn't fresh, so the server is asked. Its
    // reply is kept for 60 seconds and serves the next read, which makes two requests for four
    // reads.
    expect(await read(60)).toEqual({ body: 'two' });
    expect(await read(60)).toMatchObject({ body: 'two', wasCached: 'ttl' });
    expect(server.requests).toHaveLength(2);
  });

  it('count as old if the clock was ahead when they were stored', async () => {
    server.on('list.jsp', 'one');
    // Stores the reply with a clock two days ahead. Once the clock is back, an expiry reckoned
    // from that time would make the reply look fresh for two days.
    const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 2 * 86_400_000);
    await read(60);
    clock.mockRestore();
    server.on('list.jsp', 'two');
    expect(await read(0, true)).toMatchObject({ body: 'one', callTimestamp: 1 });
    expect(await read(60)).toEqual({ body: 'two' });
  });

  it('are used when the server fails or the device is offline', async () => {
    server.answer('list.jsp', () => ({ status: 500 }));
    // A failed read does not reject: with nothing stored it yields a result without a body.
    expect(await read()).toEqual({ wasCached: 'noCached' });
    server.on('list.jsp', 'one');
    await read();
    server.answer('list.jsp', () => ({ status: 500 }));
    expect(await read()).toMatchObject({ body: 'one', wasCached: 'http error' });
    const asked = server.requests.length;
    dispatchEvent(new Event('offline'));
    expect(await read()).toMatchObject({ body: 'one', wasCached: 'offline' });
    // The count is unchanged because getApiData turns to the store before sending anything when
    // offline.
    expect(server.requests).toHaveLength(asked);
    dispatchEvent(new Event('online'));
  });

  it.each([HOTEL, '', '{}'])('stay unchanged when the server answers with "%s"', async (body) => {
    // Stricter than the default check, which refuses only whole pages and would let the empty text
    // and "{}" replace the stored list.
    const isGood = (reply: unknown) => /^\[/.test(String(reply));
    const ask = () =>
      value(api.getApiData('drills/good.jsp', {}, { responseType: 'text', isGood }));
    server.on('good.jsp', '[1]');
    await ask();
    server.on('good.jsp', body);
    expect(await ask()).toMatchObject({ body: '[1]', wasCached: 'http error' });
    // The second call shows that the refused reply was not stored by the first.
    expect(await ask()).toMatchObject({ body: '[1]' });
  });

  it('are used for a text with a time to live when no server can be reached, but not for others', async () => {
    const ask = (path: string, ttl: number) => value(api.getKvText(path, { a: ttl }, { ttl }));
    // Only a ttl above 0 makes getKvText keep a copy, so "now.js", read with -1, has nothing to
    // fall back on.
    server.on('list.js', 'a list').on('now.js', 'passing');
    await ask('list.js', 60);
    await ask('now.js', -1);
    server.answer('.js', () => ({ status: 0 }));
    expect(await ask('list.js', 60)).toBe('a list');
    await expect(ask('now.js', -1)).rejects.toMatch(/Something bad/);
    await expect(ask('other.js', 60)).rejects.toMatch(/Something bad/);
    server.answer('.js', () => ({ status: 404 }));
    // A 404 means that the server did answer, so the error reaches the caller although a copy is
    // stored.
    await expect(ask('list.js', 60)).rejects.toBe(404);
  });

  it.each([
    ['an answer to somebody signed out', 'drills/list.jsp', 'no role'],
    ['an action that saves', 'drills/SaveList.do', 'saved'],
  ])('do not include %s', async (_case, path, body) => {
    server.on(path, body);
    // With cacheFirst a stored reply would come back marked wasCached, so an equal bare body on
    // the second call proves that nothing was reused.
    const ask = () =>
      value(api.getApiData(path, {}, { ttl: 60, cacheFirst: true, responseType: 'text' }));
    expect(await ask()).toEqual({ body });
    expect(await ask()).toEqual({ body });
  });

  it('do not include the login page that a lost session returns in place of a list', async () => {
    const queue = TestBed.inject(HttpQueueService);
    queue.getFiredAutoLogin().subscribe(({ trigger }) => trigger && queue.abandonRelogin());
    server.on('list.jsp', '<form action="pleaseLogin.jsp">');
    expect((await read(60)).body).toBeUndefined();
    server.on('list.jsp', 'a list');
    // Had the login page been stored, this read would return it, as it accepts stored replies of
    // any age.
    expect(await read(60, true)).toEqual({ body: 'a list' });
  });

  it('include the signed-in user under one key, without password and session', async () => {
    const page = 'drills/iphone/app2010/properties.jsp';
    const record = '{"user":{"userName":"a","password":"s3cret"},"kvJSession":"AB"}';
    server.on(page, record);
    // The value t differs between the calls, yet the second must find what the first stored.
    const ask = (t: number) =>
      value(api.getApiData<string>(page, { t }, { cacheFirst: true, responseType: 'text' }));
    // The caller gets the reply in full; only the stored copy lacks password and session.
    expect(await ask(1)).toEqual({ body: record });
    const { body, wasCached } = await ask(2);
    expect(wasCached).toBe('cacheFirst');
    expect(JSON.parse(body ?? '')).toEqual({ user: { userName: 'a' } });
  });
});

it("loads a script once, and rejects if it can't be loaded", async () => {
  const load = () => api.loadScript('/assets/runtime6.js', 'runtime6');
  const done: number[] = [];
  const loading = [1, 2].map((caller) => load().then(() => done.push(caller)));
  // Lets pending callbacks run, so a promise that had resolved too early would already have added
  // its caller to the list.
  await Promise.resolve();
  expect(done).toEqual([]);
  document.querySelector('script[src*=runtime6]')?.dispatchEvent(new Event('load'));
  await Promise.all(loading);
  expect(await load()).toBe(true);
  expect(document.querySelectorAll('script[src*=runtime6]')).toHaveLength(1);
  const failing = api.loadScript('/assets/gone.js', 'gone');
  // On an error the service removes the element and forgets the marker, so a later call can try
  // again.
  document.querySelector('script[src*=gone]')?.dispatchEvent(new Event('error'));
  await expect(failing).rejects.toThrow('gone');
});
