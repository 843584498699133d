/*
 * Keeps one master database and one database per club, and reads and writes rows in their named
 * collections. initMasterDB() and loadClubDataBase() open them and raise a loaded flag; some
 * writers wait for that flag, others give up without it. Rows pass through storable() before most
 * writes, and a key field or the `$loki` number decides whether a row replaces a stored one.
 * Frequent updates can be queued first and written after a pause. Saving is left to the databases
 * themselves, which do it only if the user is remembered when they are opened.
 */
import { BehaviorSubject, distinctUntilChanged, filter, firstValueFrom, timeout } from 'rxjs';
import type { Collection, Row } from './collection';
import { deleteDatabase, DocumentDatabase } from './document-database';
import { storable } from './storable';
import { type CollectionName, type IdField, LokiCollection, LokiIdField } from './store-names';

/** Rows to write, and where to write them. */
export interface LokiInfo {
  collectionName: CollectionName;
  /**
   * Whether this is one row or a list changes what upsert() does: it merges a single row but
   * replaces with a list.
   */
  lokiModel: Row | Row[];
  /** Whether to use the master database instead of the current club's. */
  masterDb: boolean;
  /** The field that the caller changed. */
  updateField?: string;
}

interface DebouncedUpdate {
  lokiUpdate: LokiInfo;
  uniqueField: IdField;
}

const MASTER = 'managerMasterDB';
/**
 * The club code is appended, as in 'managerDB-hc1'. 'managerMasterDB' doesn't begin with
 * 'managerDB', so remove() tests for it separately.
 */
const CLUB = 'managerDB-';
/** Database of earlier versions, which is deleted. */
const OLD_CATALOGUE = 'LokiCatalog';
/** Club code for "no club". */
const NO_CLUB = 'logoutClub';
const LOADING_TIMEOUT_MS = 60_000;
const DEBOUNCE_MS = 1000;

/**
 * Stores documents in collections: one master database for the device's user, and one for each
 * club. It can run in a worker or in the page, so it depends on neither.
 */
export class LokiService {
  private db: DocumentDatabase | undefined;
  private clubDb: DocumentDatabase | undefined;
  /**
   * Every club opened since the last remove(), so that saves of earlier clubs can still be
   * awaited.
   */
  private readonly clubDatabases = new Map<string, DocumentDatabase>();
  /**
   * Makes a repeated loadClubDataBase() for the same club return early.
   */
  private lastClub = '';
  private rememberUser = false;
  private readonly masterLoaded = new BehaviorSubject(false);
  readonly isLoaded = this.masterLoaded.pipe(distinctUntilChanged());
  private readonly clubLoaded = new BehaviorSubject(false);
  readonly clubIsLoaded = this.clubLoaded.pipe(distinctUntilChanged());
  /**
   * Holds at most one entry for each combination of collection, database and key field.
   */
  private debounceLokiQueue: DebouncedUpdate[] = [];
  private debounceTimer: ReturnType<typeof setTimeout> | undefined;

  // --- Opening and closing ------------------------------------------------------------------

  async initMasterDB(rememberUser: boolean): Promise<string> {
    this.masterLoaded.next(false);
    this.rememberUser = rememberUser;
    // Finishes outstanding saves of the old instance first, as the new one reads the same
    // IndexedDB database.
    await this.db?.close();
    const db = new DocumentDatabase(MASTER, rememberUser);
    this.db = db;
    await db.load().catch((error) => {
      // The flag stays false after a failure, so waitLoaded() goes on waiting until its timeout.
      throw new Error(`Error loading Master Database ${error.message}`);
    });
    this.masterLoaded.next(true);
    if (rememberUser) void deleteDatabase(OLD_CATALOGUE);
    // LokiWorkerAdapterService compares this text to learn that the database is loaded, so don't
    // reword it.
    return `Master Database ${rememberUser ? 'loaded' : 'SHORTCUT'} with ${rememberUser}`;
  }

  async loadClubDataBase(club: string, reload = false): Promise<string> {
    // The code for no club opens nothing and leaves the current club's database in use.
    if (club === NO_CLUB || (club === this.lastClub && !reload)) {
      return `Club ${club} database loaded`;
    }
    this.lastClub = club;
    // Queued updates don't say which club they belong to; after the switch they would be written
    // to the new club's database.
    this.forgetDebounced();
    this.clubLoaded.next(false);
    // Concerns an earlier instance of this same club. The database of the previous club stays in
    // the map and still saves on its own timer.
    await this.clubDatabases.get(club)?.close();
    const db = new DocumentDatabase(CLUB + club, this.rememberUser);
    this.clubDb = db;
    this.clubDatabases.set(club, db);
    await db.load().catch((error) => {
      throw new Error(`Club ${club} database failed to loaded ${error.message}`);
    });
    // Another club may have been requested while this one was loading. If hc2 replaced hc1
    // meanwhile, the end of hc1's load must not announce hc2 as ready.
    if (this.clubDb === db) this.clubLoaded.next(true);
    return `Club ${club} database loaded${this.rememberUser ? '' : ' auto save false'}`;
  }

  /**
   * Affects databases created from now on; those already open keep the setting they were created
   * with.
   */
  setRememberUser(rememberUser: boolean): void {
    this.rememberUser = rememberUser;
  }

  getRememberUser(): boolean {
    return this.rememberUser;
  }

  async closeDatabases(): Promise<void> {
    // The flags fall before the first await, so that writers stop relying on databases that are
    // closing.
    this.masterLoaded.next(false);
    this.clubLoaded.next(false);
    await this.db?.close();
    await this.clubDb?.close();
    for (const db of this.clubDatabases.values()) void db.close();
  }

  /** Deletes all databases. Resolves to true if the master database is known to be deleted. */
  async remove(clubs: { club: string }[]): Promise<boolean | undefined> {
    // A timer left running could write rows while the databases are being deleted.
    this.forgetDebounced();
    await this.closeDatabases();
    // Wait for saves in progress, because they would create their databases again.
    await Promise.all([...this.clubDatabases.values()].map((db) => db.close()));
    this.db = this.clubDb = undefined;
    this.clubDatabases.clear();
    this.lastClub = '';
    // Some browsers can't list databases. The caller's club list is used there, which is why it
    // has to be complete.
    if (indexedDB.databases) {
      const names = (await indexedDB.databases()).map(({ name }) => name ?? '');
      const mine = names.filter((name) => name.startsWith('managerDB') || name === MASTER);
      // Not awaited, since a deletion waits as long as another tab has the database open. The
      // outcome is therefore unknown and undefined is returned.
      for (const name of mine) void deleteDatabase(name);
      return undefined;
    }
    await Promise.all(clubs.map(({ club }) => deleteDatabase(CLUB + club)));
    return deleteDatabase(MASTER);
  }

  destroyDataBases(clubs: string[]): Promise<boolean[]> {
    // One result for each club in the given order, then the master's: ['hc1'] deletes
    // 'managerDB-hc1' and 'managerMasterDB'.
    return Promise.all([...clubs.map((club) => CLUB + club), MASTER].map(deleteDatabase));
  }

  nukeCollections(): void {
    // Removes the collections with their key fields. A persistent database then saves its empty
    // state after the usual delay.
    this.db?.removeCollections();
    for (const db of this.clubDatabases.values()) db.removeCollections();
  }

  // --- Reading ------------------------------------------------------------------------------

  getCollectionData(
    collectionName: CollectionName,
    masterDb: boolean,
    uniqueFields: IdField[] = [],
    stripNested = false,
  ): Row[] {
    // Without an open database the list is empty. With one, a missing collection is created by
    // reading it.
    const rows = this.collection(masterDb, collectionName, uniqueFields)?.all() ?? [];
    return stripNested ? rows.map(withoutStoredRows) : rows;
  }

  getCollectionRow(
    collectionName: CollectionName,
    masterDb: boolean,
    uniqueFields: IdField[],
    id: number,
  ): Row | undefined {
    return this.collection(masterDb, collectionName, uniqueFields)?.get(id);
  }

  getCollectionRowPk(
    collectionName: CollectionName,
    masterDb: boolean,
    keyField: IdField,
    value: unknown,
  ): Row | undefined {
    return this.collection(masterDb, collectionName, [keyField])?.by(keyField, value);
  }

  /**
   * Undefined means that no time was noted under this name, and 0 that it was reset.
   */
  getClubSyncTime(name: string): number | undefined {
    return this.getCollectionRowPk(LokiCollection.SYNC_LOGS, false, LokiIdField.NAME, name)?.[
      'time'
    ];
  }

  getGlobalSyncTime(name: string): number | undefined {
    return this.getCollectionRowPk(LokiCollection.SYNC_LOGS, true, LokiIdField.NAME, name)?.[
      'time'
    ];
  }

  // --- Writing ------------------------------------------------------------------------------

  /** Stores a row in place of the one with this key. Resolves to the replaced row. */
  async upsertLoki(info: LokiInfo, keyField: IdField, value: unknown): Promise<Row | undefined> {
    const collection = this.collection(info.masterDb, info.collectionName, [keyField]);
    // Gives up at once if the database isn't loaded, whereas upsert() waits for it.
    if (!this.runLoaded(info.masterDb) || !collection) return undefined;
    const row = storable(oneRow(info));
    const stored = collection.by(keyField, value);
    // The old number is kept but the content is replaced: fields missing from the new row are
    // gone. `stored` is a copy, so it still shows the row as it was.
    if (stored) collection.update({ ...row, $loki: stored.$loki });
    else collection.insert(row);
    return stored;
  }

  /**
   * Merges a single row into the one with the same key, or replaces a list of rows. Resolves to all
   * rows.
   */
  async upsert(info: LokiInfo, keyField: IdField): Promise<Row[] | undefined> {
    // Rejects if the database isn't loaded within a minute.
    await this.waitLoaded(info.masterDb);
    const collection = this.collection(info.masterDb, info.collectionName, [keyField]);
    if (!collection) return undefined;
    if (Array.isArray(info.lokiModel)) placeRows(collection, keyField, info.lokiModel);
    else this.upsertCollection(collection, keyField, storable(info.lokiModel));
    return collection.all();
  }

  upsertCollection(collection: Collection, keyField: IdField, record: Row): void {
    // Adds the key field to the collection's unique keys if it isn't one yet.
    const stored = collection.by(keyField, record[keyField]);
    if (!stored) return collection.insert(record);
    const { eventUsersData, ...row } = record;
    const known = stored['eventUsersData'];
    // Keep a long list of participants: the stored one is more reliable than the one in an update.
    const isLong = known?.data && known.length > 30;
    const users = known && eventUsersData && !isLong ? { eventUsersData } : {};
    // Later spreads win: fields of the update override stored ones, and those it lacks survive.
    // The stored number comes last because update() finds the row by it.
    collection.update({ ...stored, ...row, ...users, $loki: stored.$loki });
  }

  async updateLoki(
    info: LokiInfo,
    uniqueFields: IdField[],
    doClean = false,
  ): Promise<Row | undefined> {
    const { collectionName, lokiModel, masterDb, updateField } = info;
    if (!this.runLoaded(masterDb)) return undefined;
    // Empties the collection but keeps its key fields, so duplicates are still refused afterwards.
    if (doClean) await this.rmColl(masterDb, collectionName);
    // For the user collection, a list or a row without `userHash` counts as nobody and isn't
    // stored.
    const isNobody = Array.isArray(lokiModel) || !lokiModel['userHash'];
    const collection = this.collection(masterDb, collectionName, uniqueFields);
    if ((collectionName === LokiCollection.USER && isNobody) || !collection) return undefined;
    // Only the first field is used to find the old row; the others just become unique keys.
    const [keyField] = uniqueFields;
    if (Array.isArray(lokiModel)) {
      placeRows(collection, keyField, lokiModel, doClean);
      return undefined;
    }
    const row = storable(lokiModel);
    const byKey = collection.by(keyField, row[keyField]);
    const byId = collection.get(row.$loki);
    try {
      // Updating in place needs both a row with this key and one with this number. A row from the
      // server without `$loki` has no `byId`, so the one with its key is removed and it is
      // inserted under a new number.
      if (byKey && byId) {
        collection.update(row);
        return byKey;
      }
      collection.remove(byKey);
      collection.insert(row);
    } catch (error) {
      // Errors such as a duplicate in another key field are logged and normally go no further.
      console.log('Could not update', collectionName, error);
      const isContact =
        collectionName === LokiCollection.CONTACTS && keyField === LokiIdField.userAccountId;
      // The exception is a contact found by account id whose update in place failed. It is
      // reported to the caller unless just the portrait source was changed.
      if (byKey && byId && isContact && updateField !== 'localPortraitSource') {
        throw new Error(`updateLoki Error on collection: ${collectionName}`, { cause: error });
      }
    }
    return byKey;
  }

  /** Collects updates until there is a pause, then stores the latest version of each row. */
  debounceUpdateLoki(lokiUpdate: LokiInfo, uniqueField: IdField): void {
    const { collectionName, masterDb, lokiModel } = lokiUpdate;
    // All three must agree, because one entry is written with a single updateLoki() call.
    const queued = this.debounceLokiQueue.find(
      (entry) =>
        entry.lokiUpdate.collectionName === collectionName &&
        entry.lokiUpdate.masterDb === masterDb &&
        entry.uniqueField === uniqueField,
    );
    if (queued) {
      const rows = [queued.lokiUpdate.lokiModel, lokiModel].flat();
      // A Map keeps the place of the first row but the value of the last: a:first, a:second, b:b
      // becomes a:second, b:b. The merged model is a list from here on, so updateLoki() replaces
      // rows by way of placeRows().
      const latest = new Map(rows.map((row) => [row[uniqueField], row]));
      queued.lokiUpdate = { ...lokiUpdate, lokiModel: [...latest.values()] };
    } else {
      this.debounceLokiQueue.push({ lokiUpdate, uniqueField });
    }
    // One timer serves the whole queue, so an update to any collection postpones the others too.
    clearTimeout(this.debounceTimer);
    this.debounceTimer = setTimeout(() => void this.writeDebounced(), DEBOUNCE_MS);
  }

  private async writeDebounced(): Promise<void> {
    const queue = this.debounceLokiQueue;
    // Emptied before the first await, so that updates arriving during the write start a new queue
    // and aren't lost.
    this.debounceLokiQueue = [];
    for (const { lokiUpdate, uniqueField } of queue) {
      // The error is caught for each entry, so one failed collection doesn't stop the rest.
      await this.updateLoki(lokiUpdate, [uniqueField]).catch((error) => console.log(error));
    }
  }

  private forgetDebounced(): void {
    clearTimeout(this.debounceTimer);
    this.debounceLokiQueue = [];
  }

  mergeCollection(rows: Row[], collectionName: CollectionName, uniqueFields: IdField[]): void {
    const collection = this.collection(true, collectionName, uniqueFields);
    for (const row of collection ? rows.map(storable) : []) {
      // Rows are matched by `$loki` only. A row with an unknown number but a key that is already
      // taken makes insert() throw, and the rows after it aren't merged.
      if (collection?.get(row.$loki)) collection.update(row);
      else collection?.insert(row);
    }
  }

  async removeRows(
    collectionName: CollectionName,
    masterDb: boolean,
    keyField: IdField,
    keys: unknown[],
  ): Promise<Row[] | undefined> {
    await this.waitLoaded(masterDb);
    const collection = this.collection(masterDb, collectionName, [keyField]);
    // Empty keys are skipped and repeated ones handled once: ['a', '', 'a', undefined, 'c']
    // removes a and c. A key without a row does nothing.
    for (const key of new Set(keys.filter(Boolean)))
      collection?.remove(collection.by(keyField, key));
    return collection?.all();
  }

  async rmColl(masterDb: boolean, collectionName: CollectionName): Promise<true | undefined> {
    const collection = this.collection(masterDb, collectionName);
    if (!collection) return undefined;
    collection.clear();
    // Saves the emptied master database now, ahead of the autosave. The caller doesn't wait for
    // it.
    if (masterDb && this.rememberUser) void this.saveDatabase(true);
    return true;
  }

  setClubSyncTime(name: string, reset: boolean, forceTime?: number): void {
    // A reset wins over `forceTime`, and a `forceTime` of 0 counts as not given, so the current
    // time is used.
    this.setSyncTime(false, name, reset ? 0 : forceTime || Date.now());
  }

  setGlobalSyncTime(name: string, reset: boolean): void {
    this.setSyncTime(true, name, reset ? 0 : Date.now());
  }

  private setSyncTime(masterDb: boolean, name: string, time: number): void {
    const collection = this.collection(masterDb, LokiCollection.SYNC_LOGS, [LokiIdField.NAME]);
    const row = collection?.by(LokiIdField.NAME, name);
    // The row read above carries its `$loki` number, which update() needs to find it.
    if (row) collection?.update({ ...row, time });
    else collection?.insert({ name, time });
  }

  async saveDatabase(masterDb: boolean): Promise<boolean> {
    const db = (masterDb && this.db) || this.clubDb;
    await db?.save();
    return !!db;
  }

  // --- Waiting ------------------------------------------------------------------------------

  runLoaded(masterDb: boolean): boolean {
    // Tells the state at this moment, for callers that would rather skip their work than wait.
    return (masterDb ? this.masterLoaded : this.clubLoaded).value;
  }

  async waitLoaded(masterDb: boolean): Promise<void> {
    // The flag's current value is replayed on subscribing, so this resolves without delay if the
    // database is already loaded.
    const loaded = (masterDb ? this.isLoaded : this.clubIsLoaded).pipe(filter(Boolean));
    await firstValueFrom(loaded.pipe(timeout({ first: LOADING_TIMEOUT_MS })));
  }

  private collection(
    masterDb: boolean,
    name: CollectionName,
    keys: IdField[] = [],
  ): Collection | undefined {
    // Undefined until a database was opened, and again after remove(); callers therefore have to
    // allow for a missing collection.
    return (masterDb ? this.db : this.clubDb)?.collection(name, keys);
  }
}

function oneRow({ lokiModel }: LokiInfo): Row {
  // Only the first row of a list is used.
  return Array.isArray(lokiModel) ? lokiModel[0] : lokiModel;
}

/** Stores a list of rows. If several have the same key, only the first one is stored. */
function placeRows(collection: Collection, keyField: IdField, rows: Row[], doClean = false): void {
  const unique = new Map<unknown, Row>();
  // Rows without the key field share the key undefined, so just the first of them is kept.
  for (const row of rows) if (!unique.has(row[keyField])) unique.set(row[keyField], storable(row));
  // Three rows with two different keys log a 1.
  if (unique.size < rows.length) console.log(rows.length - unique.size, 'Not unique by', keyField);
  for (const [key, row] of unique) {
    try {
      // A row with a known number is updated in place. After doClean the collection is empty, so
      // the lookup is skipped and rows are inserted under new numbers.
      if (!doClean && collection.get(row.$loki)) {
        collection.update(row);
      } else {
        // The old owner of the key must go first, or insert() would throw for a duplicate.
        collection.remove(collection.by(keyField, key));
        collection.insert(row);
      }
    } catch (error) {
      // Caught for each row, so a conflict costs that row and the following ones are still stored.
      console.log('Skipped a row', error);
    }
  }
}

function withoutStoredRows(row: Row): Row {
  // Drops fields whose value is itself a stored row, recognised by its `$loki`. Null values stay,
  // and so do arrays, even if they contain such rows.
  return Object.fromEntries(Object.entries(row).filter(([, value]) => !value?.$loki));
}
