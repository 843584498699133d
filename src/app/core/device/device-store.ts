import { keys, type UseStore } from 'idb-keyval';
import { Subject } from 'rxjs';
import { sleep } from '../timing';
import { createDatabase, openDatabase } from './open-database';
import { endWithPage, isCutOff } from './page-load';

/** How long a call may wait for the database; ms. */
const TIMEOUT_MS = 3000;
/** Pause before a database that can't be used is tried again; ms. */
const RETRY_DELAY_MS = 10_000;

/** The error of all calls while the database is blocked. */
export const BLOCKED = new Error('The device’s store does not answer');

/**
 * The app's database. Some browsers refuse it, and any page that hangs can block it for all others.
 * Calls then fail after a moment, and further ones at once, until it answers again.
 */
export class DeviceStore {
  private open = openItems();
  private isShut = false;
  /** Emits when a blocked database can be used again. */
  readonly isBack = new Subject<void>();

  /**
   * Repeats calls that have failed. It runs as soon as the database answers again, before any other
   * call.
   */
  catchUp: (open: UseStore) => Promise<unknown> = keys;

  /** Runs a transaction. If it gets no answer in time, it is undone, so it changes nothing later. */
  readonly use: UseStore = async (mode, work) => {
    if (this.isShut) throw BLOCKED;
    const { open } = this;
    let items: IDBObjectStore | undefined;
    let isOver = false;
    const begin = async () =>
      open(mode, (opened) => {
        if (isOver) throw BLOCKED;
        return work((items = opened));
      });
    const answer = begin();
    try {
      return await Promise.race([answer, deadline()]);
    } catch (error) {
      isOver = true;
      const isLate = error === BLOCKED;
      // It may have ended at this very moment.
      if (isLate && items && !isUndone(items.transaction)) return answer;
      if (!isLate && items && !isCutOff()) throw error;
      // A late call must not shut the connection that has replaced its own.
      if (open === this.open) void this.shut(error);
      throw BLOCKED;
    }
  };

  private async shut(reason: unknown): Promise<void> {
    if (this.isShut) return;
    this.isShut = true;
    console.log('Nothing can be stored here for now', reason);
    while (this.isShut) {
      // A lost connection never comes back, so open a new one.
      this.open = openItems();
      try {
        await this.catchUp(this.open);
        this.isShut = false;
        this.isBack.next();
      } catch {
        await sleep(RETRY_DELAY_MS);
      }
    }
  }
}

function openItems(): UseStore {
  let database: Promise<IDBDatabase> | undefined;
  const connect = async () => {
    await createDatabase('kestrova', 'items');
    const opened = await openDatabase('kestrova', 'items');
    // Safari sometimes closes a connection.
    opened.onclose = () => (database = undefined);
    return opened;
  };
  return async (mode, work) => {
    const items = (await (database ??= connect())).transaction('items', mode).objectStore('items');
    endWithPage(items.transaction);
    return work(items);
  };
}

/** In two steps: after a long task, the first timer could come before the database's answer. */
async function deadline(): Promise<never> {
  await sleep(TIMEOUT_MS / 2);
  await sleep(TIMEOUT_MS / 2);
  throw BLOCKED;
}

/** Undoes a transaction; returns false if it has ended already. */
function isUndone(transaction: IDBTransaction): boolean {
  try {
    transaction.abort();
    return true;
  } catch {
    return false;
  }
}
