import { Directive, ElementRef, inject, input } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { tryAgain } from '../../core/load-when-wanted';
import { OfflineService } from '../../core/offline.service';

/** A "Try again" button that presses itself when the connection is back. */
@Directive({ selector: '[tryAgain]', host: { '(click)': 'bringRest()' } })
export class TryAgainDirective {
  /** Whether the button is for trying again at the moment. */
  readonly tryAgain = input<boolean | ''>('');

  constructor() {
    const button: HTMLElement = inject(ElementRef).nativeElement;
    inject(OfflineService)
      .reconnected.pipe(takeUntilDestroyed())
      .subscribe(() => {
        // Only in the page that is in view.
        if (this.tryAgain() !== false && button.offsetParent) button.click();
      });
  }

  /** Also reloads other parts and pictures of the page that failed. */
  protected bringRest(): void {
    if (this.tryAgain() !== false) tryAgain();
  }
}
