import { computed, effect, type Signal, signal } from '@angular/core';
import { idle } from '../core/pause';

/** Rows that fill what is seen of a list. */
const PORTION = 8;
/** The others come in as many steps, each when nothing else is to be done, or after so long; ms. */
const LONGEST_WAY = 1000;

/** What is drawn of a long list: its first rows at once, and the others bit by bit. */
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
