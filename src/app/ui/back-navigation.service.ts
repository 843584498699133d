import { DestroyRef, effect, inject, Service, type Signal } from '@angular/core';
import { ActivatedRoute, NavigationEnd, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { Platform } from '@ionic/angular/platform';
import { AppPlatformLocation } from '../core/app-platform-location';
import { minimiseApp } from '../core/device/app-state';
import {
  type Dialog,
  dialogsInUse,
  type Menu,
  onDialogs,
  openDialogs,
  openMenus,
} from '../core/ionic/layers';
import { afterNextPaint, sleep } from '../core/timing';
import { closingPages, leaveStack } from './detail-stack';
import { isSkipped, pushEntry } from './history-entry';
import { closeDialog } from './modal/close-dialog';
import { escapePastMessages } from './modal/escape-past-messages';
import { hasOpenParts, openParts } from './open-parts';

/** Something that is open over a section's list, or beside it. */
export interface Closable {
  /** True from the tap that opens it, because the user may press Back before it appears. */
  isOpen: Signal<boolean>;
  /** False while another page covers it. */
  isInFront: () => boolean;
  /**
   * With `isWhole`, closes all its pages, not only the top one, and cancels an item that is still
   * opening.
   */
  close: (isWhole?: boolean) => unknown;
  /**
   * Whether it was opened by its address. The browser's history then leads out of it, but phones
   * have none. Another address replaces it.
   */
  hasAddress?: () => boolean;
}

/**
 * Closes one thing. Returns false if it may stay open, such as a question that must be answered.
 */
type Layer = () => unknown;

/** Higher than Ionic's handling of dialogs and menus. */
const PRIORITY = 101;
/** Longest wait in ms for something that saves before it closes. */
const TIMEOUT_MS = 5000;
/** Longest wait for the browser to go one history entry forward, in ms. */
const FORWARD = 1000;
/** How long to wait for another quick press of Back, in ms. */
const QUICK = 50;
/** Lower than everything within a section, higher than Ionic's own navigation. */
const PAGES = 1;

/**
 * Decides what the Back button does, for every section: it closes whatever is on top. That may be
 * an editor within a page, a page of a dialog, the dialog, a menu or an open item. Only if nothing
 * is open, it goes to the previous page.
 *
 * In a browser, one history entry stands for everything that is open, or two, if it opened by
 * itself (see `history-entry.ts`). If that is closed in another way, the entry stays, because
 * removing it could close a page that is just opening. It is skipped when the user comes to it.
 */
@Service()
export class BackNavigationService {
  private readonly nav = inject(NavController);
  private readonly router = inject(Router);
  /** With the address of the section in which each one is open, such as "/app/folders". */
  private readonly closables = new Map<Closable, string>();
  private jumps = 0;
  /** Id of the current history entry, if it stands for something that is open. */
  private entry = entryNow();
  /** Id of the history entry to return to, if something is still open after the user went back. */
  private returnsTo: number | undefined;
  private returnTimer: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    inject(AppPlatformLocation).handleBack = () => this.handleStep();
    document.addEventListener('keydown', escapePastMessages);
    // A dialog counts as open only after this event, a menu already during its own.
    onDialogs('WillPresent', () => setTimeout(() => this.keepEntry()));
    document.addEventListener('ionWillOpen', () => this.keepEntry());
    document.addEventListener('ionWillClose', ({ target }) => closingMenus.add(target));
    for (const end of ['ionDidClose', 'ionDidOpen'])
      document.addEventListener(end, ({ target }) => closingMenus.delete(target));
    this.router.events.subscribe((event) => {
      if (event instanceof NavigationEnd) this.keepEntry();
    });
    effect(() => {
      if (hasOpenParts()) this.keepEntry();
    });
    const { backButton } = inject(Platform);
    backButton.subscribeWithPriority(PRIORITY, (next) => {
      const [top] = this.layers(() => true);
      if (top) top();
      else if (openOverlays().length) void this.pressAgain();
      else next();
    });
    backButton.subscribeWithPriority(PAGES, async () => {
      if (!(await this.nav.pop())) void minimiseApp();
    });
  }

  /** Registers something that can be closed, until the calling component is destroyed. */
  add(closable: Closable): void {
    const route = inject(ActivatedRoute).snapshot.pathFromRoot.flatMap(({ url }) => url);
    this.closables.set(closable, `/${route.slice(0, 2).join('/')}`);
    effect(() => {
      // Show the press first, because a slow phone needs time for a history entry.
      if (closable.isOpen() && !closable.hasAddress?.()) void afterNextPaint().then(this.keepEntry);
    });
    inject(DestroyRef).onDestroy(() => this.closables.delete(closable));
  }

  /**
   * Closes everything that covers the page, so that another page can be shown. Waits while the user
   * is asked about unsaved work; resolves to false if they stay.
   */
  async closeOverlays(): Promise<boolean> {
    for (let [top] = openOverlays(); top; [top] = openOverlays()) {
      if (!isQuestion(top)) closeOverlay(top);
      if (!(await isLeaving(top))) return false;
    }
    return true;
  }

  /**
   * Opens another page after closing everything that would cover it. Asks about unsaved work first;
   * resolves to false if the user stays or has asked for yet another page meanwhile.
   */
  async leaveFor(address: string, direction: 'root' | 'forward'): Promise<boolean> {
    const isLatest = this.beginJump();
    if (!(await this.closeOverlays()) || !isLatest()) return false;
    await this.jump(address, direction);
    return true;
  }

  /**
   * Call this before waiting for anything that decides where to go. The returned
   * function returns false once the user has asked for another page; then give up.
   */
  beginJump(): () => boolean {
    const own = ++this.jumps;
    return () => own === this.jumps;
  }

  /**
   * Closes what is open where the address leads, then opens its page at once. Resolves to false if
   * it doesn't open.
   */
  jump(address: string, direction: 'root' | 'forward'): Promise<boolean> {
    const path = pathOf(address);
    for (const [closable, section] of this.closables) {
      const isInSection = `${path}/`.startsWith(`${section}/`);
      // In the section in view, another item replaces the open one.
      const isReplaced = closable.isInFront() && isItem(path) && path !== pathOf(this.router.url);
      if (isInSection && isStacked(closable) && !isReplaced) closable.close(true);
    }
    return direction === 'root'
      ? this.nav.navigateRoot(address)
      : this.nav.navigateForward(address);
  }

  /** Waits until closing dialogs have gone, because Ionic would use the press on them. */
  private async pressAgain(): Promise<void> {
    while (openOverlays().length && !this.layers().length) await sleep(20);
    if (!openOverlays().length) document.dispatchEvent(new Event('backbutton'));
  }

  private readonly keepEntry = (): void => {
    const isMissing = (!entryNow() || isSkipped()) && !this.returnsTo;
    if (isMissing && this.layers().length) {
      // Also marks the entry below, which shows later whether the user went back or forward.
      const over = Date.now();
      history.replaceState({ ...history.state, under: over }, '');
      pushEntry({ over }, this.keepEntry);
    }
    this.entry = entryNow();
  };

  /**
   * Handles a move in the browser's history. Returns true if it has closed something; the router then
   * ignores it.
   */
  private handleStep(): boolean {
    const { under, over } = history.state ?? {};
    const isLeaving = !!this.entry && under === this.entry && over !== this.entry;
    this.entry = entryNow();
    if (this.returnsTo) {
      clearTimeout(this.returnTimer);
      if (this.entry === this.returnsTo) this.returnsTo = undefined;
      // A second press has come before the return, and there may be more.
      else this.returnTimer = setTimeout(() => this.goForward(), QUICK);
      return true;
    }
    if (isLeaving) this.step(under);
    return isLeaving;
  }

  /** Closes what is on top. `left` is the id of the history entry that the user came from. */
  private step(left: number): void {
    const [top, ...others] = this.layers();
    if (!top) {
      history.back();
    } else if (top() === false || others.length) {
      this.returnsTo = left;
      this.goForward();
    }
  }

  private goForward(): void {
    history.forward();
    // The entry to return to is gone if another page has opened just now.
    this.returnTimer = setTimeout(() => {
      this.returnsTo = undefined;
      this.keepEntry();
    }, FORWARD);
  }

  /** Returns functions that close everything that is open, topmost first. */
  private layers(isMeant = isStacked): Layer[] {
    const over = [
      ...dialogsInUse().map((dialog) => [dialog, () => closeDialog(dialog)] as const),
      ...menusInUse().map((menu) => [menu, () => void closeMenu(menu)] as const),
    ];
    return [
      ...over.flatMap(([layer, leave]) => [...openParts(layer), ...pagesOn(layer), leave]),
      ...openParts(null),
      ...this.items(isMeant).map(({ close }) => close),
    ];
  }

  private items(isMeant: (closable: Closable) => boolean): Closable[] {
    return [...this.closables.keys()].filter(
      (one) => isMeant(one) && one.isOpen() && one.isInFront(),
    );
  }
}

const pathOf = (address: string): string => address.split(/[?#]/)[0];

/** Whether the address names an item in a section's list, such as "/app/folders/12/34". */
const isItem = (path: string): boolean => /^(\/[^/]+){3}\/(?!shared$)./.test(path);

const isStacked = ({ hasAddress }: Closable): boolean => !hasAddress?.();

/** Includes those that are closing. */
const openOverlays = (): HTMLElement[] => [...openDialogs(), ...openMenus()];

/** Whether the user has to answer it, or to wait for it. */
const isQuestion = (overlay: HTMLElement): boolean => overlay.matches('ion-alert, ion-loading');

function closeOverlay(overlay: HTMLElement): void {
  if (overlay.matches('ion-menu')) void closeMenu(overlay as Menu);
  else closeDialog(overlay as Dialog);
}

async function isLeaving(overlay: HTMLElement): Promise<boolean> {
  let since = Date.now();
  for (let all = openOverlays(); all.includes(overlay); all = openOverlays()) {
    if (isQuestion(all[0])) since = Date.now();
    if (Date.now() - since > TIMEOUT_MS) return false;
    await sleep(50);
  }
  return true;
}

const entryNow = (): number | undefined => history.state?.over;

const closingMenus = new Set<EventTarget | null>();

const menusInUse = (): Menu[] => openMenus().filter((menu) => !closingMenus.has(menu));

/**
 * Closes a menu. Ionic ignores this while the menu is still opening, so it is repeated then.
 */
async function closeMenu(menu: Menu): Promise<void> {
  const isClosing = (await menu.close()) || (await menu.isOpen());
  if (isClosing || !menu.matches('.show-menu')) return;
  menu.addEventListener('ionDidOpen', () => void menu.close(), { once: true });
}

/**
 * Returns functions that close the pages above the first one in a dialog or menu. The right-hand
 * panel has none of these, because its first page is blank.
 */
function pagesOn(layer: HTMLElement): Layer[] {
  const stack = layer.querySelector<HTMLIonNavElement>('ion-nav:not(.rightMenuNav)');
  const above = stack ? stack.childElementCount - 1 - closingPages(stack) : 0;
  return Array<Layer>(Math.max(0, above)).fill(() => leaveStack(stack, 'pop'));
}
