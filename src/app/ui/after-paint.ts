import { afterNextRender, DestroyRef, inject, type Signal, signal } from '@angular/core';

/**
 * Turns true once a component's first sight stands on the screen. What a reader doesn't see at once
 * waits for it, so that a tap shows its result sooner.
 */
export function injectIsPainted(): Signal<boolean> {
  const isPainted = signal(false);
  let timer: ReturnType<typeof setTimeout> | undefined;
  let frame = 0;
  afterNextRender(() => {
    frame = requestAnimationFrame(() => (timer = setTimeout(() => isPainted.set(true))));
  });
  inject(DestroyRef).onDestroy(() => {
    cancelAnimationFrame(frame);
    clearTimeout(timer);
  });
  return isPainted.asReadonly();
}
