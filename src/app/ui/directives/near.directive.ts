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

/** How far beyond the visible part of its scrolling area something counts as near. */
const AHEAD = '1000px 0px';

/** One watcher for each scrolling area, and whom it tells. */
const watchers = new WeakMap<Element, IntersectionObserver>();
const told = new WeakMap<Element, () => void>();

/**
 * Tells when a row comes near to being seen, and from then on: `<li appNear #row="near">` draws what it
 * holds with `@if (row.isNear())`. Until then it takes the height that its style gives it.
 */
@Directive({ selector: '[appNear]', exportAs: 'near' })
export class NearDirective {
  /** What is seen at once need not wait for the first look. */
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
    // The row stands in the page only after its first drawing.
    await Promise.resolve();
    const area = await this.row.closest('ion-content')?.getScrollElement();
    if (this.isNear() || !this.row.isConnected) return;
    this.watcher = watcherOf(area ?? document.documentElement);
    told.set(this.row, () => this.arrive());
    this.watcher.observe(this.row);
  }

  private arrive(): void {
    this.isNear.set(true);
    this.leave();
  }

  private leave(): void {
    this.watcher?.unobserve(this.row);
    told.delete(this.row);
  }
}

function watcherOf(area: Element): IntersectionObserver {
  const known = watchers.get(area);
  if (known) return known;
  const watcher = new IntersectionObserver(
    (entries) => {
      for (const { isIntersecting, target } of entries) if (isIntersecting) told.get(target)?.();
    },
    { root: area === document.documentElement ? null : area, rootMargin: AHEAD },
  );
  watchers.set(area, watcher);
  return watcher;
}
