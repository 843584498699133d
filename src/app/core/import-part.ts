import { signal } from '@angular/core';
import { isPressed, sleep } from './timing';

/** Pauses before a part that failed is requested again; ms. */
const RETRY_DELAYS_MS = [1000, 3000];

/** How often each part of the app has failed to load. */
const failures = new Map<string, number>();

/** Parts that failed to load and have not loaded since. */
const missing = new Set<string>();
/** The window gets this event when the last missing part has loaded. */
export const ALL_LOADED = 'all-parts-loaded';

/** How many parts are loading because the user has pressed something. */
const wanted = signal(0);
export const partsWanted = wanted.asReadonly();

/**
 * Loads a part of the app, and tries again if it fails while the device is online.
 * `tools/join-chunks.ts` lets the built scripts call this function instead of `import`.
 *
 * Firefox and older Chrome remember a failed import until the page reloads, so the next try uses
 * another address. A part that others include (`isIncluded`) keeps its address, because the page
 * would otherwise have two copies of it.
 */
export async function importPart(address: string, isIncluded?: boolean): Promise<unknown> {
  const isByPress = isPressed();
  if (isByPress) wanted.update((count) => count + 1);
  try {
    for (let tries = 0; ; tries++) {
      const failed = isIncluded ? 0 : (failures.get(address) ?? 0);
      try {
        const part = await import(/* @vite-ignore */ failed ? `${address}?${failed}` : address);
        if (missing.delete(address) && !missing.size) dispatchEvent(new Event(ALL_LOADED));
        return part;
      } catch (error) {
        failures.set(address, failed + 1);
        missing.add(address);
        if (tries === RETRY_DELAYS_MS.length || !navigator.onLine) throw error;
        await sleep(RETRY_DELAYS_MS[tries]);
      }
    }
  } finally {
    if (isByPress) wanted.update((count) => count - 1);
  }
}
