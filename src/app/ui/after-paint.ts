import { afterRenderEffect, type Signal, signal } from '@angular/core';

/** Time in ms that the first view gets before the rest is drawn. */
const HEAD_START = 300;

/**
 * Returns a signal that turns true shortly after the component, or what `isReady` waits for, was
 * first drawn. Draw what the user doesn't see at once only then, so that a tap shows its result
 * sooner.
 */
export function injectIsPainted(isReady: () => unknown = () => true): Signal<boolean> {
  const isPainted = signal(false);
  afterRenderEffect((onCleanup) => {
    if (!isReady()) return;
    const timer = setTimeout(() => isPainted.set(true), HEAD_START);
    onCleanup(() => clearTimeout(timer));
  });
  return isPainted.asReadonly();
}
