import { Location } from '@angular/common';
import { DestroyRef, effect, ElementRef, inject, Service } from '@angular/core';
import { debounceTime, Subject } from 'rxjs';
import { announce } from './announce';
import { frontPage, headingIn, isInUse, isShown } from './in-use';
import { capitalizeWords, shownText } from './texts';

const APP = 'Kestrova';
/** Until what has been opened stands there; ms. */
const ARRIVAL = 150;
/** How often a page without a name is looked at again. */
const LOOKS = 40;

interface Item {
  host: Element;
  name: () => string | undefined;
}

/** Titles the window by the open item or section, and has each new page told to who hears the screen. */
@Service()
export class PageTitleService {
  /** The name of the section in front. */
  section = '';
  private name = '';
  private looks = 0;
  private readonly items = new Set<Item>();
  private readonly changes = new Subject<void>();

  constructor() {
    this.changes.pipe(debounceTime(ARRIVAL)).subscribe(() => this.update());
    // A page that comes to the front is told so, and so is what it lies in.
    const told = () => {
      this.looks = 0;
      this.changes.next();
    };
    inject(Location).onUrlChange(told);
    document.addEventListener('ionViewDidEnter', told, { capture: true });
  }

  /** Whatever shows an item names it, for as long as it is there. */
  add(item: Item): () => void {
    this.items.add(item);
    return () => {
      this.items.delete(item);
      this.changes.next();
    };
  }

  changed(): void {
    this.changes.next();
  }

  private update(): void {
    // A dialog that opens at once may lie over a page that has no name yet.
    const page = frontPage() ?? (this.name ? undefined : frontPage(isShown));
    const item = [...this.items].filter(({ host, name }) => name() && isInUse(host)).at(-1);
    // A dialog lies over the page, whose name stays.
    if (!page && !item) return;
    const section = page?.closest('page-tabs') ? this.section : '';
    const heading = page && headingIn(page, isShown)?.textContent;
    const name = capitalizeWords(shownText(item?.name() || section || heading || '').trim());
    // A page may have its heading late.
    if (!name && this.looks++ < LOOKS) this.changes.next();
    if (name) this.looks = 0;
    if (name === this.name) return;
    // The first page is read anyway.
    if (this.name) announce(name);
    this.name = name;
    document.title = name && name !== APP ? `${name} – ${APP}` : APP;
  }
}

/** For a component that shows an item: the window is called by it while it is in front. */
export function titleWindow(name: () => string | undefined): void {
  const titles = inject(PageTitleService);
  const host: HTMLElement = inject(ElementRef).nativeElement;
  inject(DestroyRef).onDestroy(titles.add({ host, name }));
  effect(() => {
    name();
    titles.changed();
  });
}
