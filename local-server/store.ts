import { mkdirSync, mkdtempSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';

/**
 * The records of the sample club: named lists that every action reads and changes in place.
 * With a file they outlive a restart; without one they live as long as the server.
 */
export class Store {
  private lists = new Map<string, unknown[]>();
  private saved = new Map<string, unknown[]>();
  /** What the file holds. */
  private written = '';
  private readonly file: string | undefined;
  private folder: string | undefined;

  constructor(file?: string) {
    this.file = file;
    if (file) this.saved = readLists(file);
  }

  /** The list of that name: as it was last kept, else made from its samples. */
  list<T>(name: string, samples: () => T[]): T[] {
    const known = this.lists.get(name) as T[] | undefined;
    if (known) return known;
    const list = (this.saved.get(name) as T[] | undefined) ?? samples();
    this.lists.set(name, list);
    return list;
  }

  /**
   * Where the files that people send are kept: beside the records, and as long as they are. The folder
   * has their name, since it goes with them and others may have theirs at the same place.
   */
  get filesFolder(): string {
    this.folder ??= this.file
      ? `${this.file}.files`
      : mkdtempSync(join(tmpdir(), 'kestrova-files-'));
    return this.folder;
  }

  /** Files that were kept without records have no use after the server's end. */
  close(): void {
    this.changed();
    if (!this.file && this.folder) rmSync(this.folder, { recursive: true, force: true });
  }

  /** Back to the samples. */
  reset(): void {
    this.lists.clear();
    this.saved.clear();
    if (this.file || this.folder) rmSync(this.filesFolder, { recursive: true, force: true });
    this.changed();
  }

  /** Writes what has changed; called before every answer, so that what it calls saved is. */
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
 * Names a list of records once, with its samples: `const drills = collection('drills', sampleDrills)`,
 * then `drills(store)` wherever it is needed. `owner` tells to whom a record belongs, with whom it goes.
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

/** Takes records out of their list. */
export function drop<T>(list: T[], isGone: (record: T) => boolean): void {
  list.splice(0, list.length, ...list.filter((record) => !isGone(record)));
}

interface Person {
  userAccountId: number;
  [field: string]: unknown;
}

/** The field that names whose a record is, or a function that tells. */
type Owner<T> = keyof T | ((record: T, person: Person) => boolean);

const belongings: ((store: Store, person: Person) => void)[] = [];

/** Removes what belongs to somebody who leaves, from every list that says whose its records are. */
export function removeBelongings(store: Store, person: Person): void {
  for (const remove of belongings) remove(store, person);
}

/** Above all samples: by some numbers the app knows what is new. */
const numbers = collection('numbers', () => [{ last: 100_000_000 }]);

/** A number that no record of this server has had before. */
export function newId(store: Store): number {
  return ++numbers(store)[0].last;
}
