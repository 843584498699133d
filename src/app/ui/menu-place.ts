import { afterNextRender, DestroyRef, ElementRef, inject } from '@angular/core';
import { FabService } from './fab.service';

/**
 * Hides the floating menu while the calling editor is in view, because the editor takes its place.
 * `notify` is called with true when the menu is hidden, and with false when it is shown again.
 */
export function hideFloatingMenu(notify: (hasPlace: boolean) => void = () => undefined): void {
  const fab = inject(FabService);
  const host: HTMLElement = inject(ElementRef).nativeElement;
  let hasPlace = false;
  const take = (isSeen: boolean) => {
    if (isSeen === hasPlace) return;
    hasPlace = isSeen;
    fab.setVisilibility(isSeen ? 'hidden' : 'visible', host);
    notify(isSeen);
  };
  take(true);
  // An observer, because effects don't run while the page is hidden.
  const sizes = new ResizeObserver(([{ contentRect }]) => take(contentRect.width > 0));
  afterNextRender(() => sizes.observe(host.closest('.ion-page') ?? host));
  inject(DestroyRef).onDestroy(() => {
    sizes.disconnect();
    take(false);
  });
}
