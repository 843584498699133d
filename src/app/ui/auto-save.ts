import { signal } from '@angular/core';

/** After the last change, in ms. */
const PAUSE = 1000;

/**
 * Sends what is being edited without a button: a while after the last change, and at once when asked.
 * One save follows the other, so that an old one never writes over a new one. What the server did not
 * take counts as changed and goes along with the next save.
 */
export class AutoSave {
  readonly saving = signal(false);
  /** The last save was not taken. */
  readonly failed = signal(false);
  private isChanged = false;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private last: Promise<unknown> = Promise.resolve();

  /** `send` resolves to whether the server has taken it. */
  constructor(private readonly send: () => Promise<boolean>) {}

  /** Whether something is not on the server yet. */
  get isUnsaved(): boolean {
    return this.isChanged || this.saving();
  }

  changed(pause = PAUSE): void {
    this.isChanged = true;
    clearTimeout(this.timer);
    this.timer = setTimeout(() => void this.flush(), pause);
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
    this.isChanged = false;
  }

  private async sendChanges(): Promise<boolean> {
    if (!this.isChanged) return true;
    this.isChanged = false;
    this.saving.set(true);
    const isTaken = await this.send().catch(() => false);
    this.saving.set(false);
    this.failed.set(!isTaken);
    if (!isTaken) this.isChanged = true;
    return isTaken;
  }
}
