import { computed, effect, type Signal, signal } from '@angular/core';
import { idle } from '../core/pause';

/** Number of rows drawn in one step, enough to fill the visible part of a list. */
const PORTION = 8;
/** Longest wait for an idle browser before the next step (ms). */
const LONGEST_WAY = 1000;

/**
 * Returns the rows of a long list that are to be drawn: the first ones at once, the others step by
 * step.
 */
export function inPortions<T>(rows: Signal<readonly T[] | undefined>): Signal<T[] | undefined> {
  const count = signal(PORTION);
  effect((onCleanup) => {
    if (count() >= (rows()?.length ?? 0)) return;
    let isOver = false;
    onCleanup(() => (isOver = true));
    void idle(LONGEST_WAY).then(() => {
      if (!isOver) count.update((drawn) => drawn + PORTION);
    });
  });
  return computed(() => rows()?.slice(0, count()));
}
