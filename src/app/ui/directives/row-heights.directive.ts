import {
  type CdkVirtualScrollViewport,
  VIRTUAL_SCROLL_STRATEGY,
  type VirtualScrollStrategy,
} from '@angular/cdk/scrolling';
import { afterRenderEffect, Directive, effect, inject, input } from '@angular/core';
import { distinctUntilChanged, Subject } from 'rxjs';

/** So much more than what is in sight is drawn on either side; px. */
const AHEAD = 600;

class KnownHeights implements VirtualScrollStrategy {
  private viewport: CdkVirtualScrollViewport | undefined;
  /** Where each row begins, and where the last one ends. */
  private starts = [0];
  private readonly first = new Subject<number>();
  readonly scrolledIndexChange = this.first.pipe(distinctUntilChanged());

  take(heights: readonly number[]): void {
    this.starts = [0];
    for (const height of heights) this.starts.push(this.starts.at(-1)! + height);
    this.viewport?.setTotalContentSize(this.starts.at(-1)!);
  }

  attach(viewport: CdkVirtualScrollViewport): void {
    this.viewport = viewport;
    this.onDataLengthChanged();
  }

  detach(): void {
    this.first.complete();
    this.viewport = undefined;
  }

  onDataLengthChanged(): void {
    this.viewport?.setTotalContentSize(this.starts.at(-1)!);
    this.onContentScrolled();
  }

  onContentScrolled(): void {
    const { viewport } = this;
    if (!viewport) return;
    const top = viewport.measureScrollOffset();
    const length = viewport.getDataLength();
    const start = this.rowAt(top - AHEAD);
    const end = this.rowAt(top + viewport.getViewportSize() + AHEAD) + 1;
    viewport.setRenderedRange({ start: Math.min(start, length), end: Math.min(end, length) });
    viewport.setRenderedContentOffset(this.startOf(start));
    this.first.next(this.rowAt(top));
  }

  onContentRendered(): void {}
  onRenderedOffsetChanged(): void {}

  scrollToIndex(index: number, behavior: ScrollBehavior): void {
    this.viewport?.scrollToOffset(this.startOf(index), behavior);
  }

  startOf(row: number): number {
    return this.starts[Math.max(0, Math.min(row, this.starts.length - 1))];
  }

  /** The row that stands at a place, found by halves. */
  private rowAt(place: number): number {
    let [low, high] = [0, Math.max(0, this.starts.length - 2)];
    while (low < high) {
      const middle = Math.ceil((low + high) / 2);
      if (this.starts[middle] <= place) low = middle;
      else high = middle - 1;
    }
    return low;
  }
}

/** A long list whose rows have different heights, all of them known, in px. */
@Directive({
  selector: 'cdk-virtual-scroll-viewport[appRowHeights]',
  exportAs: 'rowHeights',
  providers: [{ provide: VIRTUAL_SCROLL_STRATEGY, useFactory: () => new KnownHeights() }],
})
export class RowHeightsDirective {
  readonly appRowHeights = input.required<readonly number[]>();
  private readonly strategy = inject(VIRTUAL_SCROLL_STRATEGY) as KnownHeights;

  constructor() {
    effect(() => this.strategy.take(this.appRowHeights()));
    afterRenderEffect({
      // Amid a drawing of the list its rows would come to stand in the wrong place.
      read: () => this.appRowHeights() && this.strategy.onContentScrolled(),
    });
  }

  /** Where a row begins; px. */
  startOf(row: number): number {
    return this.strategy.startOf(row);
  }
}
