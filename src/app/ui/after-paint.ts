import { afterRenderEffect, type Signal, signal } from '@angular/core';

/** The first sight gets this long to itself; ms. */
const HEAD_START = 300;

/**
 * Turns true once a component's first sight stands on the screen: the component itself, or what it
 * waits for. What a reader doesn't see at once comes after it, so that a tap shows its result sooner.
 */
export function injectIsPainted(isThere: () => unknown = () => true): Signal<boolean> {
  const isPainted = signal(false);
  afterRenderEffect((onCleanup) => {
    if (!isThere()) return;
    const timer = setTimeout(() => isPainted.set(true), HEAD_START);
    onCleanup(() => clearTimeout(timer));
  });
  return isPainted.asReadonly();
}
