import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { filter, firstValueFrom, of } from 'rxjs';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { FakeServer } from '../../testing/fake-server';
import { credentials } from '../core/device/credentials';
import { StorageService } from '../core/storage.service';
import { WebsocketService } from '../live/websocket.service';
import { UserAccountService } from './user-account.service';
import type { UserDetails } from './user-details';

const USER_PAGE = 'drills/iphone/app2010/properties.jsp';
const SPORTS = `<SportDefinitions>${[
  ['1001', 'Hockey'],
  ['1002', 'Netball'],
]
  .map(
    ([id, name]) =>
      `<SportDefinition><SportCodeId>${id}</SportCodeId><PracticeSportName>${name}</PracticeSportName>` +
      `<DrillsDirectory>${name}</DrillsDirectory><liveSport>true</liveSport></SportDefinition>`,
  )
  .join('')}</SportDefinitions>`;

const navigateRoot = vi.fn(async () => true);
const passwords = new Map<string, string>();
let server: FakeServer;
let account: UserAccountService;

/** The signed-in user as the server describes them. */
const person = (userName: string, id = 7) => ({
  user: { userAccountId: String(id), userName, uniqueIdentifier: `u${id}`, postCode: '02139' },
  usi: { userSportInterests: [{ interestId: '1', sportCodeId: '1001', sportName: 'Hockey' }] },
  kvJSession: `S${id}`,
});

beforeEach(async () => {
  vi.clearAllMocks();
  passwords.clear();
  vi.spyOn(credentials, 'keep').mockImplementation(async (name, word) => {
    passwords.set(name, word);
  });
  vi.spyOn(credentials, 'read').mockImplementation(async (name) => passwords.get(name));
  vi.spyOn(credentials, 'forget').mockImplementation(async (name) => {
    passwords.delete(name);
  });
  document.cookie = 'kestrovaDrills=; path=/; max-age=0';
  server = new FakeServer()
    .on('sportsDefinitions.xml', SPORTS)
    .on('buildFoldersSports2020.jsp', '[]')
    .on(USER_PAGE, 'no role')
    .on('LogoutAction.do', 'Goodbye')
    .answer('Login.do', ({ urlWithParams }) => ({
      body: urlWithParams.includes('password=right') ? person('a@b.test') : 'userLoginFailed.jsp',
    }));
  const socket = { initSocketWithCredentials: vi.fn(), superConnectCheck: () => of(true) };
  TestBed.configureTestingModule({
    providers: [
      ...server.providers(),
      provideTranslateService(),
      { provide: WebsocketService, useValue: socket },
      { provide: NavController, useValue: { navigateRoot } },
      { provide: ModalController, useValue: { getTop: async () => undefined } },
    ],
  });
  await TestBed.inject(StorageService).loggingOut();
  account = TestBed.inject(UserAccountService);
});

const login = { userName: 'a@b.test', password: 'right', rememberMe: true };
const stored = () => TestBed.inject(StorageService).getLogin();
const signedInAs = () => account.currentUser().user?.userName;

describe('signing in', () => {
  it('asks the server, remembers the login and keeps the password out of store and cookie', async () => {
    expect(await account.login(login, '/app/home')).toBe(true);
    const user = { userAccountId: 7, password: 'right', postCode: '02139' };
    expect(account.currentUser().user).toMatchObject(user);
    expect(account.currentUser().usi?.userSportInterests).toMatchObject([{ sportCodeId: 1001 }]);
    expect(navigateRoot).toHaveBeenCalledWith('/app/home');
    expect(await stored()).toMatchObject(login);
    expect(await TestBed.inject(StorageService).getItem('login')).not.toHaveProperty('password');
    expect(document.cookie).toContain('{"userName":"7","uuid":"u7","autoLogin":true}');
  });

  it('shows the known user at once, and has the server confirm', async () => {
    server.on(USER_PAGE, person('a@b.test'));
    await account.getUserProperties(false, false);
    const names: (string | undefined)[] = [];
    let release = () => {};
    const answered = new Promise<void>((resolve) => (release = resolve));
    server.answer(USER_PAGE, async () => {
      await answered;
      return { body: { ...person('a@b.test'), watchedThreads: [5] } };
    });
    account.loggedInUser.subscribe(({ watchedThreads }) => names.push(String(watchedThreads)));
    const done = account.login({ userName: 'A@b.test ', rememberMe: true });
    await expect.poll(() => names.length).toBeGreaterThan(1);
    release();
    expect(await done).toBe(true);
    expect(names.at(-1)).toBe('5');
    expect(server.asked('Login.do')).toHaveLength(0);
  });

  it("does not sign in with somebody else's living session", async () => {
    server.on(USER_PAGE, person('other@b.test', 8));
    expect(await account.login({ ...login, password: 'wrong' })).toBe(false);
    expect(signedInAs()).not.toBe('other@b.test');
    expect(await account.login(login)).toBe(true);
    expect(signedInAs()).toBe('a@b.test');
  });

  it('fails when refused, and forgets the remembered login', async () => {
    await account.login(login);
    server.on(USER_PAGE, 'no role');
    expect(await account.login({ ...login, password: 'wrong' })).toBe(false);
    expect(await stored()).toBeUndefined();
    expect(signedInAs()).toBeUndefined();
    expect(await account.autoLogin()).toBeUndefined();
  });

  it('lets the user in although the device can neither keep nor forget a password', async () => {
    await account.login(login);
    vi.spyOn(credentials, 'keep').mockRejectedValue(new Error('locked'));
    vi.spyOn(credentials, 'forget').mockRejectedValue(new Error('locked'));
    expect(await account.login(login)).toBe(true);
    expect(await firstValueFrom(account.loggingIn)).toBe('no');
  });

  it('settles only when it is known who is signed in', async () => {
    const user = new Promise((resolve) =>
      account.loggingIn
        .pipe(filter((state) => state === 'no'))
        .subscribe(() => resolve(signedInAs())),
    );
    await account.login(login);
    expect(await user).toBe('a@b.test');
  });

  it('lets the remembered user in without a network', async () => {
    server.on(USER_PAGE, person('a@b.test'));
    await account.getUserProperties(true, false);
    server.answer('', () => ({ status: 0 }));
    dispatchEvent(new Event('offline'));
    expect(await account.login((await account.autoLogin()) ?? {})).toBe(true);
    expect(signedInAs()).toBe('a@b.test');
    dispatchEvent(new Event('online'));
  });
});

describe('the memory of a device whose user was refused', () => {
  const memory = () => TestBed.inject(StorageService);
  const search = () => memory().getItem('search');

  beforeEach(async () => {
    server.on(USER_PAGE, person('a@b.test'));
    await account.login(login);
    await memory().setItem('search', 'corner');
    server.on(USER_PAGE, 'no role');
    expect(await account.login({ ...login, password: '' })).toBe(false);
  });

  it('lets nobody in while no server answers', async () => {
    server.answer('', () => ({ status: 503 }));
    expect(await account.getUserProperties(true, false)).toBe(false);
    expect(signedInAs()).toBeUndefined();
  });

  it.each([
    { next: 'the same person', id: 7, finds: 'corner' },
    { next: 'somebody else', id: 8, finds: undefined },
  ])('serves $next with $finds', async ({ id, finds }) => {
    server.answer('Login.do', () => ({ body: person('a@b.test', id) }));
    await account.login(login);
    expect(await search()).toBe(finds);
  });
});

describe('reading the signed-in user', () => {
  it('changes nothing when nobody is signed in', async () => {
    await account.login(login);
    server.on(USER_PAGE, 'no role');
    expect(await account.getUserProperties(true, false)).toBe(false);
    expect(signedInAs()).toBe('a@b.test');
  });

  it('reads ids as numbers, and leaves contact details as they were written', async () => {
    const { user } = person('a@b.test');
    const texts = { telNo: '07700900123', address: '', isStudentUser: 'false' };
    const profileStatus = { kestrova: { availableForWork: 'false' } };
    server.on(USER_PAGE, { user: { ...user, ...texts, profileStatus } });
    await account.getUserProperties(false, false);
    expect(account.currentUser().user).toEqual({
      ...user,
      ...texts,
      userAccountId: 7,
      isStudentUser: false,
      profileStatus: { kestrova: { availableForWork: false } },
    });
  });
});

it('renews a lost session with one login, however many requests lost it', async () => {
  await account.login(login);
  const before = server.asked('Login.do').length;
  let renewed = false;
  server
    .answer('drills/list', () => (renewed ? { body: '[1]' } : { status: 666 }))
    .answer('Login.do', () => {
      renewed = true;
      return { body: person('a@b.test') };
    });
  const api = account['api'];
  const lists = ['drills/listA.do', 'drills/listB.do'].map(
    (path) =>
      new Promise((resolve, reject) => api.getKv(path).subscribe({ next: resolve, error: reject })),
  );
  expect(await Promise.all(lists)).toEqual([[1], [1]]);
  expect(server.asked('Login.do')).toHaveLength(before + 1);
  expect(server.asked('LogoutAction.do')).toHaveLength(1);
});

it('remembers the login under the new address once that has changed', async () => {
  await account.login(login);
  account.setUser(person('new@b.test') as unknown as UserDetails);
  await expect.poll(async () => (await stored())?.userName).toBe('new@b.test');
  expect([...passwords]).toEqual([['new@b.test', 'right']]);
  expect(account.currentUser().user?.password).toBe('right');
});

it.each([
  { trouble: 'out of reach', status: 0, staysAs: 'a@b.test' },
  { trouble: 'restarting', status: 503, staysAs: 'a@b.test' },
  { trouble: 'refusing the password', status: 200, staysAs: undefined },
])('with the server $trouble, a lost session leaves $staysAs', async ({ status, staysAs }) => {
  await account.login(login);
  server
    .answer('drills/list', () => ({ status: 666 }))
    .answer('Login.do', () => ({ status, body: 'userLoginFailed.jsp' }));
  const list = firstValueFrom(account['api'].getKv('drills/list.do'));
  await expect(list).rejects.toMatchObject({ status: 666 });
  await new Promise((resolve) => setTimeout(resolve));
  expect(signedInAs()).toBe(staysAs);
  expect(!!(await stored())).toBe(!!staysAs);
});

it('keeps what belongs to a user whose record is read again, and drops it for another', async () => {
  await account.login(login);
  const leaves = vi.fn();
  account.signingOut.subscribe(leaves);
  account.setUserProfile({ userProfileId: 5 });
  account.setUser({ user: { userAccountId: 7, userName: 'a@b.test' } });
  expect(account.currentUser().userProfile).toEqual({ userProfileId: 5 });
  expect(leaves).not.toHaveBeenCalled();
  account.setUser({ user: { userAccountId: 8, userName: 'b@b.test' } });
  expect(account.currentUser().userProfile).toBeUndefined();
  expect(leaves).toHaveBeenCalledOnce();
});

it('signs out everywhere, whatever was known', async () => {
  await account.login(login);
  await account.logout('/welcome');
  expect(account.currentUser()).toEqual({});
  await expect.poll(() => stored()).toBeUndefined();
  expect(server.asked('LogoutAction.do')).toHaveLength(1);
  expect(navigateRoot).toHaveBeenCalledWith('/welcome');
});

describe('the shared record', () => {
  const follower = { userAccountId: 9, fullName: 'Ann' };
  const following = () => account.currentUser().profile?.following;
  let published: number;

  beforeEach(async () => {
    server.on('drills/User.do', { following: [follower, follower], followers: [] });
    await account.login(login);
    published = 0;
    account.loggedInUser.subscribe(() => published++);
  });

  it('has each sport once, and makes the only one left current', async () => {
    const interest = (id: number) => ({ interestId: id, sportCodeId: 1002, sportName: 'Netball' });
    account.nextCurrentUserSportInterests([interest(1), interest(2)]);
    expect(account.currentUser().usi).toEqual({ userSportInterests: [interest(1)] });
    const { currentSport } = account.sportService;
    await firstValueFrom(currentSport.pipe(filter(({ sportCodeId }) => sportCodeId === 1002)));
  });

  it('fetches the own profile when somebody asks, and follows whom the user follows', async () => {
    account.pushFollower(follower);
    expect(following()).toBeUndefined();
    const follows = account.amIFollowing(9).pipe(filter((answer) => answer !== undefined));
    expect(await firstValueFrom(follows)).toBe(true);
    account.getCurrentUserProfile();
    expect(following()).toEqual([follower]);
    account.pushFollower(follower);
    account.pushFollower({ userAccountId: 10 });
    account.popFollower(follower);
    expect(following()).toEqual([{ userAccountId: 10 }]);
  });

  it("never takes a profile for somebody else's", async () => {
    const profiles: unknown[] = [];
    account.getCurrentUserProfile().subscribe((profile) => profiles.push(profile));
    server.on('drills/User.do', { questions: ['of the next'] });
    account.setUser({ user: { userAccountId: 8, userName: 'b@b.test' } });
    await expect.poll(() => profiles).toHaveLength(2);
    expect(profiles).toEqual([undefined, { questions: ['of the next'] }]);
  });

  it('is published only after a change', () => {
    const { user } = account.currentUser();
    account.setUserClipId(5);
    account.pushWatch(5);
    if (user) user.clipboardId = '5';
    account.setUserClipId(5);
    expect(published).toBe(1);
    account.setUserClipId(6);
    expect([published, user?.clipboardId]).toEqual([2, '6']);
  });
});

it.each([
  ['the record is read', () => account.getUserProperties(false, false), 1],
  ['a session is renewed', () => account.getFreshConnection(), 2],
])('keeps a user signed out who leaves while %s', async (_case, read, logouts) => {
  await account.login(login);
  server.on(USER_PAGE, person('a@b.test'));
  const reading = read();
  await account.logout();
  await reading;
  expect(account.currentUser()).toEqual({});
  expect(server.asked('LogoutAction.do')).toHaveLength(logouts);
});

it('leaves nothing on the device that arrives while the user signs out', async () => {
  await account.login(login);
  const read = () =>
    firstValueFrom(
      account['api'].getApiData(
        'drills/mine.jsp',
        {},
        { ttl: 60, cacheFirst: true, responseType: 'text' },
      ),
    );
  server.on('mine.jsp', 'private').answer('LogoutAction.do', async () => {
    expect(await read()).toEqual({ body: 'private' });
    return { body: 'Goodbye' };
  });
  await account.logout();
  server.on('mine.jsp', 'of the next person');
  expect(await read()).toEqual({ body: 'of the next person' });
});

it.each([
  ['/app/home', 1002, 1002],
  ['/app/home', -1, 1002],
  ['/app/drills/Hockey/cat/page', -1, 1001],
])('on %s, sport %s makes %s current', async (address, wanted, current) => {
  server.on(USER_PAGE, {
    ...person('a@b.test'),
    user: { ...person('').user, lastSportId: '1002' },
  });
  await account.getUserProperties(false, false);
  await account.setSport(1001);
  history.replaceState(null, '', address);
  await account.setSport(wanted);
  let id: number | undefined;
  account.sportService.currentSport.subscribe(({ sportCodeId }) => (id = sportCodeId));
  await expect.poll(() => id).toBe(current);
  history.replaceState(null, '', '/');
});
