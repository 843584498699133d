export function pause(ms: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, ms));
}

/** Resolves as soon as nothing else is to be done, at the latest after so long. */
export function idle(timeout?: number): Promise<void> {
  const { requestIdleCallback } = globalThis;
  return new Promise((resolve) => {
    // Not every web view tells when it has time.
    if (requestIdleCallback) requestIdleCallback(() => resolve(), { timeout });
    else setTimeout(resolve);
  });
}

/** Longer than any frame takes; a page that is not in sight has none. */
const FRAME = 100;

/** Resolves once the screen shows what has changed so far. */
export function painted(): Promise<void> {
  return new Promise((resolve) => {
    requestAnimationFrame(() => setTimeout(resolve));
    setTimeout(resolve, FRAME);
  });
}
