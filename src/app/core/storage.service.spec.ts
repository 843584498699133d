import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { credentials } from './device/credentials';
import { pageLoad } from './device/page-load';
import { draftStorage } from './draft-storage';
import { StorageService, unsaved } from './storage.service';

const passwords = new Map<string, string>();
let storage: StorageService;

beforeEach(async () => {
  passwords.clear();
  vi.spyOn(credentials, 'keep').mockImplementation(async (name, password) => {
    passwords.set(name, password);
  });
  vi.spyOn(credentials, 'read').mockImplementation(async (name) => passwords.get(name));
  vi.spyOn(credentials, 'forget').mockImplementation(async (name) => {
    passwords.delete(name);
  });
  storage = TestBed.inject(StorageService);
  await storage.loggingOut();
  await storage.removeItem('lastAskForPermission');
});

const login = { userName: 'a@b.test', rememberMe: true, password: 's3cret' };

it('keeps the password of a remembered login only in the credential store', async () => {
  await storage.setLogin(login);
  expect(await storage.getItem('login')).toEqual({ userName: 'a@b.test', rememberMe: true });
  expect(await storage.getLogin()).toEqual(login);
  await storage.clearLogin();
  expect(await storage.getLogin()).toBeUndefined();
  expect(passwords.size).toBe(0);
});

it('moves a password that an earlier version stored as plain text', async () => {
  await storage.setItem('login', login);
  expect(await storage.getLogin()).toEqual(login);
  expect(await storage.getItem('login')).not.toHaveProperty('password');
  expect(await storage.getLogin()).toEqual(login);
});

it('keeps the login when the cache is cleared, and only one date when the user signs out', async () => {
  const all = () =>
    Promise.all(['lastAskForPermission', 'lastPage'].map((key) => storage.getItem(key)));
  await storage.setLogin(login);
  await storage.setItem('lastAskForPermission', 5);
  await storage.setItem('lastPage', '/app/home');
  storage.saveResponse('https://a.test/b.jsp', { body: 'c' });
  await storage.invalidateCache();
  expect(await all()).toEqual([5, undefined]);
  expect(await storage.getResponse('https://a.test/b.jsp')).toBeUndefined();
  expect(await storage.getLogin()).toEqual(login);
  // A sign-out clears the store twice.
  await Promise.all([storage.loggingOut(), storage.invalidateCache()]);
  expect(await all()).toEqual([5, undefined]);
  expect(await storage.getLogin()).toBeUndefined();
});

it('keeps unsaved work after a sign-out, and updates it in one step', async () => {
  const key = unsaved('list 41');
  const add =
    (entry: number) =>
    (old: number[] = []) => [...old, entry];
  await Promise.all([storage.updateItem(key, add(1)), storage.updateItem(key, add(2))]);
  await storage.loggingOut();
  expect(await storage.updateItem(key, add(3))).toEqual([1, 2, 3]);
  expect(await storage.getItem(key)).toEqual([1, 2, 3]);
  await storage.removeItem(key);
});

it('keeps unsaved work that was not stored yet when the page ended', async () => {
  const [key, done] = [unsaved('plan 7'), unsaved('plan 8')];
  await storage.setItem(key, { title: 'Monday' });
  const busy = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('The page ends', 'AbortError');
  });
  vi.spyOn(console, 'error').mockReturnValue();
  void storage.setItem(key, { title: 'Tuesday' });
  void storage.setItem(done, {});
  await storage.removeItem(done);
  dispatchEvent(new Event('pagehide'));
  busy.mockRestore();

  TestBed.resetTestingModule();
  storage = TestBed.inject(StorageService);
  expect(await storage.keysFrom(unsaved('plan'))).toEqual([key]);
  expect(await storage.getItem(key)).toEqual({ title: 'Tuesday' });
  await storage.setItem(key, { title: 'Wednesday' });
  expect(await storage.getItem(key)).toEqual({ title: 'Wednesday' });
  await storage.removeItem(key);
  expect([await storage.keysFrom(unsaved('')), draftStorage.all(key)]).toEqual([[], []]);
});

it('a page that the browser puts to sleep keeps unsaved work, and reloads when it is shown again', async () => {
  const reload = vi.spyOn(pageLoad, 'reload').mockResolvedValue(undefined);
  vi.spyOn(console, 'error').mockReturnValue();
  const [key, other] = [unsaved('plan 7'), unsaved('plan 8')];
  const show = (type: string) => dispatchEvent(Object.assign(new Event(type), { persisted: true }));
  const { put } = IDBObjectStore.prototype;
  const asleep = new Promise<void>((resolve) => {
    const hide = () => resolve(void show('pagehide'));
    vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementationOnce(function (
      this: IDBObjectStore,
      ...entry
    ) {
      // While the transaction runs.
      queueMicrotask(hide);
      return put.apply(this, entry);
    });
  });
  const saving = storage.setItem(key, { title: 'Tuesday' });
  await asleep;
  // Some parts save their work only after this event.
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  await Promise.all([saving, storage.setItem(other, { title: 'Wednesday' })]);

  const [late, existing] = [key, other].map((owner) =>
    draftStorage.all(owner).map(({ text }) => text),
  );
  expect([late, existing]).toEqual([['{"title":"Tuesday"}'], ['{"title":"Wednesday"}']]);
  expect(reload).not.toHaveBeenCalled();
  show('pageshow');
  expect(reload).toHaveBeenCalledOnce();
  vi.restoreAllMocks();
  for (const one of [key, other]) await storage.removeItem(one);
});

/** Keeps a transaction open like a page that hangs. Returns a function that ends it. */
async function blockStore(): Promise<() => void> {
  const database = await new Promise<IDBDatabase>((resolve) => {
    const opening = indexedDB.open('kestrova');
    opening.onsuccess = () => resolve(opening.result);
  });
  const items = database.transaction('items', 'readwrite').objectStore('items');
  let isBlocked = true;
  const goOn = () => {
    if (isBlocked) items.get('a').onsuccess = goOn;
    else database.close();
  };
  goOn();
  return () => (isBlocked = false);
}

it('starts without a blocked store, and still deletes the data of a user who signs out', async () => {
  await storage.setLogin(login);
  const release = await blockStore();
  TestBed.resetTestingModule();
  storage = TestBed.inject(StorageService);
  expect(await storage.getLogin()).toBeUndefined();
  await storage.loggingOut();
  TestBed.resetTestingModule();
  storage = TestBed.inject(StorageService);
  release();
  expect(await storage.getLogin()).toBeUndefined();
});

it('deletes what a user has left in another tab before it reads anything', async () => {
  await storage.changeHands(41);
  for (const [left, found] of [
    ['41', 5],
    ['yes', undefined],
  ] as const) {
    await storage.setItem('lastPage', 5);
    localStorage.setItem('user left', left);
    expect(await storage.getItem('lastPage')).toBe(found);
    expect(localStorage.getItem('user left')).toBeNull();
  }
});

it("writes later what a blocked store has refused, but doesn't repeat calls that have failed", async () => {
  const [saved, draft, list] = ['plan 7', 'plan 8', 'list'].map(unsaved);
  const reply = 'https://a.test/b.jsp';
  await storage.changeHands(41);
  await storage.setItem(saved, { title: 'Monday' });
  await storage.updateItem(list, () => [1]);
  storage.saveResponse(reply, { body: 'of the former user' });
  const reported = vi.spyOn(console, 'log').mockReturnValue();
  const release = await blockStore();

  const started = Date.now();
  const change = vi.fn((old: number[] = []) => [...old, 2]);
  const updated = storage.updateItem(list, change);
  await storage.changeHands(42);
  await Promise.all([storage.removeItem(saved), storage.setItem(draft, { title: 'Tuesday' })]);
  expect(await storage.getItem(draft)).toEqual({ title: 'Tuesday' });
  expect(await storage.keysFrom(unsaved('plan'))).toEqual([draft]);
  expect([await updated, await storage.getResponse(reply)]).toEqual([undefined, undefined]);
  expect(Date.now() - started).toBeLessThan(6000);
  expect(reported).toHaveBeenCalledOnce();

  const isBack = firstValueFrom(storage.isBack);
  release();
  await isBack;
  TestBed.resetTestingModule();
  storage = TestBed.inject(StorageService);
  expect(await storage.keysFrom(unsaved('plan'))).toEqual([draft]);
  expect(await storage.getItem(draft)).toEqual({ title: 'Tuesday' });
  expect(await storage.getResponse(reply)).toBeUndefined();
  expect([await storage.getItem(list), change.mock.calls]).toEqual([[1], []]);
  for (const key of [draft, list]) await storage.removeItem(key);
});

it('after a page has ended with a blocked store, offers only work that was not removed', async () => {
  const [plan, drawing, clipboard] = ['plan 7', 'drawing 7', 'clipboard 7'].map(unsaved);
  for (const key of [plan, drawing, clipboard]) await storage.setItem(key, 'old');
  const release = await blockStore();
  for (const key of [plan, drawing, clipboard]) void storage.removeItem(key);
  dispatchEvent(new Event('visibilitychange'));
  void storage.setItem(drawing, 'new');
  dispatchEvent(new Event('pagehide'));
  TestBed.resetTestingModule();
  storage = TestBed.inject(StorageService);
  release();
  expect(await storage.updateItem(clipboard, (old) => old ?? 'new')).toBe('new');
  expect(await storage.keysFrom(unsaved(''))).toEqual([clipboard, drawing]);
  expect(await storage.getItem(drawing)).toBe('new');
  for (const key of [drawing, clipboard]) await storage.removeItem(key);
});

it('deletes a former user’s data if another one signs in while the store is blocked', async () => {
  const reply = 'https://a.test/b.jsp';
  await storage.changeHands(41);
  storage.saveResponse(reply, { body: 'of the former user' });
  const release = await blockStore();
  TestBed.resetTestingModule();
  storage = TestBed.inject(StorageService);
  // The store is given up before it is known who signs in.
  expect(await storage.getLogin()).toBeUndefined();
  await storage.changeHands(42);
  const isBack = firstValueFrom(storage.isBack);
  release();
  await isBack;
  expect(await storage.getResponse(reply)).toBeUndefined();
  expect(await storage.getItem('owner')).toBe(42);
});

it('goes on if the store refuses to delete something', async () => {
  await storage.setItem('a', 1);
  const refused = vi.spyOn(IDBObjectStore.prototype, 'delete').mockImplementation(() => {
    throw new DOMException('The store is cut off', 'InvalidStateError');
  });
  vi.spyOn(console, 'error').mockReturnValue();
  await expect(storage.removeItem('a')).resolves.toBeUndefined();
  refused.mockRestore();
});

it("removes the user's data even if the credential store fails", async () => {
  await storage.setLogin(login);
  storage.saveResponse('https://a.test/b.jsp', { body: 'c' });
  vi.spyOn(credentials, 'forget').mockRejectedValue(new Error('locked'));
  await storage.loggingOut().catch(() => undefined);
  expect(await storage.getResponse('https://a.test/b.jsp')).toBeUndefined();
  expect(await storage.getLogin()).toBeUndefined();
});

it('works without storage if the browser forbids it', async () => {
  vi.spyOn(indexedDB, 'open').mockImplementation(() => {
    throw new DOMException('denied', 'SecurityError');
  });
  TestBed.resetTestingModule();
  storage = TestBed.inject(StorageService);
  await storage.setLogin(login);
  await storage.setItem('a', 1);
  expect([await storage.getLogin(), await storage.getItem('a')]).toEqual([undefined, undefined]);
  await storage.loggingOut();
  vi.restoreAllMocks();
});
