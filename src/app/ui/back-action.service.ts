import { DestroyRef, ElementRef, inject, Injectable } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { firstValueFrom, Subject } from 'rxjs';
import { HeldLocation } from '../core/held-location';
import { dialogsInUse } from '../core/toolkit/layers';
import { newUuid } from '../core/uuid';
import { pushEntry } from './history-entry';
import { closeDialog } from './modal/close-dialog';
import { layerOf, openParts } from './open-parts';

/** Higher than that of dialogs, because the page itself may be in a dialog. */
const PRIORITY = 102;

/** Open pages that handle steps back themselves; only the last one, on top, gets them. */
const openings: { id: string; press: () => void }[] = [];

/** Whether an open page handles steps back itself. */
export const hasOwnWayBack = (): boolean => openings.length > 0;

/** Passes a step back to the topmost of these pages. */
export const pressOwnWayBack = (): void => openings.at(-1)?.press();

/**
 * Lets a page handle steps back itself, so that the Back button of a browser or phone doesn't
 * discard what is on it. In a browser, the page has its own history entry while it is open; the
 * router never sees it.
 */
@Injectable()
export class BackActionService {
  private readonly back = new Subject<void>();
  readonly pressed = this.back.asObservable();
  private readonly page: HTMLElement = inject(ElementRef).nativeElement;
  /**
   * Marks the history entry of this page: after a reload, one of an earlier page may still be
   * there.
   */
  private readonly opening = newUuid();
  /** How many history entries this page has. */
  private entries = 0;
  private readonly arrived = new Subject<void>();
  /** Resolves when the browser has carried out the last history step; the next one waits for it. */
  private step: Promise<void> | undefined;
  private isLeaving = false;
  private readonly stop: () => void;

  constructor() {
    const { opening } = this;
    const own = { id: opening, press: () => this.press() };
    openings.push(own);
    const addEntry = () => {
      if (openings.includes(own) && !this.isLeaving)
        pushEntry({ opening, entries: ++this.entries }, addEntry);
    };
    addEntry();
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
      // The page was closed without `leave`, so its history entries are still there.
      addEventListener('popstate', letGo, { once: true });
      history.go(-history.state.entries);
    });
  }

  private follow(): void {
    if (openings.at(-1)?.id !== this.opening) return;
    this.arrived.next();
    if (this.isLeaving || (this.isHere && history.state.entries === this.entries)) return;
    void this.take(() => history.forward());
    this.press();
  }

  /**
   * Closes what lies over the page, or else notifies the page. A dialog that must be answered
   * stays.
   */
  private press(): void {
    const [top] = dialogsInUse();
    const isOver = !!top && !top.contains(this.page);
    const [closePart] = openParts(isOver ? top : layerOf(this.page));
    if (closePart) closePart();
    else if (!isOver) this.back.next();
    else closeDialog(top);
  }

  private get isHere(): boolean {
    return history.state?.opening === this.opening;
  }

  private take(step: () => void): Promise<void> {
    this.step = firstValueFrom(this.arrived);
    step();
    return this.step;
  }

  /** Removes the history entry. After that the page can close, and gets no more steps back. */
  async leave(): Promise<void> {
    this.isLeaving = true;
    await this.step;
    while (this.isHere) await this.take(() => history.back());
    this.stop();
  }
}
