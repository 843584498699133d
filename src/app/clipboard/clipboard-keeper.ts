import { BehaviorSubject } from 'rxjs';
import type { draftStorage } from '../core/draft-storage';
import { type StorageService, unsaved } from '../core/storage.service';
import { sleep } from '../core/timing';
import type { IClipboardSession, SessionEntityBean } from '../plan/session-plan';
import type { ClipboardServer } from './clipboard-server';
import * as rules from './clipboard-state';
import type { Edit, LocalClipboard, SyncData } from './clipboard-state';

/** Services and callbacks that a keeper needs. */
export interface ClipboardDeps {
  server: Pick<ClipboardServer, 'open' | 'end'> & {
    currentId: () => ReturnType<ClipboardServer['currentId']>;
    /** Saves a record as the user's clipboard if `isCurrent`, otherwise as a plan. */
    save: (record: IClipboardSession, isCurrent: boolean) => ReturnType<ClipboardServer['save']>;
  };
  storage: Pick<StorageService, 'updateItem' | 'removeItem'>;
  draftStorage: Pick<typeof draftStorage, 'write' | 'all' | 'forget'>;
  /** Runs a task when no other tab of the browser is running one with the same name. */
  withTabLock: <T>(name: string, work: () => Promise<T>) => Promise<T>;
  onRefused: () => void;
  /** Called with the new id when the user's clipboard has changed; 0 if there is none now. */
  onCurrent: (id: number) => void;
  /** Called when the first stored entries are available. */
  onLoaded: () => void;
  /** Called with the clipboard as the server has just saved it. */
  onSaved: (stored: SessionEntityBean) => void;
  /** Called with the id of a clipboard that was put away and is now an ordinary plan. */
  onPlan: (id: number) => void;
}

type Change = (data: SyncData) => SyncData;

/** A change that the device's store doesn't have yet. */
interface UnstoredChange {
  change: Change;
  /**
   * Identifies a user's change, so that the store applies it only once, even if it is repeated
   * after a reload.
   */
  name?: string;
}

/** Delay before the next attempt after a failed sync; ms. */
const RETRY_DELAY_MS = 10_000;
/** How long signing out waits for the last save; ms. */
const TIMEOUT_MS = 5000;
/** Value of `base` if the server's clipboard was loaded before the device's store could be read. */
const STORE_NOT_READ = -1;
/** Number of recent changes whose names are remembered, so that none is applied twice. */
const MAX_NAMES = 50;

/**
 * Keeps one user's clipboard in sync with the server, following the states in `clipboard-state.ts`.
 * Sends one request at a time. Each user gets a new keeper, so that a late answer can't reach
 * another user's clipboard.
 */
export class ClipboardKeeper {
  readonly clipboard = new BehaviorSubject<IClipboardSession | undefined>(undefined);
  readonly saving = new BehaviorSubject<boolean | undefined>(undefined);
  /** Whether the user may have a clipboard on the server that was never loaded on this device. */
  readonly isUnread = new BehaviorSubject(false);

  private data = rules.noData();
  /** Identifies the state of the device's store, whichever tab wrote it. */
  private version = 0;
  /** The version in the device's store that `data` is based on. */
  private base: number | undefined;
  private writing: Promise<unknown> = Promise.resolve();
  private pendingWrites = 0;
  /** Changes not stored yet; more than one only if the store has failed. */
  private unstored: UnstoredChange[] = [];
  /** Names of all changes in `data`. */
  private readonly included = new Set<string>();
  private running: Promise<boolean> | undefined;
  private retry: ReturnType<typeof setTimeout> | undefined;
  /** Clipboard id in the latest user record. */
  private idInUserRecord: number | undefined;
  private hasAskedServer = false;
  private hasLoaded = false;
  private isStopped = false;

  constructor(
    readonly owner: string,
    private readonly deps: ClipboardDeps,
  ) {
    if (owner) void this.restore();
  }

  private async restore(): Promise<void> {
    this.restoreCopy();
    void this.apply((data) => data);
    // The store may lack changes made just before the page closed.
    for (const { place: editName, text } of this.deps.draftStorage.all(this.key)) {
      const edit: Edit = JSON.parse(text);
      if (!this.included.has(editName)) void this.carryOut(edit, editName);
      else this.unstored.push({ change: (data) => rules.carryOut(data, edit), name: editName });
    }
    await this.writing;
    if (!rules.mayHaveUnsavedChanges(this.data)) return;
    // Report the entries now, because after an interrupted save the server can't be asked for a
    // while.
    this.notifyLoaded();
    void this.sync();
  }

  private get key(): string {
    return unsaved(`clipboard ${this.owner}`);
  }

  // --- Changes --------------------------------------------------------------------------------

  /**
   * Applies a user's change at once and sends it to the server. Resolves to whether the server has
   * everything now.
   */
  do(...edit: Edit): Promise<boolean> {
    this.note(edit);
    return this.saveAll();
  }

  /** Sends all changes that the server lacks. Resolves to whether it has everything now. */
  saveAll(): Promise<boolean> {
    // The user has seen the clipboard and may have closed it, so `onLoaded` must not show it again.
    this.hasLoaded = true;
    return this.sync();
  }

  /**
   * Applies a user's change and stores it on the device. It is sent to the server with the next
   * save.
   */
  note(edit: Edit): void {
    const name = String(Math.random());
    if (this.owner) this.deps.draftStorage.write(this.key, name, JSON.stringify(edit));
    void this.carryOut(edit, name);
  }

  private carryOut(edit: Edit, name: string): Promise<SyncData> {
    return this.apply((data) => rules.carryOut(data, edit), name);
  }

  private async apply(change: Change, name?: string): Promise<SyncData> {
    if (name) this.included.add(name);
    const before = this.data;
    const after = change(before);
    this.setData(after, after === before ? this.version : Math.random());
    // After a sign-out, nothing that the server has may stay on the device.
    const isKnown = !rules.mayHaveUnsavedChanges(before) && !rules.mayHaveUnsavedChanges(after);
    if (!this.owner || (this.isStopped && isKnown)) return after;
    const written = this.version;
    this.pendingWrites++;
    const writing = this.writing.then(async () => {
      this.unstored.push({ change, name });
      const stored = await this.deps.storage.updateItem<Stored>(this.key, (old) => {
        const names = namesWith(this.unstored, old);
        // Another tab or an earlier session may have written to the store, so apply the changes to
        // its version.
        if (!old || this.isOutdated(old)) return { kept: after, version: written, names };
        const changed = applyUnstored(this.unstored, old);
        const isSame = changed === old.kept;
        return { kept: changed, version: isSame ? old.version : Math.random(), names };
      });
      this.pendingWrites--;
      if (!stored) {
        // After a new sign-in, the copy belongs to another keeper.
        if (!this.isStopped) this.saveCopy();
        return after;
      }
      this.deps.draftStorage.forget(this.copyKey, COPY);
      this.forgetStoredEdits();
      if (!this.pendingWrites && stored.version !== this.version)
        this.setData(stored.kept, stored.version);
      if ([written, this.version].includes(stored.version)) this.base = stored.version;
      return stored.kept;
    });
    this.writing = writing;
    return writing;
  }

  /** Whether this page has a newer version than the device's store. */
  private isOutdated({ kept: data, version }: Stored): boolean {
    return this.base === STORE_NOT_READ
      ? !rules.mayHaveUnsavedChanges(data)
      : version === this.base;
  }

  /**
   * Keeps a copy in `draftStorage` while the device's store refuses changes, because the page may
   * be reloaded. The store's older version would then repeat changes that the server already has.
   */
  private saveCopy(): void {
    const { data, version, base } = this;
    const editNames = this.deps.draftStorage.all(this.key).map(({ place: editName }) => editName);
    const names = editNames.filter((name) => this.included.has(name));
    const text = JSON.stringify({ kept: data, version, names, base } satisfies Copy);
    this.deps.draftStorage.write(this.copyKey, COPY, text);
  }

  /** Restores the copy that an earlier page has saved. */
  private restoreCopy(): void {
    const [copy] = this.deps.draftStorage.all(this.copyKey);
    if (!copy) return;
    const { kept: data, version, names = [], base }: Copy = JSON.parse(copy.text);
    this.setData(data, version);
    this.base = base;
    for (const name of names) this.included.add(name);
  }

  private get copyKey(): string {
    return `copy of ${this.key}`;
  }

  /** Deletes the emergency copies of changes that are safely stored now. */
  private forgetStoredEdits(): void {
    for (const { name } of this.unstored.splice(0)) {
      if (name) this.deps.draftStorage.forget(this.key, name);
    }
  }

  private setData(data: SyncData, version: number): void {
    const isNew = data.present !== this.data.present;
    const remainingKeys = new Set([data.present, ...data.away].map(({ key }) => key));
    const plans = this.data.away.filter(
      (one) => !remainingKeys.has(one.key) && rules.isStored(one),
    );
    Object.assign(this, { data, version });
    if (this.isStopped) return;
    if (isNew) this.clipboard.next(data.present.record);
    for (const { record } of plans) this.deps.onPlan(record.sessionEntityId);
  }

  /**
   * Deletes the stored clipboard if the server has everything. Otherwise it stays for its owner's
   * next sign-in.
   */
  private async forget(): Promise<void> {
    if (rules.mayHaveUnsavedChanges(this.data) || this.data.present.renamed) return;
    this.deps.draftStorage.forget(this.copyKey, COPY);
    await this.deps.storage.removeItem(this.key);
  }

  // --- The user -------------------------------------------------------------------------------

  /** Switches to the clipboard named in the user record. */
  follow(id: number | null): void {
    // The user may have just signed in again, so don't wait for the next retry.
    if (rules.mayHaveUnsavedChanges(this.data)) void this.sync();
    if (id === null || id === this.idInUserRecord || !this.owner) return;
    this.idInUserRecord = id;
    void this.writing.then(() => {
      if (id || rules.isStored(this.data.present)) this.refresh();
    });
  }

  /** Loads the server's current version. */
  refresh(): void {
    if (!this.owner) return;
    void this.apply(rules.requestRefresh);
    void this.sync();
  }

  /**
   * Tries to save the last changes before the user is signed out; waits at most `TIMEOUT_MS` ms.
   */
  async finish(): Promise<void> {
    await Promise.race([
      rules.mayHaveUnsavedChanges(this.data) ? this.sync() : this.writing,
      sleep(TIMEOUT_MS),
    ]);
    this.stop();
    await this.forget();
  }

  stop(): void {
    this.isStopped = true;
    clearTimeout(this.retry);
  }

  // --- The server -----------------------------------------------------------------------------

  private sync(): Promise<boolean> {
    if (!this.owner) return Promise.resolve(false);
    this.running ??= this.deps.withTabLock(this.key, () => this.syncAll());
    return this.running;
  }

  private async syncAll(): Promise<boolean> {
    clearTimeout(this.retry);
    try {
      // Another tab may have changed the stored clipboard, and the clock may have been set back.
      await this.apply((data) => rules.correctTimes(data, Date.now()));
      while (!this.isStopped) {
        while (this.pendingWrites) await this.writing;
        const state = rules.stateOf(this.data, Date.now());
        if (state === 'synced') {
          this.forgetStoredEdits();
          return true;
        }
        this.saving.next(rules.mayHaveUnsavedChanges(this.data));
        if (!(await this.takeNextStep(state))) return false;
      }
      return false;
    } finally {
      this.running = undefined;
      this.saving.next(false);
      this.isUnread.next(!!this.data.present.isUnseen);
      if (rules.mayHaveUnsavedChanges(this.data) && !this.isStopped)
        this.retry = setTimeout(() => void this.sync(), RETRY_DELAY_MS);
    }
  }

  /** Takes the next step for a state. Resolves to false if the sync has to be continued later. */
  private async takeNextStep(state: rules.ClipboardState): Promise<boolean> {
    switch (state) {
      case 'outdated':
        return this.loadCurrent();
      case 'ending':
        return this.end();
      case 'unsaved':
        return this.save(this.data.present, true);
      default:
        return false;
    }
  }

  private async loadCurrent(): Promise<boolean> {
    const { server } = this.deps;
    const { idInUserRecord } = this;
    const { present, ticket } = this.data;
    // To show the clipboard quickly, rely on the user record the first time, unless this device has
    // newer data.
    const isBlank = !ticket && !rules.isStored(present) && !rules.mayHaveUnsavedChanges(this.data);
    const isFirst = !this.hasAskedServer && !!idInUserRecord && isBlank;
    const reportedId = isFirst ? idInUserRecord : await server.currentId();
    if (reportedId === undefined) return false;
    const id = reportedId ?? Math.max(0, present.record.sessionEntityId);
    if (!(await this.mergeLastVersion(id))) return false;
    const stored = id ? await server.open(id) : undefined;
    if (stored === 'refused') return this.refuse(ticket);
    if (id && !stored) return false;
    const now = isFirst ? 0 : Date.now();
    this.hasAskedServer = true;
    this.base ??= STORE_NOT_READ;
    await this.answer(ticket, (data) => rules.heard(data, id, stored, now));
    // Look again if the user record has named another clipboard meanwhile.
    if (idInUserRecord !== this.idInUserRecord) await this.apply(rules.requestRefresh);
    else this.notifyCurrent();
    this.notifyLoaded();
    return true;
  }

  /**
   * Reads the displayed clipboard again if its last save got no answer and the server now has
   * another one: the save may have arrived before that. Resolves to false if it can't be read.
   */
  private async mergeLastVersion(current: number): Promise<boolean> {
    const { present, ticket, doubtUntil } = this.data;
    const { sessionEntityId: id } = present.record;
    if (!doubtUntil || id <= 0 || id === current) return true;
    const stored = await this.deps.server.open(id);
    if (stored === 'refused') return this.refuse(ticket);
    if (stored) await this.answer(ticket, (data) => rules.lastSeen(data, stored));
    return !!stored;
  }

  private notifyLoaded(): void {
    if (this.hasLoaded || this.isStopped || !this.data.present.record.sessionPractices.length)
      return;
    this.hasLoaded = true;
    this.deps.onLoaded();
  }

  /**
   * Saves the oldest clipboard that was put away, then ends it on the server, where it stays as a
   * plan.
   */
  private async end(): Promise<boolean> {
    await this.apply(rules.tidy);
    const [local] = this.data.away;
    if (!local) return true;
    const { current, ticket } = this.data;
    const { sessionEntityId: id } = local.record;
    if (!rules.hasUnsavedChanges(local)) {
      const isEnded = await this.write(() => this.deps.server.end(), rules.ended);
      if (isEnded) this.notifyCurrent(0);
      return isEnded;
    }
    if (id <= 0 || id === current) return this.save(local, id === current || !current);
    const stored = await this.deps.server.open(id);
    if (stored === 'refused') return this.refuse(ticket);
    if (!stored) return false;
    await this.answer(ticket, (data) => rules.reopened(data, local.key, stored));
    const reopened = this.data.away.find(({ key }) => key === local.key);
    return !reopened || !rules.hasUnsavedChanges(reopened) || this.save(reopened, false);
  }

  private async save(local: LocalClipboard, isCurrent: boolean): Promise<boolean> {
    let savedRecord: SessionEntityBean | undefined;
    const isSaved = await this.write(
      () => this.deps.server.save(local.record, isCurrent),
      (data, now, stored) => {
        savedRecord = stored;
        return rules.saved(data, local, stored, isCurrent, now);
      },
    );
    // Report the id first, because folders recognise the clipboard by it.
    this.notifyCurrent();
    if (savedRecord && isCurrent && !this.isStopped) this.deps.onSaved(savedRecord);
    return isSaved;
  }

  /**
   * Sends a write request. The device remembers it until it is answered. Resolves to whether the
   * sync can go on.
   */
  private async write<T>(
    send: () => Promise<T | 'refused' | undefined>,
    answered: (data: SyncData, now: number, reply: T) => SyncData,
  ): Promise<boolean> {
    const ticket = Math.random();
    const { ticket: last } = await this.apply((data) => rules.sent(data, ticket, Date.now()));
    if (last !== ticket) return false;
    const reply = await send();
    if (reply === 'refused') {
      const { refusals } = this.data;
      await this.refuse(ticket, { doubtUntil: 0 });
      if (refusals === 1 && !this.isStopped) this.deps.onRefused();
      // Go on after the first refusal: the clipboard may have become a plan on another device,
      // which the next request will show.
      return !refusals;
    }
    if (reply === undefined) {
      await this.answer(ticket, (data) => rules.missed(data, Date.now()));
      return false;
    }
    await this.answer(ticket, (data) => answered(data, Date.now(), reply as T));
    return true;
  }

  /**
   * Applies a server's answer. If another tab has sent a request meanwhile, asks the server again
   * instead.
   */
  private answer(ticket: number, change: Change): Promise<SyncData> {
    return this.apply((data) =>
      data.ticket === ticket ? change(data) : rules.requestRefresh(data),
    );
  }

  private async refuse(ticket: number, settled: Partial<SyncData> = {}): Promise<false> {
    await this.answer(ticket, (data) => rules.refused({ ...data, ...settled }, Date.now()));
    return false;
  }

  /**
   * Reports the id of the user's clipboard if it has changed. 0 means none, which is certain only
   * after ending one.
   */
  private notifyCurrent(id = this.data.present.record.sessionEntityId || -1): void {
    if (id < 0 || id === this.idInUserRecord || this.isStopped) return;
    this.idInUserRecord = id;
    this.deps.onCurrent(id);
  }
}

interface Stored {
  kept: SyncData;
  version: number;
  /** Names of the latest changes that `data` includes. */
  names?: string[];
}

/** The clipboard of a page that could not store it; `base` is the version in the store. */
interface Copy extends Stored {
  base?: number;
}

const COPY = 'copy';

function applyUnstored(
  changes: readonly UnstoredChange[],
  { kept: data, names = [] }: Stored,
): SyncData {
  const isNew = ({ name }: UnstoredChange) => !name || !names.includes(name);
  return changes.filter(isNew).reduce((state, { change }) => change(state), data);
}

function namesWith(changes: readonly UnstoredChange[], old?: Stored): string[] {
  const names = changes.flatMap(({ name }) => name ?? []);
  return [...new Set([...(old?.names ?? []), ...names])].slice(-MAX_NAMES);
}
