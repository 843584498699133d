import { computed, Directive, input, linkedSignal } from '@angular/core';
import { waitForRetry } from '../../core/load-when-wanted';

/**
 * An image in the toolbar. If it fails to load, its alternative text is shown until a retry
 * succeeds.
 */
@Directive({
  selector: 'img[libLatePicture]',
  host: { '[attr.src]': 'shown()', '[style.font-size.px]': '9', '(error)': 'comeLater()' },
})
export class LatePictureDirective {
  readonly libLatePicture = input<string>();
  private readonly isLost = linkedSignal(() => !this.libLatePicture());
  protected readonly shown = computed(() => (this.isLost() ? null : this.libLatePicture()));

  protected async comeLater(): Promise<void> {
    this.isLost.set(true);
    await waitForRetry();
    this.isLost.set(false);
  }
}
