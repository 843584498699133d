import { effect, ErrorHandler, inject, type Signal, signal, untracked } from '@angular/core';
import { fileAddress } from './http/own-addresses';
import { pause } from './pause';

/** How long a part that did not come is left alone while the device believes in its line; ms. */
const PATIENCE = 10_000;

/**
 * True once a part of the app is there, which is asked for as soon as it is wanted. What can't come
 * while the line is down comes when it is back: a deferred view alone gives up after its first try,
 * and its place would stay empty until somebody loads the page anew.
 */
export function latePart(load: () => Promise<unknown>, isWanted: () => boolean): Signal<boolean> {
  const errors = inject(ErrorHandler);
  const isHere = signal(false);
  const asking = effect(() => {
    if (!isWanted()) return;
    asking.destroy();
    untracked(() => void askUntilHere(load, errors).then(() => isHere.set(true)));
  });
  return isHere.asReadonly();
}

async function askUntilHere(load: () => Promise<unknown>, errors: ErrorHandler): Promise<void> {
  for (let tries = 0; ; tries++) {
    try {
      await load();
      return;
    } catch (error) {
      // With a line, the part is gone for good, or somebody ought to know; once a minute will do.
      if (navigator.onLine && tries % 6 === 0) errors.handleError(error);
      await nextTry();
    }
  }
}

/** When to ask again for what did not come: once the line is back, or after a while. */
export async function nextTry(patience = PATIENCE): Promise<void> {
  await Promise.race([isWished('online'), isWished(TRY_AGAIN), pause(patience)]);
}

const TRY_AGAIN = 'try-again';

/** Somebody wants what did not come: all of it is asked for at once. */
export const tryAgain = (): boolean => dispatchEvent(new Event(TRY_AGAIN));

function isWished(by: string): Promise<unknown> {
  return new Promise((resolve) => addEventListener(by, resolve, { once: true }));
}

/** Resolves once a picture that failed can be had after all, as long as somebody waits for it. */
export async function pictureBack(address: string, isWanted: () => boolean): Promise<boolean> {
  for (let patience = PATIENCE; isWanted(); patience *= 2) {
    await nextTry(patience);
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
