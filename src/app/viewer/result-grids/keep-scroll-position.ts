import type { CdkVirtualScrollViewport } from '@angular/cdk/scrolling';
import { afterNextRender, effect, inject, Injector, type Signal, untracked } from '@angular/core';

/** Number of cards in a row, and height of a row in px. */
interface Rows {
  columns: number;
  height: number;
}

/**
 * Keeps the same cards visible when the number or height of the rows changes, for example because a
 * column opens or closes beside them. The card at the index `opened` stays visible if it was.
 */
export function keepScrollPosition(
  viewport: Signal<CdkVirtualScrollViewport | undefined>,
  rows: Signal<Rows>,
  opened: () => number | undefined,
): void {
  const injector = inject(Injector);
  let before: Rows | undefined;
  effect(() => {
    const [last, { columns, height }] = [before, rows()];
    before = { columns, height };
    if (!last || (last.columns === columns && last.height === height)) return;
    const list = untracked(viewport);
    if (!list) return;
    const firstRow = Math.floor(list.measureScrollOffset() / last.height);
    const rowsInSight = list.getViewportSize() / last.height;
    const card = untracked(opened) ?? -1;
    const openedRow = Math.floor(card / last.columns);
    const isInSight = openedRow >= firstRow && openedRow <= firstRow + rowsInSight;
    const index = isInSight ? card : firstRow * last.columns;
    afterNextRender(() => list.scrollToIndex(Math.floor(index / columns)), { injector });
  });
}
