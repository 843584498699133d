import { Directive, inject } from '@angular/core';
import { FabService } from '../../fab.service';

/** Folds the floating menu when the content area that carries it scrolls; needs its scroll events. */
@Directive({
  selector: '[closeMenuOnScroll]',
  host: { '(ionScroll)': 'onContentScroll()' },
})
export class CloseMenuOnScrollDirective {
  private readonly fab = inject(FabService);

  protected onContentScroll(): void {
    this.fab.fabMessages.next('closeIfOpen');
  }
}
