/*
 * Sends requests through Angular's real HttpClient and the server's providers to a FakeServer,
 * then checks which addresses were asked and what the caller received. The real HttpQueueService
 * carries the sign-in trigger, and signInWhenAsked answers it, so a lost session runs its full
 * course: failure, trigger, login, user page, repeat. HttpFiltersService is replaced by a spy. A
 * test whose sign-in should succeed must first change the user page's reply, because the default
 * "no role" drops the session id.
 */
import { HttpClient, HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { FakeServer } from '../../../testing/fake-server';
import { USER_PAGE } from './addresses';
import { HttpFiltersService } from './http-filters.service';
import { type AutoLoginTrigger, HttpQueueService } from './http-queue.service';

/**
 * Holds the marker "pleaseLogin.jsp", so a reply with this text counts as a lost session and
 * becomes the error 'ENV-01'.
 */
const LOGIN_PAGE = '<form action="pleaseLogin.jsp">';
const USER = `/${USER_PAGE}`;

let server: FakeServer;
const httpError = vi.fn();

beforeEach(() => {
  httpError.mockClear();
  server = new FakeServer()
    .on('.do', { ok: 'true', deep: [{ no: 'false', text: 'true', coaches: ['true'] }] })
    .on('Login.do', { kvJSession: 'NEW', user: {} })
    .on(USER, 'no role');
  TestBed.configureTestingModule({
    providers: [...server.providers(), { provide: HttpFiltersService, useValue: { httpError } }],
  });
});

const text = (url: string) =>
  firstValueFrom(TestBed.inject(HttpClient).get(url, { responseType: 'text' }));
const json = (url: string) => firstValueFrom(TestBed.inject(HttpClient).get(url));

/** Signs in again when a lost session requires it, as the account service does. */
function signInWhenAsked(
  login: () => Promise<unknown> = () => json('/Login.do?u=1'),
): AutoLoginTrigger[] {
  // The caller keeps this array and reads its length later, so it shows how many sign-ins were
  // asked for.
  const raised: AutoLoginTrigger[] = [];
  TestBed.inject(HttpQueueService)
    .getFiredAutoLogin()
    .subscribe((trigger) => {
      // The queue replays its current value on subscription and emits again on each reset. Neither
      // asks for a sign-in.
      if (!trigger.trigger) return;
      raised.push(trigger);
      // The login reply only brings the id. Waiting requests are released by the user page, so it
      // has to be fetched afterwards.
      login().then(
        () => text(USER),
        () => undefined,
      );
    });
  return raised;
}

// The first login brings NEW, which goes before the query: a.do?a=1 becomes
// a.do;jsessionid=NEW?a=1. The second login is sent without it but brings it back for the user
// page. That page answers "no role", so the last request has no id.
it('sends the session id only to server actions, and never to a login', async () => {
  await json('/Login.do?u=1');
  await text('/drills/a.do?a=1');
  await text('/drills/a.do?liosss=n');
  await text('/assets/a.svg').catch(() => undefined);
  await text('/Login.do?u=2');
  server.on(USER, 'no role');
  await text(`${USER}?a=1`);
  await text('/drills/a.do?a=2');
  expect(server.asked()).toEqual([
    '/Login.do?u=1',
    '/drills/a.do;jsessionid=NEW?a=1',
    '/drills/a.do?liosss=n',
    '/assets/a.svg',
    '/Login.do?u=2',
    `${USER};jsessionid=NEW?a=1`,
    '/drills/a.do?a=2',
  ]);
  expect(server.requests.every((request) => request.withCredentials)).toBe(true);
});

it('converts the flags of a JSON reply to booleans and removes its nulls, at every depth', async () => {
  const deep = [{ no: false, text: 'true', coaches: ['true'] }];
  expect(await json('/drills/a.do')).toEqual({ ok: true, deep });
  // A text reply stays as it came, so its quoted flags survive.
  expect(await text('/drills/a.do')).toContain('"true"');
  server.on('.do', { list: [{ title: null, template: null }, null] });
  const { list = [] } = (await json('/drills/a.do')) as { list?: object[] };
  // The strict comparison tells an undefined value from a missing key: title keeps its key, while
  // template and the null list entry stay null.
  expect(list).toStrictEqual([{ title: undefined, template: null }, null]);
});

// One request loses the session through a login page, the other through status 666. Each is asked
// twice, first without an id and then with NEW, but they share one trigger.
it('renews the session once for all requests that lost it', async () => {
  const raised = signInWhenAsked();
  server.on(USER, '{}');
  server.answer('drills/a', ({ url }) => ({ body: url.includes('=NEW') ? 'fresh' : LOGIN_PAGE }));
  server.answer('drills/b', ({ url }) =>
    url.includes('=NEW') ? { body: { hidden: 'false' } } : { status: 666 },
  );
  expect(await Promise.all([text('/drills/a.do?a=1'), json('/drills/b.do?b=1')])).toEqual([
    'fresh',
    { hidden: false },
  ]);
  expect(raised).toHaveLength(1);
  expect(server.asked('drills/a')).toHaveLength(2);
  expect(server.asked('drills/b')).toHaveLength(2);
  expect(httpError).not.toHaveBeenCalled();
});

// Both requests leave with NEW. The first one's failure renews the session to NEWER, and only then
// does the late one get its login page. Its old id differs from the current one, so it is repeated
// without a second trigger.
it('does not renew the session again when an older request fails late', async () => {
  await json('/Login.do?u=0');
  const raised = signInWhenAsked(() => {
    server.on('Login.do', { kvJSession: 'NEWER' });
    return json('/Login.do?u=1');
  });
  let answerLate = () => {};
  const renewed = new Promise<void>((resolve) => (answerLate = resolve));
  server.on(USER, '{}');
  server.answer('drills/a', async ({ url }) => {
    if (url.includes('=NEWER')) return { body: 'fresh' };
    if (url.includes('late')) await renewed;
    return { body: LOGIN_PAGE };
  });
  const late = text('/drills/a.do?late');
  expect(await text('/drills/a.do?a=1')).toBe('fresh');
  answerLate();
  expect(await late).toBe('fresh');
  expect(raised).toHaveLength(1);
});

it('repeats a request only once, and checks the second reply like the first', async () => {
  signInWhenAsked();
  server.on(USER, '{}').on('drills/a', LOGIN_PAGE);
  // The repeat's login page is still recognised, but it reaches the caller as an error instead of
  // starting another sign-in.
  await expect(text('/drills/a.do')).rejects.toBe('ENV-01');
  expect(server.asked('drills/a')).toHaveLength(2);
});

it("does not mistake users' words for a message of the server", async () => {
  const raised = signInWhenAsked();
  await json('/Login.do?u=1');
  const comment = 'There is no role for an Expired Page or requiresAdminAccess.jsp here';
  const comments = `[{commentText: "${comment}"}]`;
  server.on('drills/a', comments);
  expect(await text('/drills/a.do')).toBe(comments);
  await text('/drills/a.do');
  expect(raised).toEqual([]);
  // An id still present in the second request proves that "no role" inside the record did not
  // clear it.
  expect(server.asked('drills/a')[1]).toContain('jsessionid=NEW');
});

it('asks for the password when the server requires an administrator', async () => {
  const raised = signInWhenAsked();
  server.on(USER, '{}').answer('drills/a', ({ url }) => ({
    body: url.includes('=NEW') ? 'fresh' : 'requiresAdminAccess.jsp',
  }));
  await text('/drills/a.do');
  expect(raised).toMatchObject([{ requirePassword: true }]);
});

// Both rows end the wait as a failure: the first through the refused login, the second through the
// queue. The request is still repeated once, and the caller gets the 666 of that repeat.
it.each([
  ['the login fails', () => json('/Login.do')],
  ['nobody can sign in', async () => TestBed.inject(HttpQueueService).abandonRelogin()],
])('passes the failure to the caller when %s', async (_case, login) => {
  signInWhenAsked(login);
  server.answer('Login.do', () => ({ status: 500 })).answer('drills/a', () => ({ status: 666 }));
  await expect(json('/drills/a.do')).rejects.toMatchObject({ status: 666 });
  expect(server.asked('drills/a')).toHaveLength(2);
});

// Nobody answers the trigger here, so only the timeout can end the wait. It is suspended for the
// 120 seconds of typing and starts from zero afterwards, which is why another 31 seconds are
// needed.
it('stops waiting for a sign-in that never ends, unless the user is typing a password', async () => {
  vi.useFakeTimers();
  try {
    server.answer('drills/a', () => ({ status: 666 }));
    const queue = TestBed.inject(HttpQueueService);
    queue.setAskingPassword(true);
    const settled = vi.fn();
    json('/drills/a.do').catch(settled);
    await vi.advanceTimersByTimeAsync(120_000);
    expect(settled).not.toHaveBeenCalled();
    queue.setAskingPassword(false);
    await vi.advanceTimersByTimeAsync(31_000);
    expect(settled).toHaveBeenCalled();
  } finally {
    // Runs even if an expectation fails, so that later tests don't inherit the fake clock.
    vi.useRealTimers();
  }
});

// The rows take different ways out: a failed login, a request that skips session handling, and a
// lost session whose repeat fails too.
it.each([
  ['/Login.do?userName=a&password=s3cret', 500],
  ['/drills/a.do?liosss=n&password=s3cret', 500],
  ['/drills/a.do?password=s3cret', 666],
])('hides the password in the error of %s', async (address, status) => {
  signInWhenAsked(async () => TestBed.inject(HttpQueueService).abandonRelogin());
  server.answer('.do', () => ({ status, statusText: 'Oops' }));
  const error = await json(address).catch((failure) => failure);
  expect(error).toBeInstanceOf(HttpErrorResponse);
  expect(JSON.stringify(error) + error.message).not.toContain('s3cret');
  expect(error.status).toBe(status);
});
