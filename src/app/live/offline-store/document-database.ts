import { promisifyRequest } from 'idb-keyval';
import { openDatabase } from '../../core/device/open-database';
import { endWithPage } from '../../core/device/page-load';
import { Collection, type StoredCollection } from './collection';

const OBJECT_STORE = 'collections';
const AUTOSAVE_MS = 2000;

type Stored = Record<string, StoredCollection>;

/**
 * A set of named collections. If it is `isPersistent`, it is saved in an IndexedDB database of the same
 * name.
 */
export class DocumentDatabase {
  readonly name: string;
  private readonly isPersistent: boolean;
  private collections = new Map<string, Collection>();
  private timer: ReturnType<typeof setTimeout> | undefined;
  private saving: Promise<void> = Promise.resolve();

  constructor(name: string, isPersistent: boolean) {
    this.name = name;
    this.isPersistent = isPersistent;
  }

  async load(): Promise<void> {
    if (!this.isPersistent) return;
    const stored = await inStore<Stored | undefined>(this.name, 'readonly', (store) =>
      store.get(this.name),
    );
    for (const [name, collection] of Object.entries(stored ?? {})) {
      this.collections.set(name, new Collection(this.changed, collection));
    }
  }

  /** Returns the collection with this name; creates it if it is missing. */
  collection(name: string, keys: readonly string[] = []): Collection {
    let collection = this.collections.get(name);
    if (!collection) {
      collection = new Collection(this.changed);
      this.collections.set(name, collection);
    }
    collection.useKeys(keys);
    return collection;
  }

  removeCollections(): void {
    this.collections.clear();
    this.changed();
  }

  private readonly changed = (): void => {
    if (this.isPersistent)
      this.timer ??= setTimeout(() => void this.save().catch(report), AUTOSAVE_MS);
  };

  /** Saves the database after any save that is still running. */
  save(): Promise<void> {
    clearTimeout(this.timer);
    this.timer = undefined;
    this.saving = this.saving.catch(() => undefined).then(() => this.write());
    return this.saving;
  }

  private async write(): Promise<void> {
    const stored: Stored = Object.fromEntries(
      [...this.collections].map(([name, collection]) => [name, collection.toStored()]),
    );
    await inStore(this.name, 'readwrite', (store) => store.put(stored, this.name));
  }

  async close(): Promise<void> {
    if (this.timer) await this.save().catch(report);
    await this.saving.catch(() => undefined);
  }
}

function report(error: unknown): void {
  console.log('The offline store was not saved', error);
}

/** Makes one request to a database and closes it again, so that it can be deleted. */
async function inStore<T>(
  name: string,
  mode: IDBTransactionMode,
  work: (store: IDBObjectStore) => IDBRequest,
): Promise<T> {
  const database = await openDatabase(name, OBJECT_STORE);
  try {
    const transaction = database.transaction(OBJECT_STORE, mode);
    endWithPage(transaction);
    return (await promisifyRequest(work(transaction.objectStore(OBJECT_STORE)))) as T;
  } finally {
    database.close();
  }
}

/** Deletes a database. Resolves to whether it worked; waits while another tab has it open. */
export async function deleteDatabase(name: string): Promise<boolean> {
  try {
    await promisifyRequest(indexedDB.deleteDatabase(name));
    return true;
  } catch (error) {
    console.log('Could not delete', name, error);
    return false;
  }
}
