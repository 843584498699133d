import { DestroyRef, inject, Injectable } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { firstValueFrom, Subject } from 'rxjs';
import { HeldLocation } from '../../core/held-location';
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
  /** The browser takes each step when it gets round to it; the next one waits for that. */
  private step: Promise<void> | undefined;
  private isLeaving = false;

  constructor() {
    const { chalkboard } = this;
    history.pushState({ ...history.state, chalkboard }, '');
    const letGo = inject(HeldLocation).hold();
    const follow = () => this.follow();
    addEventListener('popstate', follow);
    const button = inject(Platform).backButton.subscribeWithPriority(PRIORITY, () =>
      this.back.next(),
    );
    inject(DestroyRef).onDestroy(() => {
      letGo();
      removeEventListener('popstate', follow);
      button.unsubscribe();
    });
  }

  private follow(): void {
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
