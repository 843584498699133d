/*
 * Runs account saves and login changes against a fake server. The user page and the update request
 * share the record `onServer`: the update writes into it, and the next read returns what was
 * written. That lets a test change the record behind the app's back, as another device would.
 * Success and error messages both end up in `said`. Everything is set up again before each test,
 * so no saved value or message carries over.
 */
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, it, vi } from 'vitest';
import { AlertService } from '../core/alert.service';
import { ToastService } from '../core/toast.service';
import { BasicDetailsService } from './basic-details.service';
import {
  accountClient,
  type AccountClient,
  login,
  person,
  stored,
  USER_PAGE,
} from './testing/account-client';
import type { UserDetails } from './user-details';

const said: string[] = [];
const texts = { saved: 'Saved!', failed: 'There was an error' };
let app: AccountClient;
let onServer: Record<string, string>;

beforeEach(async () => {
  said.length = 0;
  app = await accountClient();
  onServer = {
    ...person('a@b.test').user,
    firstName: 'Ana Maria',
    lastName: 'Lopez',
    city: 'Olum',
  };
  // Stands in for both kinds of message, so one list shows how many appeared and in which order.
  // The alert's heading is ignored.
  const say = async (message: string) => void said.push(message);
  vi.spyOn(TestBed.inject(AlertService), 'say').mockImplementation(say);
  vi.spyOn(TestBed.inject(ToastService), 'presentSuccess').mockImplementation(say);
  app.server.answer(USER_PAGE, () => ({ body: { user: onServer } }));
  // Stores an empty text for a missing parameter, so a save that left out one of these five fields
  // would visibly erase it.
  app.server.answer('UpdateBasicUserDetails.do', ({ urlWithParams }) => {
    const sent = new URL(urlWithParams).searchParams;
    for (const name of ['firstName', 'lastName', 'city', 'postCode', 'organisation'])
      onServer[name] = sent.get(name) ?? '';
    return { body: 'success' };
  });
  // The id has to be a number here, because the service compares it strictly with `Number(...)` of
  // the id it reads; the text '7' would never match.
  app.account.setUser({ user: { ...onServer, userAccountId: 7 } } as unknown as UserDetails);
});

const save = (changes: object) => TestBed.inject(BasicDetailsService).save(changes, texts);

// The city changes only on the server, while the app still holds 'Olum', so it survives only if
// each save reads the account first. The two saves started together must run in turn, or the
// second could send the old postcode. The last name is sent with its leading space because the
// full name is joined without one: 'Ana' + ' Lopez' gives 'Ana Lopez'.
it('keeps earlier changes and those from other devices with each save', async () => {
  onServer['city'] = 'Changed on another device';
  await Promise.all([save({ postCode: '00501' }), save({ organisation: 'A & B' })]);
  await save({ firstName: 'Ana', lastName: ' Lopez' });
  await save({ postCode: '00502' });
  expect(onServer).toMatchObject({
    firstName: 'Ana',
    lastName: ' Lopez',
    city: 'Changed on another device',
    postCode: '00502',
    organisation: 'A & B',
  });
  const { user } = app.account.currentUser();
  expect(user).toMatchObject({ fullName: 'Ana Lopez', postCode: '00502', organisation: 'A & B' });
  expect(said).toEqual(Array(4).fill('Saved!'));
});

it.each([
  ['a refusal', { body: 'error: no' }],
  ['a failure', { status: 500 }],
  ['an empty reply', { body: '' }],
])('keeps the old details after %s', async (_, reply) => {
  // Takes the place of the successful answer, so nothing is written to `onServer`.
  app.server.answer('UpdateBasicUserDetails.do', () => reply);
  vi.spyOn(console, 'error').mockReturnValue();
  expect(await save({ postCode: '00501' })).toBe(false);
  expect(app.account.currentUser().user?.postCode).toBe('02139');
  expect(said).toEqual(['There was an error']);
});

// The server stores the change but answers 504, so only reading the record again can show that the
// save worked. The full name is set as well because the service derives it from the names and
// looks for it too. The stored last name lacks the leading space that was sent, and this must
// still count as a match.
it('checks what was stored if the reply is lost', async () => {
  app.server.answer('UpdateBasicUserDetails.do', () => {
    Object.assign(onServer, { firstName: 'Ana', lastName: 'Lopez', fullName: 'Ana Lopez' });
    return { status: 504 };
  });
  vi.spyOn(console, 'error').mockReturnValue();
  expect(await save({ firstName: 'Ana', lastName: ' Lopez' })).toBe(true);
  expect(said).toEqual(['Saved!']);
});

// `save` notes the id 7 at once but reads the account later, so the assignment after the call is
// already in effect: 8 is not 7, and the save stops before its request.
it('sends nothing if another user has signed in meanwhile', async () => {
  const saving = save({ postCode: '00501' });
  onServer['userAccountId'] = '8';
  expect(await saving).toBe(false);
  expect(app.server.asked('UpdateBasicUserDetails.do')).toEqual([]);
});

it('uses a new name and password from now on, also for the remembered login', async () => {
  await app.signIn.login(login);
  await app.account.changeLogin({ userName: 'new@b.test', password: 'newer' });
  // A single pair means that nothing is left under the former name.
  expect([...app.passwords]).toEqual([['new@b.test', 'newer']]);
  expect(app.account.currentUser().user).toMatchObject({
    userName: 'new@b.test',
    password: 'newer',
  });
});

it('keeps a changed password for a login that is remembered later, although no reply contains it', async () => {
  await app.signIn.login({ ...login, rememberMe: false });
  await app.account.changeLogin({ password: 'newer' });
  app.server.on(USER_PAGE, person('a@b.test'));
  await app.signIn.getUserProperties(true, false);
  // The text 'newer' was passed only to `changeLogin`, so the password must have been kept from
  // there.
  expect(await stored()).toMatchObject({ userName: 'a@b.test', password: 'newer' });
});
