import {
  CdkFixedSizeVirtualScroll,
  CdkVirtualForOf,
  CdkVirtualScrollViewport,
} from '@angular/cdk/scrolling';
import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  computed,
  contentChild,
  inject,
  input,
  output,
  TemplateRef,
  viewChild,
} from '@angular/core';
import { PICTURE_SHAPE, pictureHeight } from '../../ui/cards/picture-shapes';
import type { CardContext } from '../../ui/carousel/card-slider.component';
import { CloseMenuOnScrollDirective } from '../../ui/directives/close-menu-on-scroll.directive';
import { FollowSizeDirective } from '../../ui/directives/follow-size.directive';
import { RowKeysDirective } from '../../ui/directives/row-keys.directive';
import { TextScale } from '../../ui/text-scale';
import { colWidthAt, gridRows } from './grid-rows';
import { keepScrollPosition } from './keep-scroll-position';

/**
 * Shows a list as a grid of cards, of which only the visible rows are rendered. Expects a template
 * for one card.
 */
@Component({
  selector: 'app-card-grid',
  imports: [
    CdkFixedSizeVirtualScroll,
    CdkVirtualForOf,
    CdkVirtualScrollViewport,
    CloseMenuOnScrollDirective,
    FollowSizeDirective,
    NgTemplateOutlet,
    RowKeysDirective,
  ],
  template: `
    <!-- This class lets a dialog's swipe-to-close know that the list scrolls. -->
    <cdk-virtual-scroll-viewport
      class="ion-content-scroll-host"
      appFollowSize
      appRowKeys
      closeMenuOnScroll
      [itemSize]="rowHeight()"
    >
      <div
        *cdkVirtualFor="let row of viewData()"
        class="row"
        [style.height.px]="rowHeight()"
        [style.--columns]="columns()"
      >
        @for (cell of row; track cell.index) {
          <button type="button" (click)="open(cell.index)">
            <ng-container
              *ngTemplateOutlet="card(); context: { $implicit: cell.item, index: cell.index }"
            />
          </button>
        }
      </div>
    </cdk-virtual-scroll-viewport>
  `,
  styleUrls: ['../../ui/long-list.scss', './card-grid.component.scss'],
})
export class CardGridComponent<T> {
  readonly items = input<readonly T[] | null>();
  /** Width of the column that holds the grid, in px. */
  readonly width = input<number>();
  /**
   * Height of the text below a card's picture plus the gap between two rows, in px, for texts of the
   * usual size.
   */
  readonly textHeight = input.required<number>();
  /** Width of the cards' pictures divided by their height. */
  readonly pictureShape = input(PICTURE_SHAPE);
  /** Emits the card's index in the whole list. */
  readonly opened = output<number>();

  protected readonly card = contentChild.required<TemplateRef<CardContext<T>>>(TemplateRef);
  private readonly viewport = viewChild.required(CdkVirtualScrollViewport);
  private readonly colWidth = computed(() => colWidthAt(this.width() ?? 0));
  protected readonly columns = computed(() => Math.floor(100 / this.colWidth()));
  private readonly textScale = inject(TextScale).factor;
  protected readonly rowHeight = computed(
    () =>
      this.textHeight() * this.textScale() +
      pictureHeight(this.width() ?? 0, this.columns(), this.pictureShape()),
  );
  protected readonly viewData = computed(() => gridRows(this.items() ?? [], this.colWidth()));
  private lastOpened: number | undefined;

  constructor() {
    const rows = computed(() => ({ columns: this.columns(), height: this.rowHeight() }));
    keepScrollPosition(this.viewport, rows, () => this.lastOpened);
  }

  protected open(index: number): void {
    this.lastOpened = index;
    this.opened.emit(index);
  }
}
