import { afterNextRender, DestroyRef, ElementRef, inject } from '@angular/core';

/**
 * Calls `work` when the component is no longer displayed, such as a video whose place the phone's
 * keyboard needs.
 */
export function onHidden(work: () => void): void {
  const host: HTMLElement = inject(ElementRef).nativeElement;
  const sizes = new ResizeObserver(() => {
    if (!host.offsetWidth) work();
  });
  afterNextRender(() => sizes.observe(host));
  inject(DestroyRef).onDestroy(() => sizes.disconnect());
}
