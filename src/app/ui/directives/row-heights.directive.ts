import {
  type CdkVirtualScrollViewport,
  VIRTUAL_SCROLL_STRATEGY,
  type VirtualScrollStrategy,
} from '@angular/cdk/scrolling';
import { afterRenderEffect, Directive, effect, inject, input } from '@angular/core';
import { distinctUntilChanged, Subject } from 'rxjs';

/** Rows within this distance above and below the visible part are drawn, too; px. */
const AHEAD = 600;

class KnownHeights implements VirtualScrollStrategy {
  private viewport: CdkVirtualScrollViewport | undefined;
  /** Top of each row, and bottom of the last one; px. */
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

  /** Returns the row at a position, by binary search. */
  private rowAt(top: number): number {
    let [low, high] = [0, Math.max(0, this.starts.length - 2)];
    while (low < high) {
      const middle = Math.ceil((low + high) / 2);
      if (this.starts[middle] <= top) low = middle;
      else high = middle - 1;
    }
    return low;
  }
}

/** For a long list whose rows have different heights, all of them known, in px. */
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
      // After the list is drawn: a change during that would put the rows in the wrong place.
      read: () => this.appRowHeights() && this.strategy.onContentScrolled(),
    });
  }

  /** Returns the top of a row; px. */
  startOf(row: number): number {
    return this.strategy.startOf(row);
  }
}
