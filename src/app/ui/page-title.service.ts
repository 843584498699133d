import { Location } from '@angular/common';
import { DestroyRef, effect, ElementRef, inject, Service } from '@angular/core';
import { debounceTime, Subject } from 'rxjs';
import { FIELD, frontPage, headingIn, isInUse, isShown } from '../core/focus/in-use';
import {
  entryOf,
  findAgain,
  isFocusLost,
  lead,
  pressedAgain,
  pressedControl,
  readersPlace,
  titleIn,
} from '../core/focus/reader';
import { LAYERS, onDialogs } from '../core/toolkit/layers';
import { announce } from './announce';
import { capitalizeWords, shownText } from './texts';

const APP = 'Kestrova';
/** Until what has been opened stands there; ms. */
const ARRIVAL = 100;
/** How often a page without a name or a heading is looked at again. */
const LOOKS = 60;
/** So many looks long something else may still come. */
const PATIENCE = 10;

interface Item {
  host: Element;
  name: () => string | undefined;
}

/**
 * Titles the window by the open item or section, and leads the reader along: to the heading of what has
 * opened, and back to the control that opened it once it is closed.
 */
@Service()
export class PageTitleService {
  /** The name of the section in front. */
  section = '';
  private name = '';
  private looks = 0;
  private readonly items = new Set<Item>();
  private readonly changes = new Subject<void>();
  /** The page, dialogs and menus: in each of them something else can come to the front. */
  private readonly changed = new Set<Element>();
  private readonly fronts = new WeakMap<Element, Element>();
  /** Find what has opened a page or an item. */
  private readonly openers = new WeakMap<Element, () => HTMLElement | undefined>();

  constructor() {
    this.changes.pipe(debounceTime(ARRIVAL)).subscribe(() => this.update());
    inject(Location).onUrlChange(() => this.look());
    // A page that comes to the front is told so, and so is what it lies in.
    const told = ({ target }: Event) => this.look(target as Element);
    document.addEventListener('ionViewDidEnter', told, { capture: true });
    document.addEventListener('ionDidOpen', ({ target }) => this.note(target as Element));
    // Another page may have come below a dialog.
    onDialogs('DidDismiss', () => this.look());
  }

  /** Whatever shows an item names it, for as long as it is there. */
  add(item: Item): () => void {
    this.items.add(item);
    return () => {
      this.items.delete(item);
      this.look(item.host);
    };
  }

  /** Something has opened or closed in the layer of that place, or has another name. */
  look(place?: Element): void {
    this.looks = 0;
    this.changed.add(layerOf(place));
    this.changes.next();
  }

  /** A menu's pages were there before it opened. */
  private note(menu: Element): void {
    const page = pageIn(menu);
    if (!page) return;
    this.fronts.set(menu, page);
    this.openers.set(page, () => undefined);
  }

  private update(): void {
    const name = this.nameInFront();
    const isRenamed = !!name && name !== this.name;
    // The first page is read anyway.
    const isFirst = !this.name;
    if (isRenamed) {
      this.name = name;
      document.title = name !== APP ? `${name} – ${APP}` : APP;
    }
    for (const layer of this.changed) {
      if (this.follow(layer, isRenamed && !isFirst)) this.changed.delete(layer);
    }
    // A page may have its name and its heading late.
    if (this.changed.size && this.looks++ < LOOKS) this.changes.next();
    else this.changed.clear();
  }

  private nameInFront(): string {
    // A dialog that opens at once may lie over a page that has no name yet.
    const page = frontPage() ?? (this.name ? undefined : frontPage(isShown));
    const section = page?.closest('page-tabs') ? this.section : '';
    const heading = page && headingIn(page, isShown)?.textContent;
    const name = this.itemIn()?.name() || section || heading || '';
    return capitalizeWords(shownText(name).trim());
  }

  private itemIn(layer?: Element): Item | undefined {
    const isMeant = ({ host, name }: Item) =>
      (!layer || layerOf(host) === layer) && !!name() && isInUse(host);
    return [...this.items].filter(isMeant).at(-1);
  }

  /** False while nothing stands there yet. */
  private follow(layer: Element, isRenamed: boolean): boolean {
    const front = this.itemIn(layer)?.host ?? pageIn(layer);
    const before = this.fronts.get(layer);
    if (!front) return true;
    if (!this.name) return false;
    if (front === before && !isRenamed) {
      // What was on its way has been closed before it came.
      lead(pressedAgain());
      const isGone = isFocusLost() ? !!readersPlace() : pressedControl()?.isConnected === false;
      return !isGone || this.looks > PATIENCE;
    }
    const pressed = pressedControl();
    const opener = before && this.openers.get(before)?.();
    const isNewPress = !!pressed && pressed !== opener && isInUse(pressed);
    const isReturn = this.openers.has(front) && !isNewPress;
    const way = findAgain(before && (pressed ?? readersPlace()));
    if (before && isFree(front)) {
      const back = isReturn ? opener : undefined;
      // What has been pressed may still be on its way.
      const isThere = back ?? (titleIn(front) && (!isReturn || this.looks > PATIENCE));
      if (!isThere && this.looks < LOOKS) return false;
      lead(back ?? entryOf(front));
    } else if (isRenamed) announce(this.name);
    if (!isReturn && front !== before) this.openers.set(front, way);
    this.fronts.set(layer, front);
    return true;
  }
}

const layerOf = (place?: Element): Element => place?.closest(LAYERS) ?? document.body;

const pageIn = (layer: Element): Element | undefined =>
  layer === document.body
    ? frontPage()
    : [...layer.querySelectorAll('ion-nav > .ion-page')].filter(isInUse).at(-1);

/** Nobody is led away from a field, nor from elsewhere by what has opened by itself. */
function isFree(front: Element): boolean {
  const focused = document.activeElement;
  if (isFocusLost() || !focused || !isInUse(focused)) return true;
  return !front.contains(focused) && !focused.matches(FIELD) && !!pressedControl();
}

/**
 * For a component that shows an item, a category or a folder: while it is in front the window is called
 * by it, and whoever opens it is led to its heading.
 */
export function titleWindow(name: () => string | undefined): void {
  const titles = inject(PageTitleService);
  const host: HTMLElement = inject(ElementRef).nativeElement;
  host.dataset['opened'] = '';
  inject(DestroyRef).onDestroy(titles.add({ host, name }));
  effect(() => {
    name();
    titles.look(host);
  });
}
