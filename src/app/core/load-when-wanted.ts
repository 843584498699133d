import { effect, ErrorHandler, inject, type Signal, signal, untracked } from '@angular/core';
import { isPageReachable } from './chunk-error-handler';
import { fileAddress } from './http/own-addresses';
import { sleep } from './timing';

/** Pause before a part is requested again while the device seems to be online; ms. */
const RETRY_DELAY_MS = 10_000;

/**
 * Loads a part of the app as soon as it is wanted; the signal is true once it has loaded. After a
 * failure it is requested again, for example when the device is back online. A deferred view alone
 * tries only once, and would stay empty until the page is reloaded.
 */
export function loadWhenWanted(
  load: () => Promise<unknown>,
  isWanted: () => boolean,
): Signal<boolean> {
  const errors = inject(ErrorHandler);
  const isLoaded = signal(false);
  const whenWanted = effect(() => {
    if (!isWanted()) return;
    whenWanted.destroy();
    untracked(() => void loadWithRetry(load, errors).then(() => isLoaded.set(true)));
  });
  return isLoaded.asReadonly();
}

/**
 * Resolves to a part of the app that nobody presses a button for. After a failure it is requested
 * again.
 */
export async function loadWithRetry<T>(load: () => Promise<T>, errors?: ErrorHandler): Promise<T> {
  let isServerBack = false;
  for (let tries = 0; ; tries++) {
    try {
      return await load();
    } catch (error) {
      // While online, the part may be gone for good, so report the error, about once a minute. Also
      // report it once the server is back: some browsers remember a failed file until the page
      // reloads, and `importPart` can't load every file again.
      if (errors && navigator.onLine) {
        let isDue = tries % 6 === 0;
        if (!isDue && !isServerBack) isDue = isServerBack = await isPageReachable();
        if (isDue) errors.handleError(error);
      }
      await waitForRetry();
    }
  }
}

/**
 * Resolves when it is time to try again: the device is back online, the user asks for it, or the
 * pause is over.
 */
export async function waitForRetry(delayMs = RETRY_DELAY_MS): Promise<void> {
  await Promise.race([nextEvent('online'), nextEvent(TRY_AGAIN), sleep(delayMs)]);
}

const TRY_AGAIN = 'try-again';

/** Requests everything again that did not load. */
export const tryAgain = (): boolean => dispatchEvent(new Event(TRY_AGAIN));

function nextEvent(by: string): Promise<unknown> {
  return new Promise((resolve) => addEventListener(by, resolve, { once: true }));
}

/**
 * Resolves to true when a picture that failed can be loaded after all; to false when it is no
 * longer wanted.
 */
export async function pictureBack(address: string, isWanted: () => boolean): Promise<boolean> {
  for (let delayMs = RETRY_DELAY_MS; isWanted(); delayMs *= 2) {
    await waitForRetry(delayMs);
    if (isWanted() && (await canLoad(address))) return isWanted();
  }
  return false;
}

function canLoad(address: string): Promise<boolean> {
  return new Promise((resolve) => {
    const picture = new Image();
    picture.onload = () => resolve(true);
    picture.onerror = () => resolve(false);
    picture.src = fileAddress(address);
  });
}
