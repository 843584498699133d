import { DestroyRef, inject, Injectable } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { firstValueFrom, Subject } from 'rxjs';
import { newUuid } from '../../core/uuid';

/** Just below the toolkit's dialogs: what lies over the page closes first. */
const PRIORITY = 99;

/**
 * Keeps the browser's and the phone's way back from dropping what is on the page: it is told
 * instead. For the browser an entry of its own stands in the history while the page is open; the
 * router never hears of it.
 */
@Injectable()
export class BackActionService {
  private readonly back = new Subject<void>();
  readonly pressed = this.back.asObservable();
  /** Of this opening: an entry of an earlier one may still be there after a reload. */
  private readonly chalkboard = newUuid();
  private readonly arrived = new Subject<void>();
  /** The browser takes its time for each step, and a page that goes on before it has taken it is
   * called back by it. */
  private step: Promise<void> | undefined;
  private isLeaving = false;

  constructor() {
    const { chalkboard } = this;
    history.pushState({ ...history.state, chalkboard }, '');
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    addEventListener('popstate', (event) => this.follow(event), options);
    const button = inject(Platform).backButton.subscribeWithPriority(PRIORITY, () =>
      this.back.next(),
    );
    inject(DestroyRef).onDestroy(() => {
      listening.abort();
      button.unsubscribe();
    });
  }

  private follow(event: Event): void {
    event.stopImmediatePropagation();
    this.arrived.next();
    if (this.isLeaving || this.isHere) return;
    void this.take(() => history.forward());
    this.back.next();
  }

  private get isHere(): boolean {
    return history.state?.chalkboard === this.chalkboard;
  }

  private take(step: () => void): Promise<void> {
    this.step = firstValueFrom(this.arrived);
    step();
    return this.step;
  }

  /** Takes the entry back; the page may close then. */
  async leave(): Promise<void> {
    this.isLeaving = true;
    await this.step;
    while (this.isHere) await this.take(() => history.back());
  }
}
