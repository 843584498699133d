import { mkdirSync, mkdtempSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';

/**
 * Contains all records in named lists, which actions read and change directly. With a file they
 * survive a restart; without one they are only kept in memory.
 */
export class Store {
  private lists = new Map<string, unknown[]>();
  private saved = new Map<string, unknown[]>();
  /** Content of the file. */
  private written = '';
  private readonly file: string | undefined;
  private folder: string | undefined;

  constructor(file?: string) {
    this.file = file;
    if (file) this.saved = readLists(file);
  }

  /** Returns a list as it was saved, or with its samples. */
  list<T>(name: string, samples: () => T[]): T[] {
    const known = this.lists.get(name) as T[] | undefined;
    if (known) return known;
    const list = (this.saved.get(name) as T[] | undefined) ?? samples();
    this.lists.set(name, list);
    return list;
  }

  /**
   * Folder for uploaded files. It is named after the records' file, because it is deleted together
   * with the records.
   */
  get filesFolder(): string {
    this.folder ??= this.file
      ? `${this.file}.files`
      : mkdtempSync(join(tmpdir(), 'kestrova-files-'));
    return this.folder;
  }

  /** Saves the records. Without a file for them, uploads are deleted. */
  close(): void {
    this.changed();
    if (!this.file && this.folder) rmSync(this.folder, { recursive: true, force: true });
  }

  /** Restores the samples and deletes all uploads. */
  reset(): void {
    this.lists.clear();
    this.saved.clear();
    if (this.file || this.folder) rmSync(this.filesFolder, { recursive: true, force: true });
    this.changed();
  }

  /**
   * Saves all changes. Call it before a reply is sent, so that nothing is reported as saved too
   * early.
   */
  changed(): void {
    if (!this.file) return;
    const lists = JSON.stringify(Object.fromEntries([...this.saved, ...this.lists]));
    if (lists === this.written) return;
    mkdirSync(dirname(this.file), { recursive: true });
    writeFileSync(`${this.file}.new`, lists);
    renameSync(`${this.file}.new`, this.file);
    this.written = lists;
  }
}

function readLists(file: string): Map<string, unknown[]> {
  try {
    return new Map(Object.entries(JSON.parse(readFileSync(file, 'utf8'))));
  } catch {
    return new Map();
  }
}

/**
 * Defines a list with its samples: `const drills = collection('drills', sampleDrills)`. Then
 * `drills(store)` returns it. If `owner` is given, a user's records are deleted with the account.
 */
export function collection<T>(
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

/** Starts above the ids of all samples, because the app recognises new content by its higher id. */
const numbers = collection('numbers', () => [{ last: 100_000_000 }]);

/** Returns an id that this server has never used. */
export function newId(store: Store): number {
  return ++numbers(store)[0].last;
}
