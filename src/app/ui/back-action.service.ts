import { DestroyRef, ElementRef, inject, Injectable } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { firstValueFrom, Subject } from 'rxjs';
import { HeldLocation } from '../core/held-location';
import { dialogsInUse } from '../core/toolkit/layers';
import { newUuid } from '../core/uuid';
import { layerOf, openParts } from './open-parts';

/** Above all dialogs, one of which may hold the page itself. */
const PRIORITY = 102;

/** Of the pages open now; only the last one, which lies over the others, follows the way back. */
const openings: { id: string; press: () => void }[] = [];

/** Whether a page is open that is told of each step back. */
export const hasOwnWayBack = (): boolean => openings.length > 0;

/** Tells the page that lies over the others of a step back. */
export const pressOwnWayBack = (): void => openings.at(-1)?.press();

/**
 * Keeps the browser's and the phone's way back from dropping what is on the page: it is told
 * instead. For the browser an entry of its own stands in the history while the page is open; the
 * router never hears of it.
 */
@Injectable()
export class BackActionService {
  private readonly back = new Subject<void>();
  readonly pressed = this.back.asObservable();
  private readonly page: HTMLElement = inject(ElementRef).nativeElement;
  /** Of this opening: an entry of an earlier one may still be there after a reload. */
  private readonly opening = newUuid();
  private readonly arrived = new Subject<void>();
  /** The browser takes each step when it gets round to it; the next one waits for that. */
  private step: Promise<void> | undefined;
  private isLeaving = false;
  private readonly stop: () => void;

  constructor() {
    const { opening } = this;
    const own = { id: opening, press: () => this.press() };
    openings.push(own);
    history.pushState({ ...history.state, opening }, '');
    const letGo = inject(HeldLocation).hold();
    const follow = () => this.follow();
    addEventListener('popstate', follow);
    const button = inject(Platform).backButton.subscribeWithPriority(PRIORITY, () => this.press());
    const end = () => {
      if (openings.includes(own)) openings.splice(openings.indexOf(own), 1);
      removeEventListener('popstate', follow);
      button.unsubscribe();
    };
    this.stop = () => {
      end();
      letGo();
    };
    inject(DestroyRef).onDestroy(() => {
      if (!this.isHere) return this.stop();
      end();
      // Whatever closed the page has left the entry behind.
      addEventListener('popstate', letGo, { once: true });
      history.back();
    });
  }

  private follow(): void {
    if (openings.at(-1)?.id !== this.opening) return;
    this.arrived.next();
    if (this.isLeaving || this.isHere) return;
    void this.take(() => history.forward());
    this.press();
  }

  /** What lies over the page closes first; a question that must be answered stays. */
  private press(): void {
    const [top] = dialogsInUse();
    const isOver = !!top && !top.contains(this.page);
    const [closePart] = openParts(isOver ? top : layerOf(this.page));
    if (closePart) closePart();
    else if (!isOver) this.back.next();
    else if (top.backdropDismiss) void top.dismiss(undefined, 'backdrop');
  }

  private get isHere(): boolean {
    return history.state?.opening === this.opening;
  }

  private take(step: () => void): Promise<void> {
    this.step = firstValueFrom(this.arrived);
    step();
    return this.step;
  }

  /** Takes the entry back; the page may close then, and the next step back is not for it any more. */
  async leave(): Promise<void> {
    this.isLeaving = true;
    await this.step;
    while (this.isHere) await this.take(() => history.back());
    this.stop();
  }
}
