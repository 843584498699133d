/*
 * Tests who is on the screen, in the storage and in the cookie after a login or a reading of the
 * user record, for different answers of a fake server. Two requests matter most: 'Login.do' sends
 * a password, and USER_PAGE tells whose session it is. The body 'no role' means that nobody is
 * signed in, and the status 0 that no answer came. The tests keep these two apart, because the
 * first may end a remembered login and the second must not.
 */
import { TestBed } from '@angular/core/testing';
import { filter, firstValueFrom } from 'rxjs';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { credentials } from '../core/device/credentials';
import { StorageService } from '../core/storage.service';
import { ToastService } from '../core/toast.service';
import {
  accountClient,
  type AccountClient,
  login,
  person,
  stored,
  USER_PAGE,
} from './testing/account-client';

let app: AccountClient;
// Runs before the inner `beforeEach` further down, which already signs in with this client.
beforeEach(async () => void (app = await accountClient()));

/**
 * A function, because the user changes in the course of a test.
 */
const signedInAs = () => app.account.currentUser().user?.userName;

describe('signing in', () => {
  it('stores the login, but keeps the password out of the storage and the cookie', async () => {
    expect(await app.signIn.login(login, '/app/home')).toBe(true);
    // The password stays with the user in memory. The post code must remain text, as a number
    // would lose its first zero and become 2139.
    const user = { userAccountId: 7, password: 'right', postCode: '02139' };
    expect(app.account.currentUser().user).toMatchObject(user);
    expect(app.account.currentUser().usi?.userSportInterests).toMatchObject([
      { sportCodeId: 1001 },
    ]);
    expect(app.navigateRoot).toHaveBeenCalledWith('/app/home', { replaceUrl: true });
    expect(await stored()).toMatchObject(login);
    // Reads the raw item, to show that the password which the user in memory has was not written
    // with it.
    expect(await TestBed.inject(StorageService).getItem('login')).not.toHaveProperty('password');
    // Compares the text itself, so the order of the keys counts, and a password between them would
    // fail the test.
    expect(document.cookie).toContain('{"userName":"7","uuid":"u7","autoLogin":true}');
  });

  it('does not take words in the record for a lost session', async () => {
    // Contains 'no role', the words that stand alone in the answer for nobody signed in. A search
    // for them anywhere in the text would sign this user out.
    const bio = 'At the moment I have no role at a club';
    app.server.on(USER_PAGE, { ...person('a@b.test'), bio });
    app.server.on('buildFoldersSports2020.jsp', `[{"shortStory":"${bio}"}]`);
    expect(await app.signIn.getUserProperties(true, false)).toBe(true);
    // A refused password signs out only if the server says that nobody is signed in.
    expect(await app.signIn.login({ ...login, password: 'wrong' })).toBe(true);
    expect(signedInAs()).toBe('a@b.test');
    // The folders may arrive after the login has resolved, so their answer is polled for.
    await expect.poll(() => app.account.currentUser().folderSports).toEqual([{ shortStory: bio }]);
    app.server.answer('', () => ({ status: 0 }));
    expect((await app.signIn.rememberedUser())?.user?.userName).toBe('a@b.test');
  });

  it('shows the known user at once, and updates the record when the server answers', async () => {
    app.server.on(USER_PAGE, person('a@b.test'));
    await app.signIn.getUserProperties(false, false);
    const names: (string | undefined)[] = [];
    // The promise's executor runs at once, so `release` is the real resolver before anything calls
    // it.
    let release = () => {};
    const answered = new Promise<void>((resolve) => (release = resolve));
    app.server.answer(USER_PAGE, async () => {
      await answered;
      return { body: { ...person('a@b.test'), watchedThreads: [5] } };
    });
    app.account.loggedInUser.subscribe(({ watchedThreads }) => names.push(String(watchedThreads)));
    // Differs from the known name in case and by a space at the end, and brings no password; it
    // must still be taken for the same user.
    const done = app.signIn.login({ userName: 'A@b.test ', rememberMe: true });
    // The answer is still held back here, so a further value can only come from what the app
    // already knows.
    await expect.poll(() => names.length).toBeGreaterThan(1);
    release();
    expect(await done).toBe(true);
    expect(names.at(-1)).toBe('5');
    // The session was still valid, so no password had to be sent.
    expect(app.server.asked('Login.do')).toHaveLength(0);
  });

  it("replaces another user's session only by a typed password, not by a remembered one", async () => {
    // The session now belongs to account 8, while the login names another user.
    app.server.on(USER_PAGE, person('other@b.test', 8));
    expect(await app.signIn.login({ ...login, password: 'wrong' }, '/app/home')).toBe(false);
    expect(signedInAs()).not.toBe('other@b.test');
    // Succeeds with the session's user, not with the one named in the login. That user is then the
    // one stored, too.
    expect(await app.signIn.login(login)).toBe(true);
    expect(signedInAs()).toBe('other@b.test');
    // Counts over both calls: one of them sends the password, the other gets by without.
    expect(app.server.asked('Login.do')).toHaveLength(1);
    expect(await stored()).toMatchObject({ userName: 'other@b.test' });
  });

  it("does not store a user's id at a social network for another user", async () => {
    app.server.on(USER_PAGE, person('a@b.test'));
    await app.signIn.getUserProperties(true, false, 'google', '12');
    app.server.on(USER_PAGE, person('other@b.test', 8));
    // The arguments are the same as before; just the server's user differs. The id '12' belongs to
    // the first user and must not be stored with the second.
    await app.signIn.getUserProperties(true, false, 'google', '12');
    expect(await stored()).toMatchObject({ userName: 'other@b.test', socialIdent: undefined });
  });

  it('forgets the remembered login when the server refuses the password, and says so', async () => {
    const say = vi.spyOn(TestBed.inject(ToastService), 'presentLasting').mockResolvedValue();
    await app.signIn.login(login);
    // A wrong password alone isn't enough to sign out: while the server still names a user, the
    // login succeeds. Here it names nobody.
    app.server.on(USER_PAGE, 'no role');
    expect(await app.signIn.login({ ...login, password: 'wrong' })).toBe(false);
    expect(await stored()).toBeUndefined();
    expect(signedInAs()).toBeUndefined();
    // Without a stored login, the next start has nothing to sign in with.
    expect(await app.signIn.autoLogin()).toBeUndefined();
    expect(await app.signIn.loginError()).toContain('are your details correct?');
    // The outer list has one entry, so a second message would fail the test as well.
    expect(say.mock.calls).toMatchObject([[{ header: 'login.failed.title' }]]);
  });

  // None of these replies is a refusal. The login fails, but the stored login and the user on the
  // screen stay, and the error text must not send the user looking for a typing mistake.
  it.each([
    ['no answer', { status: 0 }],
    ['a server in trouble', { status: 500 }],
    ["a hotel's page", { body: '<!DOCTYPE html><title>Free Wi-Fi</title>' }],
    ['nothing', { body: '' }],
  ])(
    'keeps the remembered login and blames no details when the server gives %s',
    async (_case, reply) => {
      await app.signIn.login(login);
      // Takes effect after a first successful login, so there is something to keep.
      app.server.answer('Login.do', () => reply);
      expect(await app.signIn.login(login)).toBe(false);
      expect(await stored()).toMatchObject(login);
      expect(signedInAs()).toBe('a@b.test');
      expect(await app.signIn.loginError()).not.toContain('details');
    },
  );

  it('lets the known user in before the server answers, and reads its late answer', async () => {
    app.server.on(USER_PAGE, person('a@b.test'));
    await app.signIn.login(login);
    // Counted before the second login, so that the check at the end covers just the requests that
    // follow.
    const asked = app.server.asked(USER_PAGE).length;
    let answer = () => {};
    const answered = new Promise<void>((resolve) => (answer = resolve));
    app.server.answer(USER_PAGE, async () => {
      await answered;
      return { body: person('a@b.test') };
    });
    // Resolves while the answer is still held back; a login that waited for it would hang here.
    expect(await app.signIn.login(login)).toBe(true);
    answer();
    // Two more requests than before the second login. The work goes on after the login has
    // resolved, hence the polling.
    await expect.poll(() => app.server.asked(USER_PAGE).length).toBe(asked + 2);
  });

  it('lets a remembered user of a social network in before the server answers, and keeps the login', async () => {
    app.server.on(USER_PAGE, person('a@b.test'));
    await app.signIn.getUserProperties(true, false, 'google', '12');
    let answer = () => {};
    const answered = new Promise<void>((resolve) => (answer = resolve));
    app.server.answer(USER_PAGE, () => answered.then(() => ({ body: person('a@b.test') })));
    // Must resolve before `answer` is called, as in the test above, but for a login without a
    // typed password.
    expect(await app.signIn.getUserProperties(true, true, 'google', '12')).toBe(true);
    const asked = app.server.asked(USER_PAGE).length;
    answer();
    // This count was taken after the login had resolved, so it expects one further request once
    // the answer is in.
    await expect.poll(() => app.server.asked(USER_PAGE).length).toBe(asked + 1);
    // The same user comes back, so the network and the id stay stored, unlike after a change of
    // user.
    expect(await stored()).toMatchObject({ isSocialLogin: 'google', socialIdent: '12' });
  });

  it('signs the user in even if the device can neither store nor delete a password', async () => {
    await app.signIn.login(login);
    // Both ways of touching the stored password fail, so neither a rejected write nor a rejected
    // deletion may end the login.
    vi.spyOn(credentials, 'keep').mockRejectedValue(new Error('locked'));
    vi.spyOn(credentials, 'forget').mockRejectedValue(new Error('locked'));
    expect(await app.signIn.login(login)).toBe(true);
    // Reads the state after the login; an error on the way must not leave it at "logging in".
    expect(await firstValueFrom(app.account.loggingIn)).toBe('no');
  });

  it('reports the login as finished only when the user is known', async () => {
    // Subscribes before the login starts. A promise keeps its first result, so if 'no' came before
    // the user was set, it would hold undefined for good.
    const user = new Promise((resolve) =>
      app.account.loggingIn
        .pipe(filter((state) => state === 'no'))
        .subscribe(() => resolve(signedInAs())),
    );
    await app.signIn.login(login);
    expect(await user).toBe('a@b.test');
  });

  it('lets the remembered user in without a network', async () => {
    app.server.on(USER_PAGE, person('a@b.test'));
    await app.signIn.getUserProperties(true, false);
    app.server.answer('', () => ({ status: 0 }));
    dispatchEvent(new Event('offline'));
    // Goes through the stored login, as a start of the app would; without one, the empty object
    // would be passed.
    expect(await app.signIn.login((await app.signIn.autoLogin()) ?? {})).toBe(true);
    expect(signedInAs()).toBe('a@b.test');
    // The window is shared with later tests, which would otherwise begin offline.
    dispatchEvent(new Event('online'));
  });
});

describe('a device whose user was refused', () => {
  const memory = () => TestBed.inject(StorageService);
  const search = () => memory().getItem('search');

  // Signs in, stores a search and then has the login refused while the server names nobody. The
  // expectation at the end makes sure that the tests below really start from a refusal.
  beforeEach(async () => {
    app.server.on(USER_PAGE, person('a@b.test'));
    await app.signIn.login(login);
    await memory().setItem('search', 'corner');
    app.server.on(USER_PAGE, 'no role');
    expect(await app.signIn.login({ ...login, password: '' })).toBe(false);
  });

  // The opposite of a remembered user without a network: after a refusal, a server in trouble must
  // not bring the old user back.
  it('lets nobody in while the server does not answer', async () => {
    app.server.answer('', () => ({ status: 503 }));
    expect(await app.signIn.getUserProperties(true, false)).toBe(false);
    expect(signedInAs()).toBeUndefined();
  });

  it.each([
    { next: 'the same person', id: 7, finds: 'corner' },
    { next: 'somebody else', id: 8, finds: undefined },
  ])('gives $next the stored search: $finds', async ({ id, finds }) => {
    // Both cases use the same name and differ in the id, 7 or 8, so it is the account's id that
    // decides whether the search survives.
    app.server.answer('Login.do', () => ({ body: person('a@b.test', id) }));
    await app.signIn.login(login);
    expect(await search()).toBe(finds);
  });
});

describe('reading the signed-in user', () => {
  it('never replaces the user on the screen by a stored copy', async () => {
    app.server.on(USER_PAGE, person('a@b.test'));
    await app.signIn.login(login);
    // Changes the user in memory. A copy from before the change would bring back the old post
    // code, which is how the test notices it.
    app.account.changeAccount(7, { postCode: 'N1' });
    app.server.answer('', () => ({ status: 0 }));
    await app.signIn.getUserProperties(false, false);
    expect(app.account.currentUser().user?.postCode).toBe('N1');
    // In a frame, the older site may already have named another user than the remembered one.
    app.account.leave();
    app.account.setUser({ user: { userAccountId: 8, userName: 'other@b.test' } });
    // The login names a different user than the one just set, and still succeeds without replacing
    // them or reloading the page.
    expect(await app.signIn.login(login)).toBe(true);
    expect(signedInAs()).toBe('other@b.test');
    expect(app.reloadPage).not.toHaveBeenCalled();
  });

  it('keeps the user on the screen when the server says that nobody is signed in', async () => {
    await app.signIn.login(login);
    app.server.on(USER_PAGE, 'no role');
    // Reports failure but leaves the user in place. Reading the record is milder than a refused
    // login, which does sign the user out.
    expect(await app.signIn.getUserProperties(true, false)).toBe(false);
    expect(signedInAs()).toBe('a@b.test');
  });

  it('reads ids as numbers, and keeps contact details as the server sent them', async () => {
    const { user } = person('a@b.test');
    // The number starts with a zero, which must survive. 'false' as text is truthy, so it has to
    // become a real boolean before any condition uses it.
    const texts = { telNo: '07700900123', address: '', isStudentUser: 'false' };
    const profileStatus = { kestrova: { availableForWork: 'false' } };
    app.server.on(USER_PAGE, { user: { ...user, ...texts, profileStatus, fullName: null } });
    await app.signIn.getUserProperties(false, false);
    // `toEqual` ignores undefined properties but not null, so the null `fullName` must be gone
    // from the result. The values after the spread texts replace the ones the server sent.
    expect(app.account.currentUser().user).toEqual({
      ...user,
      ...texts,
      userAccountId: 7,
      isStudentUser: false,
      profileStatus: { kestrova: { availableForWork: false } },
    });
  });
});
