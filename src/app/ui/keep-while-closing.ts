import { computed, effect, type Signal, signal, untracked } from '@angular/core';
import { afterNextPaint, sleep } from '../core/timing';

/** Time in ms that a column takes to slide in or out on a phone. */
export const SLIDE_MS = 500;

/**
 * Returns the content of a column that slides in and out within `ms`. The content is drawn once the
 * slide has begun, so that it doesn't delay it, and stays until the column is out of sight.
 */
export function keepWhileClosing<T>(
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
    const next = value === undefined ? sleep(untracked(ms)) : afterNextPaint();
    void next.then(() => isOver || last.set(value));
    onCleanup(() => (isOver = true));
  });
  return computed(() => (last() === undefined && slides() ? undefined : (source() ?? last())));
}
