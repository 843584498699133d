/*
 * Passes each store operation to a worker and matches the reply to its caller, or calls the store
 * directly when no worker could be created. The public methods hand their arguments to call(),
 * which for a worker turns them into a named message and queues it in genCall() until the worker
 * is free. Replies come back through one shared subject and are told apart by uuid and method. The
 * loaded flags here are a separate copy of the store's state, set back before a database is
 * opened, closed or deleted and raised again from the reply.
 */
import { Service } from '@angular/core';
import { BehaviorSubject, distinctUntilChanged, filter, firstValueFrom, map, take } from 'rxjs';
import { endWithPage } from '../../core/device/page-load';
import { newUuid } from '../../core/uuid';
import type { Collection, Row } from './collection';
import type { LokiInfo, LokiService } from './loki.service';
import type { CollectionName, IdField } from './store-names';
import { STORE_REQUESTS, type StoreMethod, type StoreReply } from './store-requests';

interface WorkerEntry {
  worker: Worker;
  busy: boolean;
  uuid: string;
  /** Method and uuid of the request that it is running. */
  workingOn: string;
}

/**
 * Gives every operation a promise of its plain result, whether the store's own method is
 * synchronous or not.
 */
type Result<M extends StoreMethod> = Promise<Awaited<ReturnType<LokiService[M]>>>;

/**
 * Gives the app access to the offline store, which runs in a worker, or in the page if workers
 * aren't supported.
 */
@Service()
export class LokiWorkerAdapterService {
  private readonly masterLoaded = new BehaviorSubject(false);
  readonly isLoaded = this.masterLoaded.pipe(distinctUntilChanged());
  private readonly clubLoaded = new BehaviorSubject(false);
  readonly clubIsLoaded = this.clubLoaded.pipe(distinctUntilChanged());
  /**
   * Emits whenever an entry becomes free or busy, which is what waiting requests listen to.
   */
  private readonly workers = new BehaviorSubject<WorkerEntry[]>([]);
  /**
   * Starts with an empty reply, which no request matches because each has a uuid of its own.
   */
  private readonly workRetArray = new BehaviorSubject<StoreReply>({ method: '', uuid: '' });
  /** The store, if it runs in the page; undefined if a worker runs it. */
  private readonly loki: Promise<LokiService> | undefined;

  constructor() {
    // `new Worker` throws where workers don't exist. The store is then imported on demand, so
    // `loki` is set in that case only.
    try {
      this.startWorker();
    } catch (error) {
      console.log('LokiWorkerAdapterService not supported', error);
      this.loki = import('./loki.service').then((file) => new file.LokiService());
    }
  }

  private startWorker(): void {
    const worker = new Worker(new URL('./loki.worker', import.meta.url), {
      type: 'module',
      name: 'loki-worker',
    });
    endWithPage(worker);
    const entry = { worker, busy: false, uuid: newUuid(), workingOn: '' };
    worker.onmessage = ({ data }: MessageEvent<StoreReply>) => {
      // The flags change before the reply is passed on, so a caller that awaited
      // initMasterDB(true) already finds isLoaded true.
      this.noteLoaded(data.ret);
      entry.busy = false;
      // Can send the next waiting request at once. The reply below is still delivered correctly
      // because it is held in `data`.
      this.workers.next([entry]);
      this.workRetArray.next(data);
    };
    worker.onerror = (error) => console.log('The worker of the offline store failed', error);
    this.workers.next([entry]);
  }

  /** Reads from the store's reply whether a database was loaded. */
  private noteLoaded(ret: unknown): void {
    // These texts must stay in step with what LokiService returns. 'Club hc1 database loaded auto
    // save false' matches the second test as well.
    if (ret === 'Master Database loaded with true') this.masterLoaded.next(true);
    else if (String(ret).includes('database loaded')) this.clubLoaded.next(true);
    else if ((ret as { clubReady?: boolean } | undefined)?.clubReady) this.clubLoaded.next(true);
  }

  /** Runs an operation of the store. A worker runs one at a time. */
  private async call<M extends StoreMethod>(method: M, ...values: unknown[]): Result<M> {
    if (this.loki) {
      const store = await this.loki;
      // The method is taken off the object here, so apply() has to give it the store as `this`.
      const operation = store[method] as (...values: unknown[]) => unknown;
      const ret = (await operation.apply(store, values)) as Awaited<Result<M>>;
      this.noteLoaded(ret);
      return ret;
    }
    const names: readonly string[] = STORE_REQUESTS[method];
    // Pairs names and values by position: the order of names in STORE_REQUESTS must equal the
    // order of arguments in the methods below.
    const named = Object.fromEntries(names.map((name, index) => [name, values[index]]));
    return this.genCall(newUuid(), method, named) as Result<M>;
  }

  private async genCall(uuid: string, method: StoreMethod, named: object): Promise<unknown> {
    // firstValueFrom subscribes immediately, so the reply can't be missed even if the request is
    // sent in the statement below.
    const reply = firstValueFrom(
      this.workRetArray.pipe(filter((one) => one.uuid === uuid && one.method === method)),
    );
    // Runs at once if the worker is free; otherwise it waits for the next change of the list.
    // take(1) keeps the request from being sent again.
    this.workers
      .pipe(
        map((entries) => entries.find(({ busy }) => !busy)),
        filter((entry) => !!entry),
        take(1),
      )
      .subscribe((entry) => {
        // The entry object is shared, so it must be marked busy before anything else happens:
        // other requests waiting for the same change then see it as taken.
        Object.assign(entry, { busy: true, workingOn: `${method} :: ${uuid}` });
        entry.worker.postMessage({ method, ...named, uuid });
        this.workers.next([...this.workers.value]);
      });
    return (await reply).ret;
  }

  private unload(): void {
    this.masterLoaded.next(false);
    this.clubLoaded.next(false);
  }

  initMasterDB(rememberUser: boolean): Result<'initMasterDB'> {
    this.masterLoaded.next(false);
    return this.call('initMasterDB', rememberUser);
  }

  /** A worker opens the master database again to apply the new setting. */
  async setRememberUser(rememberUser: boolean): Promise<void> {
    this.masterLoaded.next(false);
    if (this.loki) (await this.loki).setRememberUser(rememberUser);
    else await this.call('initMasterDB', rememberUser);
  }

  loadClubDataBase(club: string, reload = false): Result<'loadClubDataBase'> {
    // Opening the club that is already open also ends with the flag raised, because the store's
    // short reply contains 'database loaded' too.
    this.clubLoaded.next(false);
    return this.call('loadClubDataBase', club, reload);
  }

  closeDatabases(): Result<'closeDatabases'> {
    // The flags fall before the request is sent, so nobody takes the databases for open while it
    // waits its turn.
    this.unload();
    return this.call('closeDatabases');
  }

  destroyDataBases(clubs: string[]): Result<'destroyDataBases'> {
    this.unload();
    return this.call('destroyDataBases', clubs);
  }

  remove(clubs: { club: string }[]): Result<'remove'> {
    this.unload();
    return this.call('remove', clubs);
  }

  rmColl(masterDb: boolean, name: CollectionName): Result<'rmColl'> {
    return this.call('rmColl', masterDb, name);
  }

  setClubSyncTime(name: string, reset: boolean, forceTime?: number): Result<'setClubSyncTime'> {
    return this.call('setClubSyncTime', name, reset, forceTime);
  }

  setGlobalSyncTime(name: string, reset: boolean): Result<'setGlobalSyncTime'> {
    return this.call('setGlobalSyncTime', name, reset);
  }

  getClubSyncTime(name: string): Result<'getClubSyncTime'> {
    return this.call('getClubSyncTime', name);
  }

  getGlobalSyncTime(name: string): Result<'getGlobalSyncTime'> {
    return this.call('getGlobalSyncTime', name);
  }

  upsertLoki(info: LokiInfo, unique: IdField, key: unknown): Result<'upsertLoki'> {
    return this.call('upsertLoki', info, unique, key);
  }

  /**
   * The store only queues the rows, so a resolved promise doesn't mean that they are written.
   */
  debounceUpdateLoki(update: LokiInfo, uniqueField: IdField): Result<'debounceUpdateLoki'> {
    return this.call('debounceUpdateLoki', update, uniqueField);
  }

  /** Works only if the store runs in the page, because a collection can't be sent to a worker. */
  upsertCollection(
    collection: Collection,
    idField: IdField,
    record: Row,
  ): Result<'upsertCollection'> {
    return this.call('upsertCollection', collection, idField, record);
  }

  /**
   * The store waits up to a minute for its database, and the worker takes no other request
   * meanwhile. Request the opening of the database before calling this or removeRows().
   */
  upsert(info: LokiInfo, unique: IdField): Result<'upsert'> {
    return this.call('upsert', info, unique);
  }

  removeRows(
    collectionName: CollectionName,
    masterDb: boolean,
    unique: IdField,
    ids: unknown[],
  ): Result<'removeRows'> {
    return this.call('removeRows', collectionName, masterDb, unique, ids);
  }

  updateLoki(info: LokiInfo, unique: IdField[], doClean?: boolean): Result<'updateLoki'> {
    return this.call('updateLoki', info, unique, doClean);
  }

  nukeCollections(): Result<'nukeCollections'> {
    return this.call('nukeCollections');
  }

  mergeCollection(
    data: Row[],
    collectionName: CollectionName,
    unique: IdField[],
  ): Result<'mergeCollection'> {
    return this.call('mergeCollection', data, collectionName, unique);
  }

  /**
   * In the page, an omitted `unique` or `stripNested` arrives as undefined, so the store's
   * defaults of [] and false apply.
   */
  getCollectionData(
    collectionName: CollectionName,
    masterDb: boolean,
    unique?: IdField[],
    stripNested?: boolean,
  ): Result<'getCollectionData'> {
    return this.call('getCollectionData', collectionName, masterDb, unique, stripNested);
  }

  /**
   * `id` is the row's `$loki` number; getCollectionRowPk() searches by the value of a key field
   * instead.
   */
  getCollectionRow(
    collectionName: CollectionName,
    masterDb: boolean,
    unique: IdField[],
    id: number,
  ): Result<'getCollectionRow'> {
    return this.call('getCollectionRow', collectionName, masterDb, unique, id);
  }

  getCollectionRowPk(
    collectionName: CollectionName,
    masterDb: boolean,
    unique: IdField,
    key: unknown,
  ): Result<'getCollectionRowPk'> {
    return this.call('getCollectionRowPk', collectionName, masterDb, unique, key);
  }
}
