import { DestroyRef, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Platform } from '@ionic/angular/platform';
import { fromEvent, Subject } from 'rxjs';
import { pause } from '../../core/pause';
import { newUuid } from '../../core/uuid';

/** Just below the toolkit's dialogs: what lies over the page closes first. */
const PRIORITY = 99;

/**
 * Keeps the browser's and the phone's way back from dropping what is on the page: it is told
 * instead. For the browser an entry of its own stands in the history while the page is open.
 */
@Injectable()
export class BackActionService {
  private readonly back = new Subject<void>();
  readonly pressed = this.back.asObservable();
  /** Of this opening: an entry of an earlier one may still be there after a reload. */
  private readonly chalkboard = newUuid();
  private isLeaving = false;

  constructor() {
    const { chalkboard } = this;
    history.pushState({ ...history.state, chalkboard }, '');
    fromEvent(window, 'popstate')
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        if (this.isLeaving || this.isHere) return;
        history.forward();
        this.back.next();
      });
    const button = inject(Platform).backButton.subscribeWithPriority(PRIORITY, () =>
      this.back.next(),
    );
    inject(DestroyRef).onDestroy(() => button.unsubscribe());
  }

  private get isHere(): boolean {
    return history.state?.chalkboard === this.chalkboard;
  }

  /** Takes the entry back; the page may close then. */
  async leave(): Promise<void> {
    this.isLeaving = true;
    if (!this.isHere) return;
    const gone = new Promise((resolve) => addEventListener('popstate', resolve, { once: true }));
    history.back();
    await Promise.race([gone, pause(500)]);
  }
}
