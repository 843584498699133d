import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type Lists, RecordsFile } from './records-file.ts';
import { dropInterrupted } from './storage/stored-files.ts';

/**
 * Contains all records in named lists, which actions read and change directly. With a file they
 * survive a restart; without one they are only kept in memory.
 */
export class Store {
  private readonly lists: Lists = new Map();
  private readonly libraries: Lists = new Map();
  /** Names of the lists that may have changed since they were last saved. */
  private readonly inUse = new Set<string>();
  private requests = 0;
  private readonly file: RecordsFile | undefined;
  private folder: string | undefined;

  /**
   * The file is an SQLite database with the ending ".db". Paths that end in ".json" stem from earlier
   * versions, and mean the database beside that file.
   */
  constructor(path?: string) {
    if (!path) return;
    const file = path.replace(/(?:\.json|\.db)?$/, '.db');
    this.folder = `${file}.files`;
    this.file = new RecordsFile(file);
    this.lists = this.file.lists;
    dropInterrupted(this);
  }

  /** Returns a list as it was saved, or with its samples. */
  list<T extends object>(name: string, samples: () => T[]): T[] {
    this.inUse.add(name);
    return known(this.lists, name, samples);
  }

  /** Returns a list that isn't saved. */
  library<T extends object>(name: string, samples: () => T[]): T[] {
    return known(this.libraries, name, samples);
  }

  /**
   * Folder for uploaded files. It is named after the records' file, because it is deleted together
   * with the records.
   */
  get filesFolder(): string {
    this.folder ??= mkdtempSync(join(tmpdir(), 'kestrova-files-'));
    return this.folder;
  }

  /**
   * Answers a request. Until that is done, it may still change records that it has read before
   * another request saved them.
   */
  async during<T>(request: () => Promise<T>): Promise<T> {
    this.requests++;
    try {
      return await request();
    } finally {
      this.requests--;
    }
  }

  /** Saves the records. Without a file for them, uploads are deleted. */
  close(): void {
    this.changed();
    this.file?.close();
    if (!this.file && this.folder) rmSync(this.folder, { recursive: true, force: true });
  }

  /** Restores the samples and deletes all uploads. */
  reset(): void {
    this.lists.clear();
    this.libraries.clear();
    this.file?.clear();
    if (this.folder) rmSync(this.folder, { recursive: true, force: true });
  }

  /**
   * Saves all changes. Call it before a reply is sent, so that nothing is reported as saved too
   * early.
   */
  changed(): void {
    if (!this.file) return;
    this.file.save([...this.lists].filter(([name]) => this.inUse.has(name)));
    if (!this.requests) this.inUse.clear();
  }
}

function known<T extends object>(lists: Lists, name: string, samples: () => T[]): T[] {
  const list = lists.get(name) ?? samples();
  lists.set(name, list);
  return list as T[];
}

/**
 * Defines a list with its samples: `const drills = collection('drills', sampleDrills)`. Then
 * `drills(store)` returns it. If `owner` is given, a user's records are deleted with the account.
 */
export function collection<T extends object>(
  name: string,
  samples: () => T[],
  owner?: Owner<T>,
): (store: Store) => T[] {
  const list = (store: Store) => store.list(name, samples);
  if (owner) {
    belongings.push((store, person) => {
      const isOwn = (record: T) =>
        typeof owner === 'function'
          ? owner(record, person)
          : record[owner] === person.userAccountId;
      drop(list(store), isOwn);
    });
  }
  return list;
}

/**
 * Defines a list that no action changes, such as that of the sports. It isn't saved, so that users
 * with older records also get what a new version adds.
 */
export const library =
  <T extends object>(name: string, samples: () => T[]) =>
  (store: Store): T[] =>
    store.library(name, samples);

/** Removes records from a list. */
export function drop<T>(list: T[], isGone: (record: T) => boolean): void {
  list.splice(0, list.length, ...list.filter((record) => !isGone(record)));
}

interface Person {
  userAccountId: number;
  [field: string]: unknown;
}

/**
 * The field with the owner's account id, or a function that tells whether a record belongs to a
 * person.
 */
type Owner<T> = keyof T | ((record: T, person: Person) => boolean);

const belongings: ((store: Store, person: Person) => void)[] = [];

/** Removes all records of a deleted account. */
export function removeBelongings(store: Store, person: Person): void {
  for (const remove of belongings) remove(store, person);
}

/** Above the ids of all samples, because the app recognises new content by its higher id. */
export const FIRST_ID = 100_000_000;

const numbers = collection('numbers', () => [{ last: FIRST_ID }]);

/**
 * Returns an id that this server has never used. It also rises with time, by one each second: after
 * a backup was restored, mailed links and open pages still use the ids given out since.
 */
export function newId(store: Store): number {
  const [number] = numbers(store);
  const seconds = Math.floor((Date.now() - Date.UTC(2026, 0)) / 1000);
  number.last = Math.max(number.last + 1, FIRST_ID + seconds);
  return number.last;
}
