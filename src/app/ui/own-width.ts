import { DestroyRef, ElementRef, inject, type Signal, signal } from '@angular/core';

/** The component's own width in px: 0 before the first layout, and the last one while it is hidden. */
export function injectWidth(): Signal<number> {
  const host: HTMLElement = inject(ElementRef).nativeElement;
  const width = signal(0);
  const sizes = new ResizeObserver(() => {
    if (host.offsetWidth) width.set(host.offsetWidth);
  });
  sizes.observe(host);
  inject(DestroyRef).onDestroy(() => sizes.disconnect());
  return width.asReadonly();
}
