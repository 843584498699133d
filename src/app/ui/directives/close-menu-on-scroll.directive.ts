import { Directive, ElementRef, inject } from '@angular/core';
import { FabService } from '../fab.service';

/**
 * Folds the floating menu when the element that carries it scrolls; a content area of the toolkit
 * must send its scroll events.
 */
@Directive({
  selector: '[closeMenuOnScroll]',
  host: { '(ionScroll)': 'onContentScroll()' },
})
export class CloseMenuOnScrollDirective {
  private readonly fab = inject(FabService);

  constructor() {
    // Past the framework, which would look for changes with every event.
    const host: HTMLElement = inject(ElementRef).nativeElement;
    host.addEventListener('scroll', () => this.onContentScroll(), { passive: true });
  }

  protected onContentScroll(): void {
    this.fab.fabMessages.next('closeIfOpen');
  }
}
