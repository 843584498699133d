import { computed, inject, Injectable, linkedSignal } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { injectWidth } from '../../ui/own-width';
import { columnsFor } from './folder-grid';

const MOST_COLUMNS = 10;

/** Number of columns in which a folder shows its cards. */
@Injectable()
export class CardSize {
  private readonly isDesktop = inject(Platform).is('desktop');

  /** Width of the page in px; 0 before the first layout. */
  readonly width = injectWidth();
  /** Depends on the page's width until the user changes the size of the cards. */
  readonly columns = linkedSignal(() => columnsFor(this.width() || innerWidth));
  private readonly canChange = computed(() => this.isDesktop && this.width() > 768);
  readonly canShrink = computed(() => this.canChange() && this.columns() < MOST_COLUMNS);
  readonly canGrow = computed(() => this.canChange() && this.columns() > 2);

  /** Adds a column for smaller cards, or removes one for larger cards. */
  resize(more: 1 | -1): void {
    this.columns.update((columns) => columns + more);
  }
}
