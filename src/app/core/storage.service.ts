import { Service } from '@angular/core';
import { del, get, keys, promisifyRequest, set, update, type UseStore } from 'idb-keyval';
import { credentials } from './device/credentials';
import { BLOCKED, DeviceStore } from './device/device-store';
import { noteSignOut } from './device/page-load';
import { safeLocalStorage } from './device/safe-local-storage';
import { draftStorage } from './draft-storage';
import { cacheKey, isPassingParameter, withoutSecrets } from './http/addresses';

/** The data with which the app signs a remembered user in again. */
export interface LoginRecord {
  userName?: string;
  rememberMe?: boolean;
  /** The social network of a social sign-in; absent for a password account. */
  isSocialLogin?: string;
  /** The user's id at that network. */
  socialIdent?: string;
  /** Stored only in the platform's credential store. */
  password?: string;
}

/** A stored server reply; times are epoch ms. */
export interface CachedResponse<T = unknown> {
  body?: T;
  callTimestamp?: number;
  ttl?: number;
  /** Why the stored reply was used; undefined for a fresh one. */
  wasCached?: 'cacheFirst' | 'ttl' | 'offline' | 'http error' | 'noCached';
}

const LOGIN = 'login';
/** Key of the id of the account to which the stored data belongs. */
export const OWNER = 'owner';
/** Key of the date on which notifications were explained on this device. */
export const LAST_ASKED = 'lastAskForPermission';
const UNSAVED = 'unsaved ';

/**
 * Returns the key of work that the server doesn't have yet. It is kept after a sign-out, so the
 * name must say whose it is, and only that user may see it.
 */
export const unsaved = (name: string): string => UNSAVED + name;

/** Where `draftStorage` stores unsaved work when the page closes, because the store is too slow. */
const WHOLE = 'whole';
/** Where it notes what was deleted just before the page closed, and may still be in the store. */
const REMOVED = 'removed';

/**
 * Set while a former user's data may still be stored: `SIGNED_OUT` if that user has signed out, then
 * the id of the account that has signed in since. Until it is removed, nobody may read the data.
 */
const CLEAN_UP = 'user left';
const SIGNED_OUT = 'yes';

/** A change that the store doesn't have yet; without a value, the entry is to be removed. */
interface PendingChange {
  value?: unknown;
}

let opened: DeviceStore | undefined;

/** Opens the store before the service exists, because the start waits for the stored login. */
export function openStore(): void {
  opened = new DeviceStore();
  // The service finds out by itself if this fails.
  get(LOGIN, opened.use).catch(() => undefined);
}

/**
 * The device's key-value store. While it is blocked, the app works without it: reading finds
 * nothing, and only unsaved work and removals are written later.
 */
@Service()
export class StorageService {
  private readonly store = opened ?? new DeviceStore();
  /** Emits when a blocked store can be used again. */
  readonly isBack = this.store.isBack.asObservable();
  private readonly pending = new Map<string, PendingChange>();

  constructor() {
    this.store.catchUp = (open) => this.catchUp(open);
    // The next user must not find the data of the last one.
    if (safeLocalStorage.read(CLEAN_UP)) {
      this.deleteWhenPossible().catch((error) => console.error('The login stays', error));
    }
    // A phone may end a hidden page without further notice.
    for (const end of ['visibilitychange', 'pagehide']) {
      addEventListener(end, () => this.savePending());
    }
  }

  private savePending(): void {
    for (const [key, change] of this.pending) {
      if (!key.startsWith(UNSAVED)) continue;
      if ('value' in change) draftStorage.write(key, WHOLE, JSON.stringify(change.value));
      else draftStorage.write(REMOVED, key, '');
    }
  }

  private async catchUp(open: UseStore): Promise<void> {
    await this.deleteFormerUsersData(open);
    for (const [key, change] of this.pending) await this.apply(key, change, open);
  }

  /** Stores or removes an entry. The change stays in `pending` if that fails. */
  private async apply(key: string, change: PendingChange, open = this.store.use): Promise<void> {
    try {
      await ('value' in change ? set(key, change.value, open) : del(key, open));
    } catch (error) {
      return report('change', key, error);
    }
    if (this.pending.get(key) === change) this.forgetPending(key);
  }

  private forgetPending(key: string): void {
    this.pending.delete(key);
    draftStorage.forget(key, WHOLE);
    draftStorage.forget(REMOVED, key);
  }

  /** Remembers a change until the store has it. */
  private notePending(key: string, change: PendingChange): void {
    // The latest change comes last, so that `catchUp` doesn't miss it.
    this.pending.delete(key);
    this.pending.set(key, change);
    if ('value' in change) draftStorage.forget(REMOVED, key);
  }

  /**
   * Resolves when the value is stored, or can't be. Unsaved work is kept even if the page ends
   * earlier.
   */
  async setItem(key: string, value: unknown): Promise<void> {
    const change = { value };
    if (key.startsWith(UNSAVED)) this.notePending(key, change);
    // The listeners that save it when the page is hidden may have run already.
    if (document.hidden) this.savePending();
    await this.apply(key, change);
  }

  /**
   * Returns undefined for a value that can't be read, because phones sometimes cut the app off from
   * its store.
   */
  async getItem<T>(key: string): Promise<T | undefined> {
    const change = this.pending.get(key);
    if (change) return structuredClone(change.value) as T | undefined;
    const draft = key.startsWith(UNSAVED) && draftStorage.read(key, WHOLE);
    if (draft) return JSON.parse(draft.text);
    try {
      const value = await get<T>(key, this.store.use);
      if (!safeLocalStorage.read(CLEAN_UP) || key.startsWith(UNSAVED)) return value;
      await this.deleteFormerUsersData();
      return await get<T>(key, this.store.use);
    } catch (error) {
      report('read', key, error);
      return undefined;
    }
  }

  /**
   * Updates a value in one step, whatever other tabs do. Resolves to the new value, or to undefined
   * if it was not stored.
   */
  async updateItem<T>(key: string, change: (old: T | undefined) => T): Promise<T | undefined> {
    const removal = this.pending.get(key);
    const isRemoved = !!removal || !!draftStorage.read(REMOVED, key);
    let changed: T | undefined;
    try {
      const renew = (old: T | undefined) => (changed = change(isRemoved ? undefined : old));
      await update<T>(key, renew, this.store.use);
      if (this.pending.get(key) === removal) this.forgetPending(key);
      return changed;
    } catch (error) {
      report('change', key, error);
      return undefined;
    }
  }

  async removeItem(key: string): Promise<void> {
    const change = {};
    this.notePending(key, change);
    draftStorage.forget(key);
    await this.apply(key, change);
  }

  /** Returns the keys that begin with `start`. */
  async keysFrom(start: string): Promise<string[]> {
    const stored = await keys<string>(this.store.use).catch((): string[] => []);
    for (const { place: key } of draftStorage.all(REMOVED)) {
      if (key.startsWith(start) && stored.includes(key)) void this.removeItem(key);
    }
    const all = new Set([...stored, ...draftStorage.owners(start, WHOLE)]);
    for (const [key, change] of this.pending) {
      if ('value' in change) all.add(key);
      else all.delete(key);
    }
    return [...all].filter((key) => key.startsWith(start));
  }

  async setLogin(record: LoginRecord): Promise<void> {
    const { userName, rememberMe, isSocialLogin, socialIdent, password } = record;
    try {
      // Try the store first, because a password must not be kept without its login.
      await get(LOGIN, this.store.use);
      if (userName && password) await credentials.keep(userName, password);
      await set(LOGIN, { userName, rememberMe, isSocialLogin, socialIdent }, this.store.use);
    } catch (error) {
      if (error !== BLOCKED) throw error;
      console.log('Could not store login details...');
    }
  }

  async getLogin(): Promise<LoginRecord | undefined> {
    const record = await this.getItem<LoginRecord>(LOGIN);
    if (!record || record.isSocialLogin) return record;
    if (record.password) {
      // An earlier version stored the password here. Move it to the credential store.
      await this.setLogin(record);
      return record;
    }
    const { userName } = record;
    const password = userName && (await credentials.read(userName).catch(() => undefined));
    return password ? { ...record, password } : record;
  }

  async clearLogin(): Promise<void> {
    const record = await this.getItem<LoginRecord>(LOGIN);
    await this.removeItem(LOGIN);
    if (record?.userName) await credentials.forget(record.userName);
  }

  /**
   * Removes the user's data from the device, even if the credential store fails. If the store
   * doesn't answer, this is done as soon as it does, in this page or a later one.
   */
  async loggingOut(): Promise<void> {
    noteSignOut();
    safeLocalStorage.write(CLEAN_UP, SIGNED_OUT);
    await this.deleteWhenPossible();
  }

  /** Deletes the data if it belongs to another account; resolves to whether it did. */
  async changeHands(owner: number): Promise<boolean> {
    const former = await this.getItem<number>(OWNER);
    if (Number(former) === Number(owner)) return false;
    const hasSignedOut = safeLocalStorage.read(CLEAN_UP)?.startsWith(SIGNED_OUT);
    safeLocalStorage.write(CLEAN_UP, `${hasSignedOut ? SIGNED_OUT : ''}${owner}`);
    await this.deleteWhenPossible().catch((error) => report('change', OWNER, error));
    return !!former;
  }

  /** Deletes a former user's data now if the store answers, otherwise as soon as it does. */
  private async deleteWhenPossible(): Promise<void> {
    try {
      await this.deleteFormerUsersData();
    } catch (error) {
      if (error !== BLOCKED) throw error;
    }
  }

  /** Deletes a former user's data; see `CLEAN_UP`. */
  private async deleteFormerUsersData(open = this.store.use): Promise<void> {
    let left = '';
    const login = await open('readwrite', async (items) => {
      const login: LoginRecord | undefined = await promisifyRequest(items.get(LOGIN));
      const former = Number(await promisifyRequest(items.get(OWNER)));
      // A blocked store answers late, and somebody may have come or gone meanwhile.
      left = safeLocalStorage.read(CLEAN_UP) ?? '';
      const owner = Number(left.replace(SIGNED_OUT, ''));
      if (left.startsWith(SIGNED_OUT)) await clear(items, [LAST_ASKED]);
      else if (owner && former && former !== owner) await clear(items, [LOGIN, LAST_ASKED]);
      if (owner) items.put(owner, OWNER);
      await promisifyRequest(items.transaction);
      return login;
    });
    if (safeLocalStorage.read(CLEAN_UP) === left) safeLocalStorage.remove(CLEAN_UP);
    if (left.startsWith(SIGNED_OUT) && login?.userName) await credentials.forget(login.userName);
  }

  saveResponse(address: string, entry: CachedResponse): void {
    if (address) void this.setItem(this.convertUrl(address), entry);
  }

  async getResponse<T>(address: string): Promise<CachedResponse<T> | undefined> {
    return address ? this.getItem<CachedResponse<T>>(this.convertUrl(address)) : undefined;
  }

  /**
   * Clears the store except for the remembered login, the date of the permission question and
   * unsaved work.
   */
  async invalidateCache(): Promise<void> {
    try {
      await this.store.use('readwrite', async (items) => {
        await clear(items, [LOGIN, LAST_ASKED]);
        return promisifyRequest(items.transaction);
      });
    } catch (error) {
      if (error !== BLOCKED) throw error;
      // Nobody may read these replies before they are deleted.
      safeLocalStorage.write(CLEAN_UP, SIGNED_OUT);
    }
  }

  convertUrl(address: string): string {
    return cacheKey(address);
  }

  filteredParams(parameter: string): boolean {
    return !isPassingParameter(parameter);
  }
}

/**
 * Removes all entries except for some keys and unsaved work. It does so in one transaction, so that
 * these are never missing, even if the store is cleared twice at once.
 */
async function clear(items: IDBObjectStore, keysToKeep: string[]): Promise<void> {
  for (const key of await promisifyRequest(items.getAllKeys())) {
    const stays = keysToKeep.includes(String(key)) || String(key).startsWith(UNSAVED);
    if (!stays) items.delete(key);
  }
}

/** A blocked store has been reported already. */
function report(failed: 'change' | 'read', key: string, error: unknown): void {
  if (error !== BLOCKED) console.error(`Could not ${failed}`, withoutSecrets(key), error);
}
