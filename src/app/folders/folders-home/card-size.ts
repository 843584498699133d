import { computed, inject, Injectable, linkedSignal } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { injectWidth } from '../../ui/own-width';
import { columnsFor } from './folder-grid';

const MOST_COLUMNS = 10;

/** In how many columns a folder's page lays its cards out. */
@Injectable()
export class CardSize {
  private readonly isDesktop = inject(Platform).is('desktop');

  /** 0 before the first layout. */
  readonly width = injectWidth();
  /** Follows the page's width until the user wants other cards. */
  readonly columns = linkedSignal(() => columnsFor(this.width() || innerWidth));
  private readonly canChange = computed(() => this.isDesktop && this.width() > 768);
  readonly canShrink = computed(() => this.canChange() && this.columns() < MOST_COLUMNS);
  readonly canGrow = computed(() => this.canChange() && this.columns() > 2);

  /** One column more for smaller cards, one less for larger ones. */
  resize(more: 1 | -1): void {
    this.columns.update((columns) => columns + more);
  }
}
