import { signal } from '@angular/core';
import { isUnsure } from '../core/http/have-done';

/** After the last change, in ms. */
const PAUSE = 1000;

/**
 * Sends what is being edited without a button: a while after the last change, and at once when asked.
 * Only what was changed is sent: all else may have been changed by somebody else meanwhile. One save
 * follows the other, so that an old one never writes over a new one. What the server did not take
 * counts as changed and goes along with the next save.
 */
export class AutoSave<Fields extends object> {
  readonly saving = signal(false);
  /** The last save was not taken. */
  readonly failed = signal(false);
  /** Nor refused: it may be there all the same. */
  readonly isUnsure = signal(false);
  private changes: Partial<Fields> = {};
  private timer: ReturnType<typeof setTimeout> | undefined;
  private last: Promise<unknown> = Promise.resolve();

  /**
   * `send` resolves to whether the server has taken the changes. `keep` is told what the server lacks
   * whenever that changes, `{}` for nothing.
   */
  constructor(
    private readonly send: (changes: Partial<Fields>) => Promise<boolean>,
    private readonly keep: (unsaved: Partial<Fields>) => void = () => undefined,
  ) {}

  /** Whether something is not on the server yet. */
  get isUnsaved(): boolean {
    return this.isChanged || this.saving();
  }

  private get isChanged(): boolean {
    return Object.keys(this.changes).length > 0;
  }

  changed(changes: Partial<Fields>, pause = PAUSE): void {
    if (!Object.keys(changes).length) return;
    this.changes = { ...this.changes, ...changes };
    this.keep(this.changes);
    clearTimeout(this.timer);
    this.timer = setTimeout(() => void this.flush(), pause);
  }

  /** Takes back what waits to be sent of one field. */
  withdraw(name: keyof Fields): void {
    const { [name]: _withdrawn, ...others } = this.changes;
    this.changes = others as Partial<Fields>;
    this.keep(this.changes);
  }

  /** Resolves to whether everything is on the server. */
  flush(): Promise<boolean> {
    clearTimeout(this.timer);
    const done = this.last.then(() => this.sendChanges());
    this.last = done;
    return done;
  }

  /** Lets go of what the server has not taken. */
  discard(): void {
    clearTimeout(this.timer);
    this.changes = {};
    this.keep({});
  }

  private async sendChanges(): Promise<boolean> {
    if (!this.isChanged) return true;
    const sent = this.changes;
    this.changes = {};
    this.saving.set(true);
    const isTaken = await this.send(sent).catch((error) => {
      this.isUnsure.set(isUnsure(error));
      return false;
    });
    this.saving.set(false);
    this.failed.set(!isTaken);
    // What was typed meanwhile is newer.
    if (!isTaken) this.changes = { ...sent, ...this.changes };
    this.keep(this.changes);
    return isTaken;
  }
}
