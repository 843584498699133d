import { afterNextRender, DestroyRef, ElementRef, inject } from '@angular/core';
import { FabService } from './fab.service';

/**
 * For an editor in the page: the floating menu gives it its place for as long as it can be seen, and not
 * while another page is looked at. `tell` hears whether it has the place.
 */
export function takeMenuPlace(tell: (hasPlace: boolean) => void = () => undefined): void {
  const fab = inject(FabService);
  const host: HTMLElement = inject(ElementRef).nativeElement;
  let hasPlace = false;
  const take = (isSeen: boolean) => {
    if (isSeen === hasPlace) return;
    hasPlace = isSeen;
    fab.setVisilibility(isSeen ? 'hidden' : 'visible');
    tell(isSeen);
  };
  take(true);
  // At once: nothing of a page that is out of sight is drawn anew, and its effects wait.
  const sizes = new ResizeObserver(([{ contentRect }]) => take(contentRect.width > 0));
  afterNextRender(() => sizes.observe(host.closest('.ion-page') ?? host));
  inject(DestroyRef).onDestroy(() => {
    sizes.disconnect();
    take(false);
  });
}
