import { Location } from '@angular/common';
import { DestroyRef, effect, inject, Service } from '@angular/core';
import { debounceTime, Subject } from 'rxjs';
import { frontPage, headingIn, isInUse, isShown } from '../core/focus/in-use';
import { openWithHost } from '../core/focus/opened';
import { onDialogs } from '../core/toolkit/layers';
import { announce } from './announce';
import { capitalizeWords, shownText } from './texts';

const APP = 'Kestrova';
/** Until what has been opened stands there; ms. */
const ARRIVAL = 100;

interface Item {
  host: Element;
  name: () => string | undefined;
}

/** Titles the window by the open item or section. */
@Service()
export class PageTitleService {
  /** The name of the section in front. */
  section = '';
  private name = '';
  private shown: Item | undefined;
  private readonly items = new Set<Item>();
  private readonly changes = new Subject<void>();
  /** A page may have its heading late. */
  private readonly late = new MutationObserver(() => this.look());

  constructor() {
    this.changes.pipe(debounceTime(ARRIVAL)).subscribe(() => this.update());
    inject(Location).onUrlChange(() => this.look());
    // A page that comes to the front is told so.
    document.addEventListener('ionViewDidEnter', () => this.look(), { capture: true });
    // Another page may have come below a dialog.
    onDialogs('DidDismiss', () => this.look());
  }

  /** Whatever shows an item names it, for as long as it is there. */
  add(item: Item): () => void {
    this.items.add(item);
    return () => {
      this.items.delete(item);
      this.look();
    };
  }

  /** Something has opened or closed, or has another name. */
  look(): void {
    this.changes.next();
  }

  private update(): void {
    // A dialog that opens at once may lie over a page that has no name yet.
    const page = frontPage() ?? (this.name ? undefined : frontPage(isShown));
    const section = page?.closest('page-tabs') ? this.section : '';
    const heading = page && headingIn(page, isShown)?.textContent;
    const isNamed = ({ host, name }: Item) => !!name() && isInUse(host);
    const item = [...this.items].filter(isNamed).at(-1);
    const name = capitalizeWords(shownText(item?.name() || section || heading || '').trim());
    this.late.disconnect();
    if (!name) this.late.observe(document.body, { childList: true, subtree: true });
    else if (name !== this.name) {
      document.title = name !== APP ? `${name} – ${APP}` : APP;
      // Whoever has opened it is led to its heading.
      const isRead = document.activeElement?.matches(':is(h1, h2, h3)');
      if (item && item === this.shown && !isRead) announce(name);
      this.name = name;
    }
    this.shown = item;
  }
}

/**
 * For a component that shows an item, a category or a folder: while it is in front the window is called
 * by it, and whoever opens it is led to its heading.
 */
export function titleWindow(name: () => string | undefined): void {
  const titles = inject(PageTitleService);
  inject(DestroyRef).onDestroy(titles.add({ host: openWithHost(), name }));
  effect(() => {
    name();
    titles.look();
  });
}
