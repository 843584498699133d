import {
  booleanAttribute,
  DestroyRef,
  Directive,
  effect,
  ElementRef,
  inject,
  input,
  signal,
} from '@angular/core';

/** Distance from the visible part of the scroll area within which a row counts as near. */
const AHEAD = '1000px 0px';

/** One observer for each scroll area, and a callback for each row. */
const watchers = new WeakMap<Element, IntersectionObserver>();
const callbacks = new WeakMap<Element, () => void>();

/**
 * Sets `isNear` once a row is almost in view: `<li appNear #row="near">` then draws its content
 * with `@if (row.isNear())`. Until then the row's style must give it a height.
 */
@Directive({ selector: '[appNear]', exportAs: 'near' })
export class NearDirective {
  /** Set this on rows that are in view from the start, to draw them at once. */
  readonly appNear = input(false, { transform: booleanAttribute });
  readonly isNear = signal(false);

  private readonly row: HTMLElement = inject(ElementRef).nativeElement;
  private watcher: IntersectionObserver | undefined;

  constructor() {
    effect(() => {
      if (this.appNear()) this.arrive();
    });
    void this.watch();
    inject(DestroyRef).onDestroy(() => this.leave());
  }

  private async watch(): Promise<void> {
    // The row is not in the page until it was first drawn.
    await Promise.resolve();
    const area = await this.row.closest('ion-content')?.getScrollElement();
    if (this.isNear() || !this.row.isConnected) return;
    this.watcher = watcherOf(area ?? document.documentElement);
    callbacks.set(this.row, () => this.arrive());
    this.watcher.observe(this.row);
  }

  private arrive(): void {
    this.isNear.set(true);
    this.leave();
  }

  private leave(): void {
    this.watcher?.unobserve(this.row);
    callbacks.delete(this.row);
  }
}

function watcherOf(area: Element): IntersectionObserver {
  const known = watchers.get(area);
  if (known) return known;
  const watcher = new IntersectionObserver(
    (entries) => {
      for (const { isIntersecting, target } of entries)
        if (isIntersecting) callbacks.get(target)?.();
    },
    { root: area === document.documentElement ? null : area, rootMargin: AHEAD },
  );
  watchers.set(area, watcher);
  return watcher;
}
