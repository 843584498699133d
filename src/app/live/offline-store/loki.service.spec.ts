/*
 * Tests the store directly, then through the adapter with and without a worker. Most tests write
 * to one collection of the master database by way of calls() and compare short 'uuid:text' strings
 * from stored(). Each test has a new store, and remove() after it closes and deletes the
 * databases, so that rows saved by one test don't reach the next.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { Row } from './collection';
import { LokiWorkerAdapterService } from './loki-worker-adapter.service';
import { LokiService } from './loki.service';
import { answerRequest, type StoreRequest } from './store-requests';

let store: LokiService;

beforeEach(() => {
  vi.spyOn(console, 'log').mockReturnValue();
  store = new LokiService();
});

afterEach(async () => {
  // The empty club list is enough where the browser can list its databases, since remove() then
  // finds them by name.
  await store.remove([]);
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const calls = (lokiModel: Row | Row[]) =>
  ({ collectionName: 'persistedWs', lokiModel, masterDb: true }) as const;
const stored = (from = store) =>
  from.getCollectionData('persistedWs', true).map(({ uuid, text }) => `${uuid}:${text}`);

it('keeps rows after a restart only if the user is remembered', async () => {
  // Reading before a database is opened gives an empty list and no error.
  expect(store.getCollectionData('persistedWs', true)).toEqual([]);
  expect(await store.initMasterDB(true)).toBe('Master Database loaded with true');
  await store.upsert(calls({ uuid: 'a', text: 'kept' }), 'uuid');
  // Closing writes the row straight away; the autosave would have come only two seconds after the
  // change.
  await store.closeDatabases();
  const next = new LokiService();
  await next.initMasterDB(true);
  expect(stored(next)).toEqual(['a:kept']);
  await next.closeDatabases();
  const passing = new LokiService();
  expect(await passing.initMasterDB(false)).toBe('Master Database SHORTCUT with false');
  // The row 'a' is still in IndexedDB, but a store that doesn't remember the user never reads it.
  expect(stored(passing)).toEqual([]);
});

it("opens a club's database once, and again on request", async () => {
  const states: boolean[] = [];
  store.clubIsLoaded.subscribe((loaded) => states.push(loaded));
  await store.loadClubDataBase('hc1');
  expect(await store.loadClubDataBase('hc1')).toBe('Club hc1 database loaded');
  expect(await store.loadClubDataBase('logoutClub')).toBe('Club logoutClub database loaded');
  // Neither the second call for hc1 nor the one for logoutClub opens anything, so the state
  // changes just once.
  expect(states).toEqual([false, true]);
  await store.loadClubDataBase('hc1', true);
  expect(states).toEqual([false, true, false, true]);
});

describe('with an open master database', () => {
  // Raises the loaded flag that upsert() and removeRows() wait for. With false, nothing is read
  // from or saved to IndexedDB.
  beforeEach(async () => void (await store.initMasterDB(false)));

  it('stores the first of several rows with the same key, in place of the old one', async () => {
    await store.upsert(calls({ uuid: 'a', text: 'old' }), 'uuid');
    const rows = [
      { uuid: 'a', text: 'first' },
      { uuid: 'a', text: 'second' },
      { uuid: 'b', text: 'new' },
    ];
    await store.upsert(calls(rows), 'uuid');
    // Of the three rows two share the key 'a': 'first' replaces 'old', and 'second' is dropped.
    expect(stored()).toEqual(['a:first', 'b:new']);
  });

  it('merges a single row into the stored one', async () => {
    await store.upsert(calls({ uuid: 'a', text: 'old', more: 1 }), 'uuid');
    const [row] =
      (await store.upsert(calls({ uuid: 'a', text: 'new', silent: true }), 'uuid')) ?? [];
    // `more` is missing from the update and survives from the stored row, unlike when a list is
    // written.
    expect(row).toMatchObject({ uuid: 'a', text: 'new', more: 1 });
    expect(row).not.toHaveProperty('silent');
  });

  it('removes rows by their keys', async () => {
    await store.upsert(calls([{ uuid: 'a' }, { uuid: 'b' }, { uuid: 'c' }]), 'uuid');
    // The empty and undefined keys are skipped and the repeated 'a' counts once, so just b
    // remains.
    const left = await store.removeRows('persistedWs', true, 'uuid', [
      'a',
      '',
      'a',
      undefined,
      'c',
    ]);
    expect(left?.map(({ uuid }) => uuid)).toEqual(['b']);
  });

  it('writes several quick updates together, with the latest version of each row', async () => {
    // Only the timeouts are faked; the promises that the store awaits run as usual.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const write = vi.spyOn(store, 'updateLoki');
    store.debounceUpdateLoki(calls({ uuid: 'a', text: 'first' }), 'uuid');
    vi.advanceTimersByTime(999);
    store.debounceUpdateLoki(calls({ uuid: 'a', text: 'second' }), 'uuid');
    store.debounceUpdateLoki(calls([{ uuid: 'b', text: 'b' }]), 'uuid');
    // 1998 ms have passed since the first update, but only 999 since the last, which restarted the
    // pause.
    vi.advanceTimersByTime(999);
    expect(write).not.toHaveBeenCalled();
    vi.advanceTimersByTime(1);
    // The timer merely starts the write, so its promise has to be awaited before the rows are
    // read.
    await Promise.all(write.mock.results.map(({ value }) => value));
    expect(write).toHaveBeenCalledOnce();
    expect(stored()).toEqual(['a:second', 'b:b']);
  });
});

/** Runs the store like the real worker, one request at a time. */
class FakeWorker extends EventTarget {
  static asked = 0;
  private busy = false;
  onmessage: (event: { data: unknown }) => void = () => undefined;

  postMessage(request: StoreRequest): void {
    // Fails the test if the adapter sends a request before the last one was answered.
    expect(this.busy).toBe(false);
    this.busy = true;
    FakeWorker.asked++;
    // structuredClone copies the request as a real postMessage would, and throws for values that
    // can't be sent.
    void answerRequest(store, structuredClone(request)).then((data) => {
      // Must precede onmessage, because the adapter may post the next waiting request from inside
      // that handler.
      this.busy = false;
      this.onmessage({ data });
    });
  }
}

// Five requests reach the worker: opening, upsert, two reads and remove. In the page, none do.
it.each([
  { where: 'in a worker', Worker: FakeWorker, asked: 5 },
  { where: 'in the page', Worker: undefined, asked: 0 },
])('answers requests with the store $where', async ({ where, Worker, asked }) => {
  FakeWorker.asked = 0;
  // An undefined Worker makes the adapter's constructor fail over to the store in the page. The
  // stub is needed only while the constructor runs.
  vi.stubGlobal('Worker', Worker);
  const adapter = new LokiWorkerAdapterService();
  vi.unstubAllGlobals();
  const loaded: boolean[] = [];
  adapter.isLoaded.subscribe((state) => loaded.push(state));
  await adapter.initMasterDB(true);
  await adapter.upsert(calls([{ uuid: 'a', text: where }, { uuid: 'b' }]), 'uuid');
  // Both reads start without waiting for each other, so the second one has to queue for the
  // worker.
  const rows = ['a', 'b'].map((key) =>
    adapter.getCollectionRowPk('persistedWs', true, 'uuid', key),
  );
  expect(await Promise.all(rows)).toMatchObject([{ uuid: 'a', text: where }, { uuid: 'b' }]);
  await adapter.remove([]);
  expect(loaded).toEqual([false, true, false]);
  expect(FakeWorker.asked).toBe(asked);
});
