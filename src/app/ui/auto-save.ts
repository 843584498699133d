import { signal } from '@angular/core';
import { isUnconfirmed } from '../core/http/send-and-confirm';

/** Time in ms from the last change to the save. */
const PAUSE = 1000;

/** Why the last save left something unsaved. */
export type Obstacle =
  /** The server did not take the changes. */
  | 'refused'
  /** There was no clear answer, so the changes may have been saved. */
  | 'unsure'
  /** The record could not be read first, so nothing was sent. */
  | 'unread'
  /** The record no longer exists, or the user may not open it any more. */
  | 'deleted'
  /** The user has to choose between two versions of a text. */
  | 'choice';

/** The error of a save that was given up before anything was sent. */
export class NotSent extends Error {
  constructor(readonly obstacle: Obstacle) {
    super(`Nothing was sent: ${obstacle}`);
  }
}

/**
 * Saves edited fields without a button: a while after the last change, or at once by `flush`. Sends
 * only the changed fields, because somebody else may have changed the others. Saves run one after
 * the other, so that an old one never overwrites a newer one. Changes that the server did not take
 * are sent again with the next save.
 */
export class AutoSave<Fields extends object> {
  readonly saving = signal(false);
  readonly obstacle = signal<Obstacle | undefined>(undefined);
  private changes: Partial<Fields> = {};
  /** Changes that are being sent; they count as unsaved again if the save fails. */
  private sending: Partial<Fields> = {};
  private timer: ReturnType<typeof setTimeout> | undefined;
  private last: Promise<unknown> = Promise.resolve();

  /**
   * `send` saves the changes and resolves to those that the user has to decide about. `keep` is
   * called with all unsaved changes whenever they change, and with `{}` once everything is saved.
   */
  constructor(
    private readonly send: (changes: Partial<Fields>) => Promise<Partial<Fields>>,
    private readonly keep: (unsaved: Partial<Fields>) => void = () => undefined,
  ) {}

  /** Whether anything is not saved yet. */
  get isUnsaved(): boolean {
    return this.isChanged || this.saving();
  }

  private get isChanged(): boolean {
    return Object.keys(this.changes).length > 0;
  }

  /** Whether a field was changed after the current save was sent. */
  protected isNewer(name: string): boolean {
    return name in this.changes;
  }

  protected keepUnsaved(): void {
    this.keep({ ...this.sending, ...this.changes });
  }

  changed(changes: Partial<Fields>, pause = PAUSE): void {
    if (!Object.keys(changes).length) return;
    this.changes = { ...this.changes, ...changes };
    this.keepUnsaved();
    clearTimeout(this.timer);
    this.timer = setTimeout(() => void this.flush(), pause);
  }

  /** Drops the unsaved change of one field. */
  withdraw(name: keyof Fields): void {
    this.changes = without(this.changes, name);
    this.sending = without(this.sending, name);
    this.keepUnsaved();
  }

  /** Saves at once; resolves to whether everything is saved. */
  flush(): Promise<boolean> {
    clearTimeout(this.timer);
    const done = this.last.then(() => this.sendChanges());
    this.last = done;
    return done;
  }

  /** Drops all unsaved changes. */
  discard(): void {
    clearTimeout(this.timer);
    this.changes = {};
    this.keep({});
  }

  private async sendChanges(): Promise<boolean> {
    if (!this.isChanged) {
      this.obstacle.set(undefined);
      return true;
    }
    const sent = (this.sending = this.changes);
    this.changes = {};
    this.saving.set(true);
    let obstacle: Obstacle = 'choice';
    const left = await this.send(sent).catch((error) => {
      obstacle = obstacleIn(error);
      return sent;
    });
    this.saving.set(false);
    const unsaved = Object.entries(left).filter(([name]) => name in this.sending);
    this.sending = {};
    this.obstacle.set(unsaved.length ? obstacle : undefined);
    // Changes made during the save are newer.
    this.changes = { ...(Object.fromEntries(unsaved) as Partial<Fields>), ...this.changes };
    this.keepUnsaved();
    return !unsaved.length;
  }
}

function obstacleIn(error: unknown): Obstacle {
  if (error instanceof NotSent) return error.obstacle;
  return isUnconfirmed(error) ? 'unsure' : 'refused';
}

function without<Fields>(fields: Partial<Fields>, name: keyof Fields): Partial<Fields> {
  const { [name]: _dropped, ...others } = fields;
  return others as Partial<Fields>;
}
