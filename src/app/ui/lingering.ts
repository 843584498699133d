import { computed, effect, type Signal, signal, untracked } from '@angular/core';
import { painted, pause } from '../core/pause';

/** A column's way out of a phone's screen, in ms. */
export const SLIDE_MS = 500;

/**
 * What a column shows that takes `ms` to slide in and out: it is built once the column has set out,
 * which the browser then moves by itself, and stays until it is out of sight.
 */
export function lingering<T>(
  source: Signal<T | undefined>,
  ms: () => number,
): Signal<T | undefined> {
  const last = signal<T | undefined>(undefined);
  const slides = () => untracked(ms) > 0;
  effect((onCleanup) => {
    const value = source();
    if (value !== undefined && (untracked(last) !== undefined || !slides())) {
      last.set(value);
      return;
    }
    let isOver = false;
    const next = value === undefined ? pause(untracked(ms)) : painted();
    void next.then(() => isOver || last.set(value));
    onCleanup(() => (isOver = true));
  });
  return computed(() => (last() === undefined && slides() ? undefined : (source() ?? last())));
}
