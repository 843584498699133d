import { DestroyRef, inject, type Signal, signal } from '@angular/core';

/** From this width in px on, there are a top bar, a tab rail and panels beside the content. */
export const WIDE = 768;

export const isNarrow = (): boolean => innerWidth < WIDE;

/**
 * Returns whether the user mainly uses fingers. Gestures that follow every pointer would also take a
 * mouse that marks words or drags a row of cards.
 */
export const injectTouch = (): Signal<boolean> => injectMedia('(pointer: coarse)');

/** Returns whether a media query matches, and updates when the window changes. */
export function injectMedia(query: string): Signal<boolean> {
  const media = matchMedia(query);
  const holds = signal(media.matches);
  const follow = () => holds.set(media.matches);
  media.addEventListener('change', follow);
  inject(DestroyRef).onDestroy(() => media.removeEventListener('change', follow));
  return holds.asReadonly();
}
