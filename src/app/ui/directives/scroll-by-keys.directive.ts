import { afterNextRender, DestroyRef, Directive, ElementRef, inject } from '@angular/core';
import { controlsIn } from '../../core/focus/in-use';

/**
 * Makes a page scrollable by keyboard if it may hold nothing but text: its scroll area can be
 * focused while the text doesn't fit and the page has no other control.
 */
@Directive({ selector: '[appScrollByKeys]' })
export class ScrollByKeysDirective {
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private isGone = false;

  constructor() {
    const destroyRef = inject(DestroyRef);
    destroyRef.onDestroy(() => (this.isGone = true));
    afterNextRender(async () => {
      const page = this.host.closest('ion-content');
      const area = await page?.getScrollElement();
      if (!page || !area || this.isGone) return;
      const sizes = new ResizeObserver(() => {
        const isNeeded = area.scrollHeight > area.clientHeight && !controlsIn(page).length;
        if (isNeeded) area.tabIndex = 0;
        else area.removeAttribute('tabindex');
      });
      sizes.observe(area);
      sizes.observe(this.host);
      destroyRef.onDestroy(() => {
        sizes.disconnect();
        area.removeAttribute('tabindex');
      });
    });
  }
}
