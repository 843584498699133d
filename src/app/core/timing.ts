export function sleep(ms: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, ms));
}

/** Resolves when the browser is idle, or after `timeout` ms at the latest. */
export function idle(timeout?: number): Promise<void> {
  const { requestIdleCallback } = globalThis;
  return new Promise((resolve) => {
    // Some web views can't tell when they are idle.
    if (requestIdleCallback) requestIdleCallback(() => resolve(), { timeout });
    else setTimeout(resolve);
  });
}

/** Time for which the effects of a press may need the processor; ms. */
const PRESS_MS = 1000;
let lastPress = -PRESS_MS;
addEventListener('click', () => (lastPress = performance.now()), { capture: true });

/** Whether the effects of the last press may still need the processor. */
export const isPressed = (): boolean => performance.now() < lastPress + PRESS_MS;

/** Resolves when the browser is idle and no press is still being handled. */
export async function unhurried(): Promise<void> {
  do {
    await sleep(Math.max(0, lastPress + PRESS_MS - performance.now()));
    await idle();
  } while (isPressed());
}

let isFingerDown = false;
for (const eventType of ['pointerdown', 'pointerup', 'pointercancel'])
  addEventListener(eventType, () => (isFingerDown = eventType === 'pointerdown'), {
    capture: true,
    passive: true,
  });

/** Resolves when no finger is on the screen, so that nothing opens under it. */
export async function released(): Promise<void> {
  while (isFingerDown) await sleep(FRAME_MS);
}

/** Longer than any frame takes; ms. A hidden page draws no frames. */
const FRAME_MS = 100;

/** Resolves when the browser has drawn all changes made so far. */
export function afterNextPaint(): Promise<void> {
  return new Promise((resolve) => {
    requestAnimationFrame(() => setTimeout(resolve));
    setTimeout(resolve, FRAME_MS);
  });
}
