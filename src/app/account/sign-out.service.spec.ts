import { firstValueFrom } from 'rxjs';
import { beforeEach, describe, expect, it } from 'vitest';
import {
  accountClient,
  type AccountClient,
  login,
  person,
  stored,
  USER_PAGE,
} from './testing/account-client';

let app: AccountClient;
beforeEach(async () => void (app = await accountClient()));

it('signs out on the screen, on the device and on the server', async () => {
  await app.signIn.login({ ...login, rememberMe: true });
  expect(document.cookie).toContain('kestrovaDrills');
  await app.signOut.logout('/welcome');
  expect(document.cookie).not.toContain('kestrovaDrills');
  expect(app.account.currentUser()).toEqual({});
  await expect.poll(() => stored()).toBeUndefined();
  expect(app.server.asked('LogoutAction.do')).toHaveLength(1);
  expect(app.reloadPage.mock.calls).toEqual([['/welcome']]);
});

it('reloads the page only after the server confirms a requested sign-out, but always after a forced one', async () => {
  await app.signIn.login(login);
  const silent = () => ({ status: 0 });
  app.server.answer('LogoutAction.do', silent);
  await expect(app.signOut.leaveForGood('/welcome')).rejects.toBeTruthy();
  expect(app.reloadPage).not.toHaveBeenCalled();
  app.server.on('LogoutAction.do', 'Goodbye');
  await app.signOut.leaveForGood('/welcome');
  app.server.answer('LogoutAction.do', silent);
  await app.signOut.drop('/logged-out/login');
  await app.signOut.drop();
  expect(app.reloadPage.mock.calls).toEqual([['/welcome'], ['/logged-out/login'], [undefined]]);
});

it("waits for the user's last work before it ends the session, and only opens the next page if nobody was signed in", async () => {
  await app.signOut.drop('/welcome');
  expect(app.navigateRoot.mock.calls).toEqual([['/welcome']]);
  expect(app.reloadPage).not.toHaveBeenCalled();
  await app.signIn.login(login);
  const save = () => firstValueFrom(app.api.getApiData('drills/Save.do', {}));
  app.server.on('Save.do', 'saved');
  app.account.signingOut.subscribe((waitFor) => waitFor(save().then(save)));
  const asked = app.server.asked('.do').length;
  await app.signOut.logout('/welcome');
  const order = app.server.asked('.do').slice(asked);
  expect(order.map((address) => /\w+\.do/.exec(address)?.[0])).toEqual([
    ...['Save.do', 'Save.do', 'LogoutAction.do'],
  ]);
  expect(app.reloadPage).toHaveBeenCalledOnce();
});

describe('a sign-out that the server has not confirmed', () => {
  const signOutAlone = async () => {
    app.server.on(USER_PAGE, person('a@b.test'));
    await app.signIn.login(login);
    app.server.answer('LogoutAction.do', () => ({ status: 0 }));
    await expect(app.signOut.logout()).rejects.toBeTruthy();
  };
  const open = () => app.signIn.getUserProperties(true, false);
  const logouts = () => app.server.asked('LogoutAction.do').length;

  it('is finished before anybody gets in', async () => {
    await signOutAlone();
    expect(await open()).toBe(false);
    expect(app.signIn.isAnswered).toBe(false);
    app.server.answer('LogoutAction.do', () => {
      app.server.on(USER_PAGE, 'no role');
      return { body: 'Goodbye' };
    });
    expect(await open()).toBe(false);
    expect(logouts()).toBe(3);
    expect(await app.signIn.rememberedUser()).toBeUndefined();
  });

  it('ends no later session, not even when it is tried again', async () => {
    await signOutAlone();
    // The older site doesn't tell the app of its sign-ins.
    app.server.on(USER_PAGE, { ...person('a@b.test'), kvJSession: 'a later session' });
    expect(await open()).toBe(true);
    app.account.leave();
    app.signOut.forgetEarlier();
    await app.signOut.logout();
    expect(logouts()).toBe(1);
  });
});

it.each([
  ['the record is read', () => app.signIn.getUserProperties(false, false), 1],
  ['a session is renewed', () => app.lostSession.getFreshConnection(), 2],
])('keeps a user signed out who signs out while %s', async (_case, read, logouts) => {
  await app.signIn.login(login);
  app.server.on(USER_PAGE, person('a@b.test'));
  const reading = read();
  await app.signOut.logout();
  await reading;
  expect(app.account.currentUser()).toEqual({});
  expect(app.server.asked('LogoutAction.do')).toHaveLength(logouts);
});

it('deletes replies from the cache that arrive while the user signs out', async () => {
  await app.signIn.login(login);
  const read = () =>
    firstValueFrom(
      app.api.getApiData(
        'drills/mine.jsp',
        {},
        { ttl: 60, cacheFirst: true, responseType: 'text' },
      ),
    );
  app.server.on('mine.jsp', 'private').answer('LogoutAction.do', async () => {
    expect(await read()).toEqual({ body: 'private' });
    return { body: 'Goodbye' };
  });
  await app.signOut.logout();
  app.server.on('mine.jsp', 'of the next person');
  expect(await read()).toEqual({ body: 'of the next person' });
});
