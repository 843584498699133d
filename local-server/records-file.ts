import { existsSync, mkdirSync, statSync } from 'node:fs';
import { dirname } from 'node:path';
import { DatabaseSync } from 'node:sqlite';

export type Lists = Map<string, object[]>;

/** Tells the person who starts the server why its records can't be used. */
export class UnusableRecords extends Error {}

const damaged = (path: string, cause: unknown): UnusableRecords =>
  new UnusableRecords(
    `The records in ${path} can't be read, and were left as they are. Replace the file by a copy, or move it away to begin with the samples.`,
    { cause },
  );

/** SQLite's code for a database that another process has locked. */
const BUSY = 5;

interface Row {
  list: string;
  /** Rises within a list, but may leave out numbers. Row 0 has no text and marks a stored list. */
  place: number;
  text: string;
}

/**
 * The file with all records: an SQLite database with a row for each. A power cut can't damage it,
 * and only one process at a time can open it. The lock ends with the process, however that ends.
 */
export class RecordsFile {
  /** All records as they were when the file was opened. */
  readonly lists: Lists = new Map();
  private readonly database: DatabaseSync;
  /** Stored texts by the name of their list and their place in it. */
  private readonly texts = new Map<string, Map<number, string>>();
  private readonly places = new WeakMap<object, number>();

  constructor(path: string) {
    mkdirSync(dirname(path), { recursive: true });
    const wasEmpty = existsSync(path) && !statSync(path).size;
    this.database = new DatabaseSync(path);
    try {
      this.database.exec(`PRAGMA locking_mode = EXCLUSIVE;
        BEGIN EXCLUSIVE;
        CREATE TABLE IF NOT EXISTS records (list TEXT, place INTEGER, text TEXT, PRIMARY KEY (list, place)) WITHOUT ROWID;
        COMMIT`);
      this.read();
      if (wasEmpty) console.warn(`${path} was empty, so its records are gone.`);
    } catch (error) {
      this.close();
      if (error instanceof UnusableRecords) throw error;
      const isBusy = (error as { errcode?: number }).errcode === BUSY;
      throw isBusy
        ? new UnusableRecords(
            `Another Kestrova server is already using the records in ${path}. Stop it first, or set DATA to another file.`,
          )
        : damaged(path, error);
    }
  }

  private read(): void {
    const { quick_check: state } = this.database.prepare('PRAGMA quick_check').get() ?? {};
    if (state !== 'ok') throw new Error(String(state));
    const rows = this.database.prepare('SELECT * FROM records ORDER BY list, place').all();
    for (const row of rows as unknown as Row[]) {
      this.remember(row);
      if (!row.place) this.lists.set(row.list, []);
      else {
        const record = JSON.parse(row.text) as object;
        this.places.set(record, row.place);
        this.lists.get(row.list)?.push(record);
      }
    }
  }

  private remember({ list, place, text }: Row): void {
    const texts = this.texts.get(list);
    if (texts) texts.set(place, text);
    else this.texts.set(list, new Map([[place, text]]));
  }

  /** Writes all records of these lists that have changed. They are on the disk when it returns. */
  save(lists: Iterable<[name: string, records: object[]]>): void {
    const changed: Row[] = [];
    const gone: Omit<Row, 'text'>[] = [];
    for (const [list, records] of lists) {
      const texts = this.texts.get(list);
      const rest = new Set(texts?.keys());
      let place = 0;
      const note = (text: string) => {
        if (texts?.get(place) !== text) changed.push({ list, place, text });
        rest.delete(place);
      };
      note('');
      for (const record of records) {
        place = Math.max(place + 1, this.places.get(record) ?? 0);
        this.places.set(record, place);
        note(JSON.stringify(record));
      }
      for (const left of rest) gone.push({ list, place: left });
    }
    if (changed.length + gone.length) this.write(changed, gone);
  }

  private write(changed: Row[], gone: Omit<Row, 'text'>[]): void {
    const { database } = this;
    const set = database.prepare('INSERT OR REPLACE INTO records VALUES (?, ?, ?)');
    const remove = database.prepare('DELETE FROM records WHERE list = ? AND place = ?');
    database.exec('BEGIN');
    try {
      for (const { list, place, text } of changed) set.run(list, place, text);
      for (const { list, place } of gone) remove.run(list, place);
      database.exec('COMMIT');
    } catch (error) {
      if (database.isTransaction) database.exec('ROLLBACK');
      throw error;
    }
    changed.forEach((row) => this.remember(row));
    for (const { list, place } of gone) this.texts.get(list)?.delete(place);
  }

  clear(): void {
    this.database.exec('DELETE FROM records');
    this.texts.clear();
  }

  close(): void {
    this.database.close();
  }
}
