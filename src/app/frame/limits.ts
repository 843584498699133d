import { DestroyRef, inject, type Signal, signal } from '@angular/core';
import type { Sport } from './sections';

/** From this width in px on: top bar, tab rail, panels beside the content. */
export const WIDE = 768;

export const isNarrow = (): boolean => innerWidth < WIDE;

/** Whether a media query holds, followed as the window changes. */
export function injectMedia(query: string): Signal<boolean> {
  const media = matchMedia(query);
  const holds = signal(media.matches);
  const follow = () => holds.set(media.matches);
  media.addEventListener('change', follow);
  inject(DestroyRef).onDestroy(() => media.removeEventListener('change', follow));
  return holds.asReadonly();
}

/** Sports that have no drills library, by their code. */
const WITHOUT_DRILLS = new Set([4624, 4537, 4622, 4450, 4536]);

export const hasNoDrills = ({ sportCodeId }: Sport): boolean =>
  WITHOUT_DRILLS.has(Number(sportCodeId));
