import { DestroyRef, inject, Injectable } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { Subject } from 'rxjs';
import { pause } from '../../core/pause';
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
  private left: (() => void) | undefined;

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
    if (this.left) {
      this.left();
    } else if (!this.isHere) {
      history.forward();
      this.back.next();
    }
  }

  private get isHere(): boolean {
    return history.state?.chalkboard === this.chalkboard;
  }

  /** Takes the entry back; the page may close then. */
  async leave(): Promise<void> {
    if (!this.isHere) return;
    const gone = new Promise<void>((resolve) => (this.left = resolve));
    history.back();
    await Promise.race([gone, pause(5000)]);
  }
}
