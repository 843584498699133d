import { DestroyRef, effect, inject, Service, type Signal } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { Platform } from '@ionic/angular/platform';
import { minimiseApp } from '../core/device/app-state';
import { HeldLocation } from '../core/held-location';
import { pause } from '../core/pause';
import { type Dialog, dialogsInUse, onDialogs, openDialogs } from '../core/toolkit/layers';
import { hasOwnWayBack, pressOwnWayBack } from './back-action.service';
import { leaveStack } from './detail-stack';
import { SLIDE_MS } from './lingering';
import { escapePastMessages } from './modal/escape-past-messages';
import { hasOpenParts, openParts } from './open-parts';

/** Something that lies over a section's list, or beside it. */
export interface Closable {
  /** True from the tap on that opens it: a step back may come before it has appeared. */
  isOpen: Signal<boolean>;
  /** False while another page lies over it. */
  isInFront: () => boolean;
  close: Layer;
  /** It was opened by an address: the browser's own steps lead out of it, and a phone has none. */
  hasAddress?: () => boolean;
}

/** Closes one thing; false when something stays, as a question does that must be answered. */
type Layer = () => unknown;

/** Above the toolkit's own handling of dialogs and menus, below pages with a way back of their own. */
const PRIORITY = 101;
/** For something that saves before it closes; ms. */
const PATIENCE = 5000;
/** So many items at most lie one over the other. */
const DEEPEST = 10;
/** After all that leads through a section, before the toolkit's way through its pages. */
const PAGES = 1;

/**
 * The one place that says what a step back does, for every section: it closes what lies on top, be it
 * an editor within a page, a page of a dialog, the dialog, a menu or an open item. Only with nothing
 * open it leads through the pages.
 *
 * For the browser one entry of the history stands for all that is open. When that was closed otherwise
 * the entry stays, since a step back could meet a page that is just being opened; who comes to it is
 * led past it.
 */
@Service()
export class StepsBackService {
  private readonly nav = inject(NavController);
  private readonly closables = new Set<Closable>();
  /** The mark of the entry that the browser is at, which stands for what is open. */
  private entry = entryNow();
  private isReturning = false;

  constructor() {
    inject(HeldLocation).taker = () => this.take();
    document.addEventListener('keydown', escapePastMessages);
    // A dialog shows itself right after that; a menu is there already.
    onDialogs('WillPresent', () => setTimeout(() => this.keepEntry()));
    document.addEventListener('ionWillOpen', () => this.keepEntry());
    document.addEventListener('ionWillClose', ({ target }) => closingMenus.add(target));
    for (const end of ['ionDidClose', 'ionDidOpen'])
      document.addEventListener(end, ({ target }) => closingMenus.delete(target));
    inject(Router).events.subscribe((event) => {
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

  /** Takes part for as long as the component lives that calls it. */
  add(closable: Closable): void {
    this.closables.add(closable);
    effect(() => {
      if (closable.isOpen() && !closable.hasAddress?.()) this.keepEntry();
    });
    inject(DestroyRef).onDestroy(() => this.closables.delete(closable));
  }

  /**
   * Closes what lies over the page, so that another one can be seen. Each closes as by a step back, and
   * whoever is asked about unsaved work has time for the answer; false when they stay.
   */
  async putAway(): Promise<boolean> {
    for (let [top] = openOverlays(); top; [top] = openOverlays()) {
      if (!isQuestion(top)) putAway(top);
      if (!(await isLeaving(top))) return false;
    }
    return true;
  }

  /** Closes what is open of the page itself. */
  async closeItems(): Promise<void> {
    for (let tries = 0; tries < DEEPEST; tries++) {
      const [top] = this.items(isStacked);
      if (!top) return;
      top.close();
      await pause(SLIDE_MS);
    }
  }

  /** The toolkit would spend the phone's button on what is still closing. */
  private async pressAgain(): Promise<void> {
    while (openOverlays().length && !this.layers().length) await pause(20);
    if (!openOverlays().length) document.dispatchEvent(new Event('backbutton'));
  }

  private keepEntry(): void {
    const isMissing = !entryNow() && !this.isReturning && !hasOwnWayBack();
    if (isMissing && this.layers().length) {
      // The entry below carries the mark, too: a step forward leads elsewhere.
      const over = Date.now();
      history.replaceState({ ...history.state, under: over }, '');
      history.pushState({ ...history.state, over }, '');
    }
    this.entry = entryNow();
  }

  /** The router hears of no step that has closed something. */
  private take(): boolean {
    const isLeaving = !!this.entry && !entryNow() && history.state?.under === this.entry;
    this.entry = entryNow();
    if (hasOwnWayBack() || !(isLeaving || this.isReturning)) return false;
    if (this.isReturning) this.isReturning = false;
    else this.step();
    return true;
  }

  private step(): void {
    const [top, ...others] = this.layers();
    if (!top) {
      history.back();
    } else if (top() === false || others.length) {
      this.isReturning = true;
      history.forward();
    }
  }

  /** All that is open, from the top down. */
  private layers(isMeant = isStacked): Layer[] {
    const over = [
      ...dialogsInUse().map((dialog) => [dialog, () => close(dialog)] as const),
      ...menusInUse().map((menu) => [menu, () => void closeMenu(menu)] as const),
    ];
    return [
      ...over.flatMap(([layer, leave]) => [...openParts(layer), ...pagesOn(layer), leave]),
      ...openParts(null),
      ...this.items(isMeant).map(({ close }) => close),
    ];
  }

  private items(isMeant: (closable: Closable) => boolean): Closable[] {
    return [...this.closables].filter((one) => isMeant(one) && one.isOpen() && one.isInFront());
  }
}

const isStacked = ({ hasAddress }: Closable): boolean => !hasAddress?.();

/** Also those that are closing. */
const openOverlays = (): HTMLElement[] => [...openDialogs(), ...openMenus()];

/** Its reader answers it, or waits for what it announces. */
const isQuestion = (overlay: HTMLElement): boolean => overlay.matches('ion-alert, ion-loading');

function putAway(overlay: HTMLElement): void {
  if (overlay.matches('ion-menu')) void closeMenu(overlay as HTMLIonMenuElement);
  else if (hasOwnWayBack()) pressOwnWayBack();
  else close(overlay as Dialog);
}

async function isLeaving(overlay: HTMLElement): Promise<boolean> {
  let since = Date.now();
  for (let all = openOverlays(); all.includes(overlay); all = openOverlays()) {
    if (isQuestion(all[0])) since = Date.now();
    if (Date.now() - since > PATIENCE) return false;
    await pause(50);
  }
  return true;
}

const entryNow = (): number | undefined => history.state?.over;

/** False when it may stay open: it has an answer of its own to the Escape key, or asks first. */
function close(dialog: Dialog): boolean {
  const { backdropDismiss, canDismiss, style } = dialog;
  if (!backdropDismiss) {
    dialog.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
    return false;
  }
  const mayStay = typeof canDismiss === 'function';
  // The toolkit marks what is closing a moment later, when the next step back may have come.
  if (!mayStay) style.pointerEvents = 'none';
  void dialog
    .dismiss(undefined, 'backdrop')
    .then((isClosed) => isClosed || style.removeProperty('pointer-events'));
  return !mayStay;
}

/** Beside a wide page, which stays in use, a menu is a part of it. */
function openMenus(): HTMLIonMenuElement[] {
  const isOverPage = !!document.querySelector('.menu-content-open');
  return isOverPage ? [...document.querySelectorAll<HTMLIonMenuElement>('ion-menu.show-menu')] : [];
}

const closingMenus = new Set<EventTarget | null>();

const menusInUse = (): HTMLIonMenuElement[] =>
  openMenus().filter((menu) => !closingMenus.has(menu));

/** The toolkit drops what comes while the menu is still opening. */
async function closeMenu(menu: HTMLIonMenuElement): Promise<void> {
  const isClosing = (await menu.close()) || (await menu.isOpen());
  if (isClosing || !menu.matches('.show-menu')) return;
  menu.addEventListener('ionDidOpen', () => void menu.close(), { once: true });
}

/** The pages above the first one on the stack of a dialog or menu; the panel's first one is blank. */
function pagesOn(layer: HTMLElement): Layer[] {
  const stack = layer.querySelector<HTMLIonNavElement>('ion-nav:not(.rightMenuNav)');
  const above = Math.max(0, (stack?.childElementCount ?? 0) - 1);
  return Array<Layer>(above).fill(() => leaveStack(stack, 'pop'));
}
