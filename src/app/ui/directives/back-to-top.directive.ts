import { afterRenderEffect, Directive, ElementRef, inject, input } from '@angular/core';

/**
 * Scrolls a list back to its top whenever the bound value changes, such as the search term or
 * `[term(), order()]`. Set it on the list or on an element around it.
 */
@Directive({ selector: '[appBackToTop]' })
export class BackToTopDirective {
  readonly appBackToTop = input.required<unknown>();

  constructor() {
    const host: HTMLElement = inject(ElementRef).nativeElement;
    let isFirst = true;
    afterRenderEffect(() => {
      this.appBackToTop();
      if (!isFirst) {
        const lists = host.querySelectorAll('cdk-virtual-scroll-viewport');
        for (const area of [host, ...lists]) area.scrollTop = 0;
      }
      isFirst = false;
    });
  }
}
