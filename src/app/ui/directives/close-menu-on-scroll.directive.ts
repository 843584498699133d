import { Directive, ElementRef, inject } from '@angular/core';
import { FabService } from '../fab.service';

/**
 * Closes the floating menu when this element scrolls. An Ionic content area must send its
 * scroll events.
 */
@Directive({ selector: '[closeMenuOnScroll]' })
export class CloseMenuOnScrollDirective {
  private readonly fab = inject(FabService);

  constructor() {
    const host: HTMLElement = inject(ElementRef).nativeElement;
    // Plain listeners, because the framework would check for changes at every event.
    for (const event of ['scroll', 'ionScroll']) {
      host.addEventListener(event, () => this.fab.fabMessages.next('closeIfOpen'), {
        passive: true,
      });
    }
  }
}
