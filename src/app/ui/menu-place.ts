import {
  afterNextRender,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  type Signal,
  signal,
} from '@angular/core';
import { FabService } from './fab.service';

/**
 * For an editor in the page: the floating menu gives it its place for as long as it can be seen, and not
 * while another page is looked at. Tells whether it has the place.
 */
export function takeMenuPlace(): Signal<boolean> {
  const fab = inject(FabService);
  const host: HTMLElement = inject(ElementRef).nativeElement;
  const isSeen = signal(true);
  const sizes = new ResizeObserver(([{ contentRect }]) => isSeen.set(contentRect.width > 0));
  afterNextRender(() => sizes.observe(host.closest('.ion-page') ?? host));
  inject(DestroyRef).onDestroy(() => sizes.disconnect());
  effect((onCleanup) => {
    if (!isSeen()) return;
    fab.setVisilibility('hidden');
    onCleanup(() => fab.setVisilibility('visible'));
  });
  return isSeen.asReadonly();
}
