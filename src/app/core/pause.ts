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

/** What a press brings needs the processor for so long; ms. */
const PRESS = 1000;
let lastPress = -PRESS;
addEventListener('click', () => (lastPress = performance.now()), { capture: true });

/** Resolves when nothing else is to be done, and nobody waits for what was just pressed. */
export async function unhurried(): Promise<void> {
  do {
    await pause(Math.max(0, lastPress + PRESS - performance.now()));
    await idle();
  } while (performance.now() < lastPress + PRESS);
}

let isHeld = false;
for (const sign of ['pointerdown', 'pointerup', 'pointercancel'])
  addEventListener(sign, () => (isHeld = sign === 'pointerdown'), { capture: true, passive: true });

/** Resolves once no finger is on the screen: what opens by itself would come under it. */
export async function released(): Promise<void> {
  while (isHeld) await pause(FRAME);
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
