import { computed, inject, Injectable, signal } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { injectWidth } from '../../ui/own-width';
import { columnsFor } from './folder-grid';

const LEAST_COLUMNS = 2;
const MOST_COLUMNS = 10;

/** Number of columns in which a folder shows its cards. */
@Injectable()
export class CardSize {
  private readonly isDesktop = inject(Platform).is('desktop');

  /** Width of the page in px; 0 before the first layout. */
  readonly width = injectWidth();
  private readonly canChange = computed(() => this.isDesktop && this.width() > 768);
  /** Number of columns that the user has added, or removed if negative. */
  private readonly more = signal(0);
  /**
   * Depends on the page's width. On a narrow page, such as beside an open item, the user's choice
   * waits until the page is wide again.
   */
  readonly columns = computed(() => {
    const usual = columnsFor(this.width() || innerWidth);
    if (!this.canChange()) return usual;
    return Math.min(MOST_COLUMNS, Math.max(LEAST_COLUMNS, usual + this.more()));
  });
  readonly canShrink = computed(() => this.canChange() && this.columns() < MOST_COLUMNS);
  readonly canGrow = computed(() => this.canChange() && this.columns() > LEAST_COLUMNS);

  /** Adds a column for smaller cards, or removes one for larger cards. */
  resize(change: 1 | -1): void {
    this.more.set(this.columns() - columnsFor(this.width()) + change);
  }
}
