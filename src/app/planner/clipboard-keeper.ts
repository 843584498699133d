import { inject } from '@angular/core';
import { DateTime } from 'luxon';
import { BehaviorSubject } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import type { UserDetails } from '../account/user-details';
import { pause } from '../core/pause';
import { StorageService } from '../core/storage.service';
import { ToastService } from '../core/toast.service';
import { RightBarService } from '../frame/right-bar.service';
import {
  clipboardIdIn,
  hasNews,
  isPicked,
  mergeEntries,
  ownerOf,
  settle,
  withTexts,
} from './clipboard-entries';
import { ClipboardServer } from './clipboard-server';
import { prepareEntry } from './plan-wire';
import { IClipboardSession, type SessionEntityBean } from './session-plan';

/** What this device remembers, for a start without a network and for what was never saved. */
interface Remembered {
  owner: string;
  record: IClipboardSession;
  /** Emptied clipboards, as long as the server has not heard of it. */
  left?: number[];
}

const STORED = 'clipboard';
/** After an exchange that brought no answer. */
const RETRY = 10_000;
/** How long nobody is expected to have changed the clipboard on another device. */
const CALM = 3000;
/** How long signing out waits for the last save. */
const PATIENCE = 5000;

/** The title and the day of a clipboard that begins now. */
export function beginning(): Pick<IClipboardSession, 'date' | 'title'> {
  const today = DateTime.local();
  return { date: today.toFormat('dd/MM/yyyy'), title: `Clipboard ${today.toFormat('dd/MM')}` };
}

/**
 * Keeps one person's clipboard the same here and on the server. There is one exchange at a time; what
 * changes meanwhile goes with the next. Made anew for each person, so that a late reply reaches nobody
 * else's clipboard.
 */
export class ClipboardKeeper {
  private readonly server = inject(ClipboardServer);
  private readonly account = inject(UserAccountService);
  private readonly storage = inject(StorageService);
  private readonly toasts = inject(ToastService);
  private readonly rightBar = inject(RightBarService);

  readonly clipboard = new BehaviorSubject<IClipboardSession | undefined>(undefined);
  readonly saving = new BehaviorSubject<boolean | undefined>(undefined);
  readonly owner: string;
  private readonly userProfileId: number | undefined;
  private readonly isPupil: boolean;

  /** The clipboard that the user record names, until it is here. */
  private awaited: number | undefined;
  /** Count what a save must bring to the server, and up to which change it has. */
  private changes = 0;
  private saved = 0;
  /** Count the clipboards that were emptied, and those of which the server knows. */
  private clears = 0;
  private cleared = 0;
  /** Clipboards that were emptied or became plans. */
  private readonly left = new Set<number>();
  /**
   * The server has to say what it holds: after a save that brought no answer, it may have the entries
   * all the same.
   */
  private isUncertain = false;
  private hasShown = false;
  private lastHeard = Date.now();
  private running: Promise<boolean> | undefined;
  private retry: ReturnType<typeof setTimeout> | undefined;
  private readonly remembered: Promise<void>;
  private isLeaving = false;
  private isOver = false;

  constructor(user: UserDetails) {
    this.owner = ownerOf(user);
    this.userProfileId = user.userProfile?.userProfileId;
    this.isPupil = !!user.user?.isStudentUser;
    this.remembered = this.owner ? this.recall() : Promise.resolve();
  }

  private get heldId(): number {
    return this.clipboard.value?.sessionEntityId ?? -1;
  }

  publish(record: IClipboardSession): void {
    this.clipboard.next(record);
    this.remember();
  }

  private remember(): void {
    const { owner } = this;
    const record = this.clipboard.value;
    if (!owner || !record || this.isLeaving) return;
    const left = this.cleared === this.clears ? undefined : [...this.left];
    void this.storage.setItem(STORED, { owner, record, left } satisfies Remembered);
  }

  private async recall(): Promise<void> {
    const { owner, record, left } = (await this.storage.getItem<Remembered>(STORED)) ?? {};
    if (owner !== this.owner || !record || this.clears || this.isLeaving) return;
    if (left) {
      left.forEach((id) => this.left.add(id));
      this.clears++;
    }
    if (this.awaited && this.awaited !== record.sessionEntityId) {
      // The user record may be an older memory of this device than the clipboard.
      this.awaited = undefined;
      this.isUncertain = true;
    }
    if (hasNews(record)) {
      this.changes++;
      this.isUncertain = true;
    }
    if (record.sessionPractices.length) {
      const picked = this.clipboard.value?.sessionPractices ?? [];
      this.publish({ ...record, sessionPractices: [...record.sessionPractices, ...picked] });
    }
    if (left || this.isUncertain) void this.sync();
  }

  /** Takes up the clipboard that the user record names. */
  follow(record: UserDetails): void {
    const id = clipboardIdIn(record);
    const held = this.heldId;
    if (id === null || id === held || this.left.has(id)) return;
    if (held <= 0) this.awaited = id || undefined;
    // The record may be older than what is here.
    else if (id || !this.changes) this.isUncertain = true;
    if (this.awaited || this.isUncertain) void this.sync();
  }

  /** Brings the current record to the server; true once it has it all. */
  save(): Promise<boolean> {
    if ((this.clipboard.value?.authorId ?? -1) === -1) return Promise.resolve(false);
    this.changes++;
    return this.sync();
  }

  refresh(): void {
    if (this.owner) void this.sync();
  }

  load(id: number): Promise<boolean> {
    this.awaited = id;
    return this.sync();
  }

  /** Starts a new, empty clipboard; the old one stays a plan of the user if it holds anything. */
  clear(): void {
    const named = clipboardIdIn(this.account.currentUser()) ?? 0;
    for (const id of [this.heldId, named, this.awaited ?? 0]) if (id > 0) this.left.add(id);
    this.awaited = undefined;
    this.isUncertain = false;
    this.clears++;
    this.saved = ++this.changes;
    this.publish(new IClipboardSession());
    void this.sync();
  }

  /** The session ends: what waits is still saved, if the server answers soon. */
  async finish(): Promise<void> {
    this.isLeaving = true;
    const isBehind = this.saved !== this.changes || this.cleared !== this.clears;
    if (isBehind) await Promise.race([this.sync(), pause(PATIENCE)]);
    this.stop();
  }

  stop(): void {
    this.isLeaving = true;
    this.isOver = true;
    clearTimeout(this.retry);
  }

  private sync(): Promise<boolean> {
    return (this.running ??= this.exchangeAll());
  }

  private async exchangeAll(): Promise<boolean> {
    clearTimeout(this.retry);
    await this.remembered;
    try {
      while (!this.isOver) {
        if (!(await this.exchange())) return false;
        const isDone = this.saved === this.changes && this.cleared === this.clears;
        if (isDone && !this.awaited) return true;
      }
      return false;
    } finally {
      this.running = undefined;
      this.saving.next(false);
      const isBlocked = !!this.awaited || this.isUncertain;
      const isBehind = (isBlocked && this.saved !== this.changes) || this.cleared !== this.clears;
      if (isBehind && !this.isOver) this.retry = setTimeout(() => void this.sync(), RETRY);
    }
  }

  /** False when the server gave no answer, or refused. */
  private async exchange(): Promise<boolean> {
    this.saving.next(this.saved !== this.changes);
    const { clears } = this;
    if (this.cleared !== clears) {
      if (await this.server.clear()) {
        this.cleared = clears;
        this.remember();
      } else if (this.saved === this.changes) return false;
    }
    if (!(await this.catchUp())) return false;
    const isEmptied = clears !== this.clears;
    return isEmptied || this.saved === this.changes || this.saveOnce();
  }

  /** Learns what other devices, or a save that brought no answer, have made of the clipboard. */
  private async catchUp(): Promise<boolean> {
    const { awaited, clears } = this;
    const isCalm = Date.now() - this.lastHeard < CALM;
    if (!awaited && !this.isUncertain && isCalm) return true;
    const named = awaited ?? (await this.server.currentId());
    if (named === undefined) return !this.isUncertain;
    const id = named ?? this.heldId;
    const isThere = id > 0 && !this.left.has(id);
    const stored = isThere ? await this.server.open(id) : null;
    if (stored === undefined) return !awaited && !this.isUncertain;
    if (clears !== this.clears || awaited !== this.awaited) return true;
    this.awaited = undefined;
    this.isUncertain = false;
    this.lastHeard = Date.now();
    if (stored?.template) {
      this.left.add(id);
      this.clears++;
      this.startAnew();
    } else if (stored) {
      this.take(stored);
    } else if (named === 0 && this.heldId > 0) {
      this.startAnew();
    }
    return true;
  }

  /** Another device has ended the clipboard: what was picked here since begins the new one. */
  private startAnew(): void {
    const record = this.clipboard.value;
    if (this.heldId > 0) this.left.add(this.heldId);
    const sessionPractices = record?.sessionPractices.filter(isPicked) ?? [];
    const empty = new IClipboardSession();
    const begun = { ...empty, ...record, ...beginning(), sessionEntityId: -1, sessionPractices };
    this.publish(sessionPractices.length ? begun : empty);
  }

  private take(stored: SessionEntityBean): void {
    const now = this.clipboard.value;
    const { heldId } = this;
    const { sessionEntityId: id } = stored;
    const isOther = heldId > 0 && heldId !== id;
    const entries = mergeEntries(now?.sessionPractices ?? [], withTexts(stored));
    const lists = { headerFields: [], sections: [], keywords: [], sessionPractices: entries };
    const title = now?.modified && !isOther ? { title: now.title, modified: true } : {};
    this.publish(Object.assign(new IClipboardSession(), stored, lists, title));
    if (this.isLeaving) return;
    this.account.setUserClipId(id);
    if (this.hasShown || !entries.length) return;
    this.hasShown = true;
    this.rightBar.updateRightBar('openClipboard');
  }

  private async saveOnce(): Promise<boolean> {
    const { changes, clears } = this;
    const record = this.clipboard.value;
    if (!record || record.authorId === -1) {
      this.saved = changes;
      return true;
    }
    const stored = await this.server.save(this.prepared(record), this.isPupil);
    if (clears !== this.clears) {
      if (stored && stored !== 'refused') this.left.add(stored.sessionEntityId);
      return true;
    }
    this.isUncertain = !stored;
    if (stored === 'refused') void this.toasts.presentToast('Error Saving Clipboard');
    if (!stored || stored === 'refused') return false;
    this.saved = changes;
    this.cleared = clears;
    this.lastHeard = Date.now();
    this.takeSaved(stored);
    return true;
  }

  private takeSaved(stored: SessionEntityBean): void {
    const now = this.clipboard.value ?? new IClipboardSession();
    const { sessionEntityId } = stored;
    const entries = mergeEntries(now.sessionPractices, withTexts(stored));
    const isLatest = this.saved === this.changes;
    this.publish({
      ...now,
      sessionEntityId,
      modified: now.modified && !isLatest,
      sessionPractices: isLatest ? settle(entries) : entries,
    });
    if (!this.isLeaving) this.account.setUserClipId(sessionEntityId);
  }

  /** A copy for sending; the record on the screen keeps its texts. */
  prepared(record: IClipboardSession): IClipboardSession {
    const { userProfileId = record.userProfileId } = this;
    return {
      ...record,
      userProfileId,
      sessionPractices: record.sessionPractices.map(prepareEntry),
    };
  }
}
