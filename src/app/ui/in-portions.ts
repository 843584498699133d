import {
  afterRenderEffect,
  computed,
  effect,
  type ElementRef,
  type Signal,
  signal,
} from '@angular/core';
import { idle } from '../core/timing';

/** Number of rows drawn in one step, enough to fill the visible part of a list. */
const PORTION = 8;
/** Longest wait for an idle browser before the next step (ms). */
const IDLE_TIMEOUT_MS = 1000;
/** Rows within this distance below the visible part are drawn, too. */
const AHEAD = '600px';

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
    void idle(IDLE_TIMEOUT_MS).then(() => {
      if (!isOver) count.update((drawn) => drawn + PORTION);
    });
  });
  return computed(() => rows()?.slice(0, count()));
}

/**
 * The same for a list that may be very long: it is drawn as far as the user has scrolled. `end` is
 * the element after the list; its parent scrolls.
 */
export function asScrolled<T>(
  rows: Signal<readonly T[]>,
  end: Signal<ElementRef<HTMLElement> | undefined>,
): Signal<T[]> {
  const count = signal(PORTION);
  afterRenderEffect((onCleanup) => {
    const mark = end()?.nativeElement;
    if (!mark || count() >= rows().length) return;
    const options = { root: mark.parentElement, rootMargin: AHEAD };
    // Reports at once, and again when the user has scrolled.
    const view = new IntersectionObserver((reports) => {
      if (reports.at(-1)?.isIntersecting) count.update((drawn) => drawn + PORTION);
    }, options);
    view.observe(mark);
    onCleanup(() => view.disconnect());
  });
  return computed(() => rows().slice(0, count()));
}
