import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { chance } from '../core/testing/chance';
import { type IClipboardSession, SessionPracticeBean } from '../plan/session-plan';
import { idsOf } from './clipboard-entries';
import { ClipboardKeeper, type ClipboardDeps } from './clipboard-keeper';

/*
 * Random test: coaches add, remove, sort and rename, put the clipboard away, reload, sign out and
 * use two devices and several tabs, sometimes just before the page closes. A third of the requests
 * fail, are slow, or are carried out without an answer. ROUNDS=1000 runs it for long. A failure
 * names its round; ROUND=7 runs only that one.
 */
const ROUNDS = Number(process.env['ROUNDS'] ?? 60);
const ONLY = process.env['ROUND'];

/** Stores plans like the main server. */
class PlanServer {
  readonly plans = new Map<number, IClipboardSession>();
  current = 0;
  private lastId = 100;

  open(id: number): IClipboardSession | 'refused' {
    return structuredClone(this.plans.get(id)) ?? 'refused';
  }

  save(sent: IClipboardSession, isCurrent: boolean): IClipboardSession | 'refused' {
    const isNew = sent.sessionEntityId <= 0;
    const id = isNew ? ++this.lastId : sent.sessionEntityId;
    const old = this.plans.get(id)?.sessionPractices ?? [];
    if (!isNew && !this.plans.has(id)) return 'refused';
    const isOld = ({ sessionPracticeId: own }: SessionPracticeBean) =>
      old.some(({ sessionPracticeId }) => sessionPracticeId === own);
    const kept = sent.sessionPractices
      .filter((entry) => !entry.deleted && (entry.sessionPracticeId <= 0 || isOld(entry)))
      .sort((a, b) => a.orderIndex - b.orderIndex);
    const others = old.filter(
      ({ sessionPracticeId: own }) =>
        !sent.sessionPractices.some(({ sessionPracticeId }) => sessionPracticeId === own),
    );
    const sessionPractices = [...kept, ...others].map((entry, orderIndex) => {
      const sessionPracticeId =
        entry.sessionPracticeId > 0 ? entry.sessionPracticeId : ++this.lastId;
      return { ...entry, orderIndex, sessionPracticeId, modified: false };
    });
    this.plans.set(id, { ...sent, sessionEntityId: id, sessionPractices });
    if (isCurrent) this.current = id;
    return this.open(id);
  }

  end(): true {
    if (!this.plans.get(this.current)?.sessionPractices.length) this.plans.delete(this.current);
    this.current = 0;
    return true;
  }
}

class World {
  readonly server = new PlanServer();
  isCalm = false;
  private refusals = 0;
  constructor(readonly random: () => number) {}

  pick<T>(list: readonly T[]): T {
    return list[Math.floor(this.random() * list.length)];
  }

  /** Simulates a request. Its answer may be late or missing, whatever the server did. */
  call<T>(page: Page, work: () => T, mayRefuse: boolean): Promise<T | 'refused' | undefined> {
    const fate = this.isCalm ? 1 : this.random();
    const quick = 20 + this.random() * 400;
    const slow = 2000 + this.random() * 20_000;
    return new Promise((resolve) => {
      const answer = (reply: T | 'refused' | undefined) => page.isOpen && resolve(reply);
      if (fate < 0.1) setTimeout(() => answer(undefined), quick);
      else if (fate < 0.17) {
        // The connection breaks, but the server still carries out the request.
        const done = this.random() < 0.5 ? quick : slow;
        setTimeout(work, done);
        setTimeout(() => answer(undefined), Math.max(quick, done - 8000 * this.random()));
      } else if (fate < 0.22 && mayRefuse && this.refusals < 3) {
        this.refusals++;
        setTimeout(() => answer('refused'), quick);
      } else {
        this.refusals = 0;
        const delay = fate < 0.35 ? slow : quick;
        setTimeout(() => answer(structuredClone(work())), delay);
      }
    });
  }
}

/** A page of the app in a browser, until it is reloaded or closed. */
interface Page {
  isOpen: boolean;
  closed: Promise<void>;
  close: () => void;
  /**
   * What the store does just before the page closes: "busy" doesn't write the change, "silent"
   * writes it but never answers.
   */
  store?: 'busy' | 'silent';
  keeper: ClipboardKeeper;
}

/** A browser with its store. */
class Device {
  readonly items = new Map<string, unknown>();
  private readonly words = new Map<string, string>();
  private readonly locks = new Map<string, Promise<unknown>>();
  readonly tabs: Page[] = [];
  /** Whether another page blocks the store. */
  isBlocked = false;

  constructor(
    readonly world: World,
    tabs: number,
  ) {
    for (let tab = 0; tab < tabs; tab++) this.open(tab);
  }

  /** Blocks the store, or lets it answer again. */
  block(isBlocked: boolean): void {
    if (this.isBlocked && !isBlocked) for (const { keeper } of this.tabs) keeper.refresh();
    this.isBlocked = isBlocked;
  }

  open(tab: number): Page {
    this.tabs[tab]?.close();
    const page = { isOpen: true } as Page;
    page.closed = new Promise((resolve) => {
      page.close = () => {
        page.isOpen = false;
        resolve();
      };
    });
    this.tabs[tab] = page;
    this.signIn(page);
    return page;
  }

  signIn(page: Page): void {
    const { server } = this.world;
    const call = <T>(work: () => T, mayRefuse = false) => this.world.call(page, work, mayRefuse);
    const deps: ClipboardDeps = {
      server: {
        currentId: () => call(() => server.current) as Promise<number | undefined>,
        open: (id) => call(() => server.open(id), true) as never,
        save: (record, isCurrent) => {
          const sent = structuredClone(record);
          return call(() => server.save(sent, isCurrent), true) as never;
        },
        end: () => call(() => server.end()) as never,
      },
      storage: {
        updateItem: async <T>(key: string, change: (old: T | undefined) => T) => {
          const gone = new Promise<never>(() => undefined);
          if (!page.isOpen || page.store === 'busy') return gone;
          if (this.isBlocked) return undefined;
          const changed = structuredClone(change(structuredClone(this.items.get(key)) as T));
          this.items.set(key, changed);
          return page.store === 'silent' ? gone : structuredClone(changed);
        },
        removeItem: async (key) => void (page.isOpen && this.items.delete(key)),
      },
      draftStorage: {
        write: (owner, editName, text) => void this.words.set(owner + editName, text),
        all: (owner) =>
          [...this.words]
            .filter(([key]) => key.startsWith(owner))
            .map(([key, text]) => ({ place: key.slice(owner.length), text, since: 0 })),
        forget: (owner, editName) => void this.words.delete(owner + editName!),
      },
      withTabLock: (name, work) => this.withTabLock(page, name, work),
      onRefused: () => undefined,
      onCurrent: () => undefined,
      onLoaded: () => undefined,
      onSaved: () => undefined,
      onPlan: () => undefined,
    };
    page.keeper = new ClipboardKeeper('41', deps);
    page.keeper.follow(server.current);
  }

  /** Works like the browser's locks; a closed page releases its lock. */
  private async withTabLock<T>(page: Page, name: string, work: () => Promise<T>): Promise<T> {
    const before = this.locks.get(name);
    const wait = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));
    let free = () => {};
    this.locks.set(
      name,
      Promise.race([new Promise<void>((resolve) => (free = resolve)), page.closed]),
    );
    await Promise.race([before, wait(10_000)]);
    return work().finally(free);
  }
}

const rowsOf = (entries: readonly SessionPracticeBean[]) =>
  entries.filter(({ deleted }) => !deleted).map(({ row }) => row);

/** What the coach expects to find at the end. */
interface Wish {
  present: number[];
  title: string | undefined;
  plans: number[][];
  /** Whether entries were sorted while some were not displayed; then any order is accepted. */
  isLoose: boolean;
}

function act(world: World, { keeper }: Page, wish: Wish, isPatient: boolean): void {
  const shown = (keeper.clipboard.value?.sessionPractices ?? []).filter((one) => !one.deleted);
  const what = world.random();
  if (what < 0.45 || !shown.length) {
    const row = world.random();
    const practiceVariant = { practiceVariantId: world.pick([1, 2, 3]) };
    const content = { row, practiceVariant, modified: true };
    const entry = Object.assign(new SessionPracticeBean(), content);
    void keeper.do('pick', entry, { authorId: 41, sportCodeId: 1001 });
    wish.present.push(row);
  } else if (what < 0.6 && (isPatient || shown.length > 1)) {
    const entry = world.pick(shown);
    void keeper.do('takeOut', idsOf(entry));
    wish.present = wish.present.filter((row) => row !== entry.row);
    if (!isPatient) wish.plans = wish.plans.map((plan) => plan.filter((row) => row !== entry.row));
  } else if (what < 0.75) {
    const list = [...shown].sort(() => world.random() - 0.5);
    void keeper.do('arrange', list.map(idsOf));
    const rows = list.map(({ row }) => row!).filter((row) => wish.present.includes(row));
    const others = wish.present.filter((row) => !rows.includes(row));
    wish.present = [...rows, ...others];
    wish.isLoose ||= others.length > 0;
  } else if (what < 0.9) {
    const title = `T${Math.floor(world.random() * 1000)}`;
    void keeper.do('rename', title);
    wish.title = title;
  } else if (isPatient) {
    void keeper.do('putAway');
    wish.plans.push(wish.present);
    Object.assign(wish, { present: [], title: undefined });
  }
}

const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

/** Waits until every page is up to date. */
async function settle(devices: readonly Device[]): Promise<void> {
  await pass(120_000);
  for (const { keeper } of devices.flatMap(({ tabs }) => tabs)) {
    keeper.refresh();
    await pass(20_000);
  }
}

/** Performs a dozen random actions, then compares the result with what the coach expects. */
async function play(
  round: number,
  devices: number,
  tabs: number,
  isPatient: boolean,
  isBlocked: boolean,
): Promise<void> {
  const world = new World(chance(round));
  const wish: Wish = { present: [], title: undefined, plans: [], isLoose: false };
  const all = Array.from({ length: devices }, () => new Device(world, tabs));
  let device = all[0];
  if (!isPatient) {
    // Begin with one clipboard on all devices, because devices that each begin one at the same time
    // can't know of each other.
    world.isCalm = true;
    act(world, device.tabs[0], wish, isPatient);
    await settle(all);
    world.isCalm = false;
  }
  for (let step = 0; step < 12; step++) {
    const tab = Math.floor(world.random() * tabs);
    if (world.random() < 0.1) vi.setSystemTime(Date.now() - 5 * 3_600_000 * world.random());
    if (isBlocked && world.random() < 0.3) {
      // A page that has never read the store can't know what is unsaved there.
      world.isCalm = isPatient;
      if (isPatient) await settle(all);
      device.block(!device.isBlocked);
      if (isPatient) await settle(all);
      world.isCalm = false;
    }
    const what = world.random();
    if (what < 0.15) device.open(tab);
    else if (what < 0.25 && tabs === 1) {
      await Promise.race([device.tabs[tab].keeper.finish(), pass(6000)]);
      device.signIn(device.tabs[tab]);
    } else if (what < 0.35 && devices > 1) {
      // Patient coaches switch to another device only when everything is saved and loaded.
      world.isCalm = isPatient;
      if (isPatient) await settle(all);
      world.isCalm = false;
      device = world.pick(all);
    } else if (what < 0.5) {
      device.tabs[tab].store = world.pick(['busy', 'silent']);
      act(world, device.tabs[tab], wish, isPatient);
      await pass(1);
      device.open(tab);
    } else act(world, device.tabs[tab], wish, isPatient);
    await pass(world.random() < 0.7 ? world.random() * 3000 : world.random() * 40_000);
  }
  world.isCalm = true;
  for (const one of all) one.block(false);
  await settle(all);
  const { plans, current } = world.server;
  if (!isPatient) {
    // Coaches who act on outdated data can't expect a certain order, but each drill must exist
    // exactly once. They never put the clipboard away or empty it here: while another device is
    // saving, that may leave a drill in the plan as well.
    const storedRows = [...plans.values()].flatMap((plan) => rowsOf(plan.sessionPractices));
    const wanted = [...wish.present, ...wish.plans.flat()];
    const lost = wanted.filter((row) => !storedRows.includes(row));
    const doubled = storedRows.filter((row, index) => storedRows.indexOf(row) !== index);
    expect({ lost, doubled }, `round ${round}`).toEqual({ lost: [], doubled: [] });
    return;
  }
  const inOrder = (rows: (number | undefined)[]) => (wish.isLoose ? [...rows].sort() : rows);
  const shown = (record?: IClipboardSession | null) =>
    inOrder(rowsOf(record?.sessionPractices ?? []));
  const present = inOrder(wish.present);
  expect(
    {
      present: shown(plans.get(current)),
      plans: [...plans.values()].filter((plan) => plan !== plans.get(current)).map(shown),
      pages: all.flatMap((one) => one.tabs).map(({ keeper }) => shown(keeper.clipboard.value)),
      title: wish.title && present.length ? plans.get(current)?.title : wish.title,
    },
    `round ${round}`,
  ).toEqual({
    present,
    plans: wish.plans.filter((plan) => plan.length).map(inOrder),
    pages: Array.from({ length: devices * tabs }, () => present),
    title: wish.title,
  });
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('leaves nothing on the device if the user signs out while the clipboard loads', async () => {
  const world = new World(chance(1));
  world.isCalm = true;
  const device = new Device(world, 1);
  const [{ keeper }] = device.tabs;
  act(world, device.tabs[0], { present: [], title: undefined, plans: [], isLoose: false }, false);
  await settle([device]);
  expect(device.items.size).toBe(1);
  keeper.refresh();
  await pass(1);
  await Promise.all([keeper.finish(), pass(60_000)]);
  expect(device.items.size).toBe(0);
});

const rounds = ONLY ? [Number(ONLY)] : Array.from({ length: ROUNDS }, (_, index) => index);

it.each([
  { devices: 1, tabs: 1, isPatient: true },
  { devices: 1, tabs: 2, isPatient: true },
  { devices: 2, tabs: 1, isPatient: true },
  { devices: 2, tabs: 1, isPatient: false },
  { devices: 1, tabs: 1, isPatient: true, isBlocked: true },
  { devices: 1, tabs: 2, isPatient: false, isBlocked: true },
])(
  'the clipboard ends up as the coach left it: %j',
  { timeout: 600_000 },
  async ({ devices, tabs, isPatient, isBlocked = false }) => {
    for (const round of rounds) await play(round, devices, tabs, isPatient, isBlocked);
  },
);
