import { CdkVirtualForOf, CdkVirtualScrollViewport } from '@angular/cdk/scrolling';
import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  Injector,
  input,
  output,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { ClockService } from '../core/clock.service';
import { animateScroll } from '../ui/animate-scroll';
import { DrillCardComponent } from '../ui/cards/drill-card.component';
import { CloseMenuOnScrollDirective } from '../ui/directives/close-menu-on-scroll.directive';
import { FollowSizeDirective } from '../ui/directives/follow-size.directive';
import { RowHeightsDirective } from '../ui/directives/row-heights.directive';
import { RowKeysDirective } from '../ui/directives/row-keys.directive';
import { TryAgainDirective } from '../ui/directives/try-again.directive';
import { TextScale } from '../ui/text-scale';
import type { Listed } from './community-listing';
import {
  type CommunityRow,
  communityColWidth,
  communityRowHeight,
  communityRows,
  rowOf,
} from './community-rows';

/** Height of the date above a row; px. */
const LABEL = 40;
/** Delay before the grid scrolls to the drawing that the viewer shows; ms. */
const WAIT = 500;
const SCROLL = 300;

type Row = CommunityRow<Listed>;

/** A grid of drawings, grouped by date. Only the visible rows are rendered. */
@Component({
  selector: 'app-community-grid',
  imports: [
    TryAgainDirective,
    CdkVirtualForOf,
    CdkVirtualScrollViewport,
    CloseMenuOnScrollDirective,
    DrillCardComponent,
    FollowSizeDirective,
    IonSpinner,
    RowHeightsDirective,
    RowKeysDirective,
  ],
  templateUrl: './community-grid.component.html',
  styleUrls: ['../ui/long-list.scss', './community-grid.component.scss'],
})
export class CommunityGridComponent {
  private readonly injector = inject(Injector);
  readonly sketches = input.required<readonly Listed[]>();
  /** Width of the column that contains the grid; px. */
  readonly width = input.required<number>();
  /** Index of the drawing that the viewer shows; -1 for none. */
  readonly shown = input(-1);
  readonly more = input<'waiting' | 'loading' | 'failed' | 'end'>('waiting');
  readonly opened = output<number>();
  /** Emits when the next page should be loaded. */
  readonly reachedEnd = output<void>();

  private readonly viewport = viewChild.required(CdkVirtualScrollViewport);
  private readonly rowHeights = viewChild.required(RowHeightsDirective);
  private readonly colWidth = computed(() => communityColWidth(this.width()));
  protected readonly columns = computed(() => Math.floor(100 / this.colWidth() + 1e-9));
  private readonly today = inject(ClockService).today;
  protected readonly rows = computed(() =>
    communityRows(this.sketches(), this.colWidth(), this.today()),
  );
  private readonly textScale = inject(TextScale).factor;
  private readonly rowHeight = computed(() => communityRowHeight(this.width(), this.textScale()));
  protected readonly heights = computed(() => this.rows().map((row) => this.heightOf(row)));
  private lastRows: Row[] = [];
  private lastRowHeight = 0;
  private waiting: ReturnType<typeof setTimeout> | undefined;
  private halt = (): void => undefined;

  constructor() {
    effect(() => {
      const [rows, rowHeight] = [this.rows(), this.rowHeight()];
      untracked(() => this.keepScrollPosition(rows, rowHeight));
    });
    effect(() => {
      if (this.shown() >= 0) untracked(() => this.followViewer());
    });
    const destroyRef = inject(DestroyRef);
    afterNextRender(() => {
      const scrolled = this.viewport().elementScrolled();
      scrolled.pipe(takeUntilDestroyed(destroyRef)).subscribe(() => this.askForMore());
    });
    destroyRef.onDestroy(() => {
      clearTimeout(this.waiting);
      this.halt();
    });
  }

  /** Index of the first visible drawing. */
  get firstIndex(): number {
    return this.lastRows[this.rowInSight()]?.cells[0].loopIndex ?? 0;
  }

  protected heightOf({ isFirst }: Row, height = this.rowHeight()): number {
    return height + (isFirst ? LABEL : 0);
  }

  protected byFirst(_: number, { cells }: Row): number {
    return cells[0].item.content.customPracticeId;
  }

  private rowInSight(): number {
    const top = this.viewport().measureScrollOffset();
    let end = 0;
    return this.lastRows.findIndex((row) => (end += this.heightOf(row, this.lastRowHeight)) > top);
  }

  /**
   * Keeps the visible drawings in place when rows change, because of a new width or a changed list.
   */
  private keepScrollPosition(rows: Row[], rowHeight: number): void {
    const before = this.lastRows;
    const top = before.length ? this.viewport().measureScrollOffset() : 0;
    const row = top ? this.rowInSight() : -1;
    const anchor = before[row]?.cells[0].item.content.customPracticeId;
    const beyond = top ? top - this.rowHeights().startOf(row) : 0;
    this.lastRows = rows;
    this.lastRowHeight = rowHeight;
    const restore = () => {
      const now = rows.findIndex(({ cells }) =>
        cells.some(({ item }) => item.content.customPracticeId === anchor),
      );
      const offset = this.rowHeights().startOf(now) + beyond;
      if (top && now >= 0 && Math.abs(offset - top) > 1) this.viewport().scrollToOffset(offset);
      this.askForMore();
    };
    afterNextRender(restore, { injector: this.injector });
  }

  private askForMore(): void {
    const viewport = this.viewport();
    const size = viewport.getViewportSize();
    if (!size || this.more() !== 'waiting') return;
    // Ask for the next page when less than a screen is left, so that users needn't wait at the end.
    if (viewport.measureScrollOffset('bottom') < size) this.reachedEnd.emit();
  }

  /** Scrolls to the drawing that the viewer shows, after the user has stopped swiping. */
  private followViewer(): void {
    clearTimeout(this.waiting);
    this.waiting = setTimeout(() => {
      const viewport = this.viewport();
      const row = rowOf(this.rows(), this.shown());
      if (row < 0) return;
      const [start, end] = [this.rowHeights().startOf(row), this.rowHeights().startOf(row + 1)];
      const top = viewport.measureScrollOffset();
      if (start >= top && end <= top + viewport.getViewportSize()) return;
      this.halt();
      this.halt = animateScroll(viewport.elementRef.nativeElement, 'scrollTop', start, SCROLL);
    }, WAIT);
  }
}
