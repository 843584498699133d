import { computed, effect, type Signal, signal } from '@angular/core';

/** A column's way out of a phone's screen, in ms. */
export const SLIDE_MS = 500;

/** Keeps a value for `ms` after it has gone, so that it can be seen leaving. */
export function lingering<T>(
  source: Signal<T | undefined>,
  ms: () => number,
): Signal<T | undefined> {
  const last = signal<T | undefined>(undefined);
  effect((onCleanup) => {
    const value = source();
    if (value !== undefined) {
      last.set(value);
      return;
    }
    const gone = setTimeout(() => last.set(undefined), ms());
    onCleanup(() => clearTimeout(gone));
  });
  return computed(() => source() ?? last());
}
