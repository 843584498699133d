import {
  computed,
  DestroyRef,
  ElementRef,
  inject,
  Injectable,
  linkedSignal,
  signal,
} from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { columnsFor } from './folder-grid';

const MOST_COLUMNS = 10;

/** In how many columns a folder's page lays its cards out. */
@Injectable()
export class CardSize {
  private readonly page: HTMLElement = inject(ElementRef).nativeElement;
  private readonly isDesktop = inject(Platform).is('desktop');

  private readonly width = signal(this.page.parentElement?.clientWidth || innerWidth);
  /** Follows the page's width until the user wants other cards. */
  readonly columns = linkedSignal(() => columnsFor(this.width()));
  private readonly canChange = computed(() => this.isDesktop && this.width() > 768);
  readonly canShrink = computed(() => this.canChange() && this.columns() < MOST_COLUMNS);
  readonly canGrow = computed(() => this.canChange() && this.columns() > 2);

  constructor() {
    const sizes = new ResizeObserver(([{ contentRect }]) => {
      if (contentRect.width) this.width.set(contentRect.width);
    });
    sizes.observe(this.page);
    inject(DestroyRef).onDestroy(() => sizes.disconnect());
  }

  /** One column more for smaller cards, one less for larger ones. */
  resize(more: 1 | -1): void {
    this.columns.update((columns) => columns + more);
  }
}
