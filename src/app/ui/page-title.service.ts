import { Location } from '@angular/common';
import { DestroyRef, effect, inject, Service } from '@angular/core';
import { debounceTime, Subject } from 'rxjs';
import { frontPage, headingIn, isUsable, isShown } from '../core/focus/in-use';
import { openWithHost } from '../core/focus/opened';
import { onDialogs } from '../core/ionic/layers';
import { announce } from './announce';
import { capitalizeWords, htmlToText } from './texts';

const APP = 'Kestrova';
/** Time in ms that something needs to appear after it was opened. */
const ARRIVAL = 100;

interface Item {
  host: Element;
  name: () => string | undefined;
}

/** Sets the window's title to the name of the open item or section. */
@Service()
export class PageTitleService {
  /** Name of the section in view. */
  section = '';
  private name = '';
  private shown: Item | undefined;
  private readonly items = new Set<Item>();
  private readonly changes = new Subject<void>();
  /** Watches for a heading that appears late. */
  private readonly late = new MutationObserver(() => this.look());

  constructor() {
    this.changes.pipe(debounceTime(ARRIVAL)).subscribe(() => this.update());
    inject(Location).onUrlChange(() => this.look());
    document.addEventListener('ionViewDidEnter', () => this.look(), { capture: true });
    // Another page may have come into view under the dialog.
    onDialogs('DidDismiss', () => this.look());
  }

  /** Registers a component that shows an item. Returns a function that removes it. */
  add(item: Item): () => void {
    this.items.add(item);
    return () => {
      this.items.delete(item);
      this.look();
    };
  }

  /** Call this when something was opened, closed or renamed. */
  look(): void {
    this.changes.next();
  }

  private update(): void {
    // If a dialog opens right at the start, the title comes from the page below it.
    const page = frontPage() ?? (this.name ? undefined : frontPage(isShown));
    const section = page?.closest('page-tabs') ? this.section : '';
    const heading = page && headingIn(page, isShown)?.textContent;
    const isNamed = ({ host, name }: Item) => !!name() && isUsable(host);
    const item = [...this.items].filter(isNamed).at(-1);
    const name = capitalizeWords(htmlToText(item?.name() || section || heading || '').trim());
    this.late.disconnect();
    if (!name) this.late.observe(document.body, { childList: true, subtree: true });
    else if (name !== this.name) {
      document.title = name !== APP ? `${name} – ${APP}` : APP;
      // If the focus is on a heading, screen readers read the name anyway.
      const isRead = document.activeElement?.matches(':is(h1, h2, h3)');
      if (item && item === this.shown && !isRead) announce(name);
      this.name = name;
    }
    this.shown = item;
  }
}

/**
 * Names the window after the calling component's item, category or folder while that is in view,
 * and moves the focus to its heading when the user opens it.
 */
export function titleWindow(name: () => string | undefined): void {
  const titles = inject(PageTitleService);
  inject(DestroyRef).onDestroy(titles.add({ host: openWithHost(), name }));
  effect(() => {
    name();
    titles.look();
  });
}
