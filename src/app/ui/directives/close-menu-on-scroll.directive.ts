import { Directive, ElementRef, inject } from '@angular/core';
import { FabService } from '../fab.service';

/**
 * Folds the floating menu when the element that carries it scrolls; a content area of the toolkit
 * must send its scroll events.
 */
@Directive({ selector: '[closeMenuOnScroll]' })
export class CloseMenuOnScrollDirective {
  private readonly fab = inject(FabService);

  constructor() {
    const host: HTMLElement = inject(ElementRef).nativeElement;
    // Past the framework, which would look for changes with every event.
    for (const event of ['scroll', 'ionScroll']) {
      host.addEventListener(event, () => this.fab.fabMessages.next('closeIfOpen'), {
        passive: true,
      });
    }
  }
}
