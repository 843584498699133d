import { BehaviorSubject } from 'rxjs';
import type { lastWords } from '../core/last-words';
import { pause } from '../core/pause';
import { type StorageService, unsaved } from '../core/storage.service';
import type { ClipboardServer } from './clipboard-server';
import * as clipboard from './clipboard-state';
import type { Deed, Held, Kept } from './clipboard-state';
import type { IClipboardSession, SessionEntityBean } from '../plan/session-plan';

/** What a keeper works with. */
export interface Surroundings {
  server: Pick<ClipboardServer, 'open' | 'end'> & {
    currentId: () => ReturnType<ClipboardServer['currentId']>;
    /** As the user's clipboard, or else as a plan. */
    save: (record: IClipboardSession, isCurrent: boolean) => ReturnType<ClipboardServer['save']>;
  };
  storage: Pick<StorageService, 'updateItem' | 'removeItem'>;
  lastWords: Pick<typeof lastWords, 'write' | 'all' | 'forget'>;
  /** Has the tabs of a browser do a work one after the other. */
  inTurn: <T>(name: string, work: () => Promise<T>) => Promise<T>;
  onRefused: () => void;
  /** The clipboard on the screen has an id of its own; 0 when the former one has become a plan. */
  onCurrent: (id: number) => void;
  /** The first stored entries are there. */
  onLoaded: () => void;
  /** The clipboard as the server has just taken it. */
  onSaved: (stored: SessionEntityBean) => void;
  /** What was put away is a plan among the others now. */
  onPlan: (id: number) => void;
}

type Change = (kept: Kept) => Kept;

/** A change on its way into the device's store. */
interface Step {
  change: Change;
  /** Of a deed: the store takes it once, also when it is brought again after a reload. */
  name?: string;
}

/** After an exchange that brought no answer; ms. */
const RETRY = 10_000;
/** How long signing out waits for the last save; ms. */
const PATIENCE = 5000;
/** So many of the last deeds are known by name, to be done once. */
const REMEMBERED = 50;

/**
 * Keeps one person's clipboard the same here and on the server: carries out what `clipboard-state.ts`
 * says. There is one exchange at a time. Made anew for each person, so that a late reply reaches nobody
 * else's clipboard.
 */
export class ClipboardKeeper {
  readonly clipboard = new BehaviorSubject<IClipboardSession | undefined>(undefined);
  readonly saving = new BehaviorSubject<boolean | undefined>(undefined);
  /** The server may hold a clipboard that has never come to this device. */
  readonly isUnread = new BehaviorSubject(false);

  private kept = clipboard.nothingKept();
  /** Tells one state of the device's store from the next, whichever tab wrote it. */
  private version = 0;
  private writing: Promise<unknown> = Promise.resolve();
  private writes = 0;
  /** More than one where the store has failed. */
  private unstored: Step[] = [];
  private running: Promise<boolean> | undefined;
  private retry: ReturnType<typeof setTimeout> | undefined;
  /** The clipboard that the user record named last. */
  private named: number | undefined;
  private hasLooked = false;
  private hasLoaded = false;
  private isOver = false;

  constructor(
    readonly owner: string,
    private readonly around: Surroundings,
  ) {
    if (owner) void this.recall();
  }

  private async recall(): Promise<void> {
    void this.apply((kept) => kept);
    // What was done just before the page ended, the store may not have.
    for (const { place, text } of this.around.lastWords.all(this.key)) {
      void this.carryOut(JSON.parse(text), place);
    }
    await this.writing;
    if (!clipboard.isOpen(this.kept)) return;
    // After a save that was cut off it may take a while until the server can be asked.
    this.tellLoaded();
    void this.sync();
  }

  private get key(): string {
    return unsaved(`clipboard ${this.owner}`);
  }

  // --- Changes --------------------------------------------------------------------------------

  /** Shows at once what the coach does and brings it to the server; true once that has it all. */
  do(...deed: Deed): Promise<boolean> {
    this.note(deed);
    return this.saveAll();
  }

  /** Brings to the server what it lacks; true once it has it all. */
  saveAll(): Promise<boolean> {
    // Whoever works with it knows that it is there, and may have closed it again.
    this.hasLoaded = true;
    return this.sync();
  }

  /** Shows what the coach does and keeps it on the device; the server hears of it with the next. */
  note(deed: Deed): void {
    const name = String(Math.random());
    if (this.owner) this.around.lastWords.write(this.key, name, JSON.stringify(deed));
    void this.carryOut(deed, name);
  }

  private carryOut(deed: Deed, name: string): Promise<Kept> {
    return this.apply((kept) => clipboard.carryOut(kept, deed), name);
  }

  private async apply(change: Change, name?: string): Promise<Kept> {
    const { kept: before, version } = this;
    const after = change(before);
    this.take(after, after === before ? version : Math.random());
    if (!this.owner) return after;
    const written = this.version;
    this.writes++;
    const writing = this.writing.then(async () => {
      this.unstored.push({ change, name });
      const stored = await this.around.storage.updateItem<Stored>(this.key, (old) => {
        const names = namesWith(this.unstored, old);
        // Another tab, or an earlier start, may have left more there.
        if (!old || old.version === version) return { kept: after, version: written, names };
        const changed = bring(this.unstored, old);
        const isSame = changed === old.kept;
        return { kept: changed, version: isSame ? old.version : Math.random(), names };
      });
      this.writes--;
      if (stored) this.settle();
      if (stored && !this.writes && stored.version !== this.version) {
        this.take(stored.kept, stored.version);
      }
      return stored?.kept ?? after;
    });
    this.writing = writing;
    const kept = await writing;
    if (this.isOver) await this.forget();
    return kept;
  }

  /** Nothing is lost any more with this page. */
  private settle(): void {
    for (const { name } of this.unstored.splice(0)) {
      if (name) this.around.lastWords.forget(this.key, name);
    }
  }

  private take(kept: Kept, version: number): void {
    const isNew = kept.present !== this.kept.present;
    const held = new Set([kept.present, ...kept.away].map(({ key }) => key));
    const plans = this.kept.away.filter((one) => !held.has(one.key) && clipboard.isStored(one));
    Object.assign(this, { kept, version });
    if (this.isOver) return;
    if (isNew) this.clipboard.next(kept.present.record);
    for (const { record } of plans) this.around.onPlan(record.sessionEntityId);
  }

  /** What the server has is no business of the next person here; the rest waits for its owner. */
  private async forget(): Promise<void> {
    if (!clipboard.isOpen(this.kept) && !this.kept.present.renamed)
      await this.around.storage.removeItem(this.key);
  }

  // --- The user -------------------------------------------------------------------------------

  /** Takes up the clipboard that the user record names. */
  follow(id: number | null): void {
    // Whoever has just been signed in again need not wait for the next attempt.
    if (clipboard.isOpen(this.kept)) void this.sync();
    if (id === null || id === this.named || !this.owner) return;
    this.named = id;
    void this.writing.then(() => {
      if (id || clipboard.isStored(this.kept.present)) this.refresh();
    });
  }

  /** Looks what the server has by now. */
  refresh(): void {
    if (!this.owner) return;
    void this.apply(clipboard.ask);
    void this.sync();
  }

  /** The session ends: what waits is still saved, if the server answers soon. */
  async finish(): Promise<void> {
    await Promise.race([clipboard.isOpen(this.kept) ? this.sync() : this.writing, pause(PATIENCE)]);
    this.stop();
    await this.forget();
  }

  stop(): void {
    this.isOver = true;
    clearTimeout(this.retry);
  }

  // --- The server -----------------------------------------------------------------------------

  private sync(): Promise<boolean> {
    if (!this.owner) return Promise.resolve(false);
    this.running ??= this.around.inTurn(this.key, () => this.exchangeAll());
    return this.running;
  }

  private async exchangeAll(): Promise<boolean> {
    clearTimeout(this.retry);
    try {
      // Another tab may have been at it meanwhile, and the clock may have been set back.
      await this.apply((kept) => clipboard.inTime(kept, Date.now()));
      while (!this.isOver) {
        while (this.writes) await this.writing;
        const state = clipboard.stateOf(this.kept, Date.now());
        if (state === 'even') {
          this.settle();
          return true;
        }
        this.saving.next(clipboard.isOpen(this.kept));
        if (!(await this.leave(state))) return false;
      }
      return false;
    } finally {
      this.running = undefined;
      this.saving.next(false);
      this.isUnread.next(!!this.kept.present.isUnseen);
      if (clipboard.isOpen(this.kept) && !this.isOver)
        this.retry = setTimeout(() => void this.sync(), RETRY);
    }
  }

  /** Does what leads out of a state; false when that takes more time. */
  private async leave(state: clipboard.ClipboardState): Promise<boolean> {
    switch (state) {
      case 'unheard':
        return this.look();
      case 'ending':
        return this.end();
      case 'behind':
        return this.save(this.kept.present, true);
      default:
        return false;
    }
  }

  private async look(): Promise<boolean> {
    const { server } = this.around;
    const { named } = this;
    const { present, ticket } = this.kept;
    // For a first sight the user record will do; it may be older than what is kept here.
    const isBlank = !ticket && !clipboard.isStored(present) && !clipboard.isOpen(this.kept);
    const isFirst = !this.hasLooked && !!named && isBlank;
    const said = isFirst ? named : await server.currentId();
    if (said === undefined) return false;
    const id = said ?? Math.max(0, present.record.sessionEntityId);
    if (!(await this.seeLast(id))) return false;
    const stored = id ? await server.open(id) : undefined;
    if (stored === 'refused') return this.refuse(ticket);
    if (id && !stored) return false;
    const now = isFirst ? 0 : Date.now();
    this.hasLooked = true;
    await this.answer(ticket, (kept) => clipboard.heard(kept, id, stored, now));
    // The user record has named another one meanwhile.
    if (named !== this.named) await this.apply(clipboard.ask);
    else this.tellCurrent();
    this.tellLoaded();
    return true;
  }

  /** A save without an answer may have come through before another device ended the clipboard. */
  private async seeLast(current: number): Promise<boolean> {
    const { present, ticket, doubtUntil } = this.kept;
    const { sessionEntityId: id } = present.record;
    if (!doubtUntil || id <= 0 || id === current) return true;
    const stored = await this.around.server.open(id);
    if (stored === 'refused') return this.refuse(ticket);
    if (stored) await this.answer(ticket, (kept) => clipboard.lastSeen(kept, stored));
    return !!stored;
  }

  private tellLoaded(): void {
    if (this.hasLoaded || this.isOver || !this.kept.present.record.sessionPractices.length) return;
    this.hasLoaded = true;
    this.around.onLoaded();
  }

  /** The first of those that were put away: it stays a plan with all that it held here. */
  private async end(): Promise<boolean> {
    await this.apply(clipboard.tidy);
    const [held] = this.kept.away;
    if (!held) return true;
    const { current, ticket } = this.kept;
    const { sessionEntityId: id } = held.record;
    if (!clipboard.isBehind(held)) {
      const isEnded = await this.write(() => this.around.server.end(), clipboard.ended);
      if (isEnded) this.tellCurrent(0);
      return isEnded;
    }
    if (id <= 0 || id === current) return this.save(held, id === current || !current);
    const stored = await this.around.server.open(id);
    if (stored === 'refused') return this.refuse(ticket);
    if (!stored) return false;
    await this.answer(ticket, (kept) => clipboard.reopened(kept, held.key, stored));
    const reopened = this.kept.away.find(({ key }) => key === held.key);
    return !reopened || !clipboard.isBehind(reopened) || this.save(reopened, false);
  }

  private async save(held: Held, isCurrent: boolean): Promise<boolean> {
    let taken: SessionEntityBean | undefined;
    const isSaved = await this.write(
      () => this.around.server.save(held.record, isCurrent),
      (kept, now, stored) => {
        taken = stored;
        return clipboard.saved(kept, held, stored, isCurrent, now);
      },
    );
    if (taken && isCurrent && !this.isOver) this.around.onSaved(taken);
    this.tellCurrent();
    return isSaved;
  }

  /** From before it is sent, the device remembers a request until it is answered; whether to go on. */
  private async write<T>(
    send: () => Promise<T | 'refused' | undefined>,
    answered: (kept: Kept, now: number, reply: T) => Kept,
  ): Promise<boolean> {
    const ticket = Math.random();
    const { ticket: last } = await this.apply((kept) => clipboard.sent(kept, ticket, Date.now()));
    if (last !== ticket) return false;
    const reply = await send();
    if (reply === 'refused') {
      const { refusals } = this.kept;
      await this.refuse(ticket, { doubtUntil: 0 });
      if (refusals === 1 && !this.isOver) this.around.onRefused();
      // Another device may have made a plan of it, which shows at the next look.
      return !refusals;
    }
    if (reply === undefined) {
      await this.answer(ticket, (kept) => clipboard.missed(kept, Date.now()));
      return false;
    }
    await this.answer(ticket, (kept) => answered(kept, Date.now(), reply as T));
    return true;
  }

  /** A tab that waited too long for another may have written meanwhile: then the server is asked again. */
  private answer(ticket: number, change: Change): Promise<Kept> {
    return this.apply((kept) => (kept.ticket === ticket ? change(kept) : clipboard.ask(kept)));
  }

  private async refuse(ticket: number, settled: Partial<Kept> = {}): Promise<false> {
    await this.answer(ticket, (kept) => clipboard.refused({ ...kept, ...settled }, Date.now()));
    return false;
  }

  /** 0 for none, which only the end of a clipboard tells for sure. */
  private tellCurrent(id = this.kept.present.record.sessionEntityId || -1): void {
    if (id < 0 || id === this.named || this.isOver) return;
    this.named = id;
    this.around.onCurrent(id);
  }
}

interface Stored {
  kept: Kept;
  version: number;
  /** Of the last deeds in it. */
  names?: string[];
}

function bring(steps: readonly Step[], { kept, names = [] }: Stored): Kept {
  const isNew = ({ name }: Step) => !name || !names.includes(name);
  return steps.filter(isNew).reduce((state, { change }) => change(state), kept);
}

function namesWith(steps: readonly Step[], old?: Stored): string[] {
  const names = steps.flatMap(({ name }) => name ?? []);
  return [...new Set([...(old?.names ?? []), ...names])].slice(-REMEMBERED);
}
