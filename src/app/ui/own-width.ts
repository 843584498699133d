import {
  afterNextRender,
  DestroyRef,
  ElementRef,
  inject,
  type Signal,
  signal,
} from '@angular/core';

/**
 * Returns the width in px of the component, or of an element in it: 0 before the first layout.
 * While the element is hidden, the last width stays.
 */
export function injectWidth(part?: () => HTMLElement): Signal<number> {
  const host: HTMLElement = inject(ElementRef).nativeElement;
  const width = signal(0);
  const sizes = new ResizeObserver(([{ target }]) => {
    const { offsetWidth } = target as HTMLElement;
    if (offsetWidth) width.set(offsetWidth);
  });
  afterNextRender(() => sizes.observe(part?.() ?? host));
  inject(DestroyRef).onDestroy(() => sizes.disconnect());
  return width.asReadonly();
}
