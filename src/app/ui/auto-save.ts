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
  /** What the save that is under way would leave as changed if it failed. */
  private sending: Partial<Fields> = {};
  private timer: ReturnType<typeof setTimeout> | undefined;
  private last: Promise<unknown> = Promise.resolve();

  /**
   * `send` resolves to those of the changes that are still to be saved. `keep` is told what the server
   * lacks whenever that changes, `{}` for nothing.
   */
  constructor(
    private readonly send: (changes: Partial<Fields>) => Promise<Partial<Fields>>,
    private readonly keep: (unsaved: Partial<Fields>) => void = () => undefined,
  ) {}

  /** Whether something is not on the server yet. */
  get isUnsaved(): boolean {
    return this.isChanged || this.saving();
  }

  private get isChanged(): boolean {
    return Object.keys(this.changes).length > 0;
  }

  /** Whether a field was changed after the save that is under way. */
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

  /** Takes back what waits to be sent of one field. */
  withdraw(name: keyof Fields): void {
    this.changes = without(this.changes, name);
    this.sending = without(this.sending, name);
    this.keepUnsaved();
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
    if (!this.isChanged) {
      this.failed.set(false);
      return true;
    }
    const sent = (this.sending = this.changes);
    this.changes = {};
    this.saving.set(true);
    this.isUnsure.set(false);
    const left = await this.send(sent).catch((error) => {
      this.isUnsure.set(isUnsure(error));
      return sent;
    });
    this.saving.set(false);
    const unsaved = Object.entries(left).filter(([name]) => name in this.sending);
    this.sending = {};
    this.failed.set(unsaved.length > 0);
    // What was typed meanwhile is newer.
    this.changes = { ...(Object.fromEntries(unsaved) as Partial<Fields>), ...this.changes };
    this.keepUnsaved();
    return !unsaved.length;
  }
}

function without<Fields>(fields: Partial<Fields>, name: keyof Fields): Partial<Fields> {
  const { [name]: _dropped, ...others } = fields;
  return others as Partial<Fields>;
}
