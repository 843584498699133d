import { Directive, ElementRef, inject, input } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { tryAgain } from '../../core/late-part';
import { OfflineService } from '../../core/offline.service';

/** A button that presses itself once the line is back: what failed meanwhile loads without being asked. */
@Directive({ selector: '[tryAgain]', host: { '(click)': 'bringRest()' } })
export class TryAgainDirective {
  /** Whether it is such a button at the moment. */
  readonly tryAgain = input<boolean | ''>('');

  constructor() {
    const button: HTMLElement = inject(ElementRef).nativeElement;
    inject(OfflineService)
      .reconnected.pipe(takeUntilDestroyed())
      .subscribe(() => {
        // Pages that were left stay as they are.
        if (this.tryAgain() !== false && button.offsetParent) button.click();
      });
  }

  /** Parts and pictures of the page were lost with it. */
  protected bringRest(): void {
    if (this.tryAgain() !== false) tryAgain();
  }
}
