import { Service } from '@angular/core';
import {
  createStore,
  del,
  get,
  keys,
  promisifyRequest,
  set,
  update,
  type UseStore,
} from 'idb-keyval';
import { credentials } from './device/credentials';
import { endWithPage, noteSignOut } from './device/page-load';
import { smallStore } from './device/small-store';
import { cacheKey, isPassingParameter, withoutSecrets } from './http/addresses';
import { lastWords } from './last-words';
import { pause } from './pause';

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
/** Key of the date on which notifications were explained on this device. */
export const LAST_ASKED = 'lastAskForPermission';
const UNSAVED = 'unsaved ';

/**
 * Returns the key of work that the server doesn't have yet. It is kept after a sign-out, so the
 * name must say whose it is, and only that user may see it.
 */
export const unsaved = (name: string): string => UNSAVED + name;

/** Where `lastWords` keeps unsaved work that was not in the store yet when the page ended. */
const WHOLE = 'whole';
const lateIn = (key: string) => (key.startsWith(UNSAVED) ? lastWords.read(key, WHOLE) : undefined);

/** Set while the data of a user who has signed out is still stored. */
const LEFT = 'user left';
/** How long the start waits for the store; ms. */
const PATIENCE = 3000;

let opened: UseStore | undefined;

function ownStore(): UseStore {
  const store = createStore('kestrova', 'items');
  return (mode, work) =>
    store(mode, (items) => {
      endWithPage(items.transaction);
      return work(items);
    });
}

/** Opens the store before the service exists, because the start waits for the stored login. */
export async function openStore(): Promise<void> {
  opened = ownStore();
  try {
    await get(LOGIN, opened);
  } catch {
    // The service reports this failure.
  }
}

/** The device's key-value store. */
@Service()
export class StorageService {
  private readonly store = opened ?? ownStore();
  private readonly answer = this.tryStore();
  private readonly deadline = this.waitLong();
  /** Unsaved work that is not in the store yet. */
  private readonly late = new Map<string, { value: unknown }>();

  constructor() {
    // A phone may end a hidden page without further notice.
    for (const end of ['visibilitychange', 'pagehide']) {
      addEventListener(end, () => this.writeLate());
    }
  }

  /**
   * Whether anything can be stored. Some browsers refuse it, and a store may be blocked; the app then
   * works without storage, in the second case until the store answers.
   */
  private get ready(): Promise<boolean> {
    return Promise.race([this.answer, this.deadline]);
  }

  private writeLate(): void {
    for (const [key, { value }] of this.late) {
      lastWords.write(key, WHOLE, JSON.stringify(value));
    }
  }

  private async tryStore(): Promise<boolean> {
    try {
      await get(LOGIN, this.store);
      if (!smallStore.read(LEFT)) return true;
      await this.forgetUser().catch((error) => console.error('The login stays', error));
      // The next user must not find the data of the last one.
      return !smallStore.read(LEFT);
    } catch (error) {
      console.log('Nothing can be stored here', error);
      return false;
    }
  }

  /** In two steps: after a long task, the first timer could come before the store's answer. */
  private async waitLong(): Promise<false> {
    await pause(PATIENCE / 2);
    await pause(PATIENCE / 2);
    return false;
  }

  /**
   * Resolves when the value is stored, or can't be. Unsaved work is kept even if the page ends
   * earlier.
   */
  async setItem(key: string, value: unknown): Promise<void> {
    const item = { value };
    if (key.startsWith(UNSAVED)) this.late.set(key, item);
    // The listeners that save it when the page is hidden may have run already.
    if (document.hidden) this.writeLate();
    const isStored = (await this.ready) && (await this.put(key, value));
    if (!isStored || this.late.get(key) !== item) return;
    this.late.delete(key);
    lastWords.forget(key, WHOLE);
  }

  private async put(key: string, value: unknown): Promise<boolean> {
    try {
      await set(key, value, this.store);
      return true;
    } catch (error) {
      console.error('Could not store', withoutSecrets(key), error);
      return false;
    }
  }

  /**
   * Returns undefined for a value that can't be read, because phones sometimes cut the app off from
   * its store.
   */
  async getItem<T>(key: string): Promise<T | undefined> {
    const late = this.late.has(key) ? undefined : lateIn(key);
    if (late) return JSON.parse(late.text);
    if (!(await this.ready)) return undefined;
    try {
      return await get<T>(key, this.store);
    } catch (error) {
      console.error('Could not read', withoutSecrets(key), error);
      return undefined;
    }
  }

  /** Updates a value in one step, whatever other tabs do; resolves to the new value. */
  async updateItem<T>(key: string, change: (old: T | undefined) => T): Promise<T | undefined> {
    if (!(await this.ready)) return undefined;
    let changed: T | undefined;
    try {
      await update<T>(key, (old) => (changed = change(old)), this.store);
      return changed;
    } catch (error) {
      console.error('Could not store', withoutSecrets(key), error);
      return undefined;
    }
  }

  async removeItem(key: string): Promise<void> {
    this.late.delete(key);
    lastWords.forget(key);
    if (!(await this.ready)) return;
    await del(key, this.store).catch((error) =>
      console.error('Could not remove', withoutSecrets(key), error),
    );
  }

  /** Returns the keys that begin with `start`. */
  async keysFrom(start: string): Promise<string[]> {
    const stored = (await this.ready) ? await keys<string>(this.store).catch(() => []) : [];
    const all = new Set([...stored, ...lastWords.owners(start, WHOLE)]);
    return [...all].filter((key) => key.startsWith(start));
  }

  async setLogin(record: LoginRecord): Promise<void> {
    if (!(await this.ready)) return console.log('Could not store login details...');
    const { userName, rememberMe, isSocialLogin, socialIdent, password } = record;
    if (userName && password) await credentials.keep(userName, password);
    await set(LOGIN, { userName, rememberMe, isSocialLogin, socialIdent }, this.store);
    smallStore.remove(LEFT);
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
   * Removes the user's data from the device, even if the credential store fails. If the store doesn't
   * answer, this is done as soon as it does, in this page or a later one.
   */
  async loggingOut(): Promise<void> {
    noteSignOut();
    smallStore.write(LEFT, 'yes');
    if (await this.ready) await this.forgetUser();
  }

  private async forgetUser(): Promise<void> {
    const login = await get<LoginRecord>(LOGIN, this.store);
    await this.clear([LAST_ASKED]);
    smallStore.remove(LEFT);
    if (login?.userName) await credentials.forget(login.userName);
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
    if (await this.ready) await this.clear([LOGIN, LAST_ASKED]);
  }

  /**
   * Clears the store except for some keys and unsaved work. It does so in one transaction, so that
   * these are never missing, even if the store is cleared twice at once.
   */
  private clear(kept: string[]): Promise<void> {
    return this.store('readwrite', async (items) => {
      for (const key of await promisifyRequest(items.getAllKeys())) {
        const stays = kept.includes(String(key)) || String(key).startsWith(UNSAVED);
        if (!stays) items.delete(key);
      }
      return promisifyRequest(items.transaction);
    });
  }

  convertUrl(address: string): string {
    return cacheKey(address);
  }

  filteredParams(parameter: string): boolean {
    return !isPassingParameter(parameter);
  }
}
