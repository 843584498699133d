/**
 * Keeps the screen on until the work is done, because a phone that locks itself stops the app. Does
 * nothing if the browser can't, or refuses to save power.
 */
export async function keepAwake(work: Promise<unknown>): Promise<void> {
  const { wakeLock } = navigator as { wakeLock?: WakeLock };
  if (!wakeLock) return;
  const locks: Promise<WakeLockSentinel | undefined>[] = [];
  const lock = () => {
    if (!document.hidden) locks.push(wakeLock.request('screen').catch(() => undefined));
  };
  lock();
  // The browser ends the lock when the user leaves the page for a moment.
  document.addEventListener('visibilitychange', lock);
  await work.catch(() => undefined);
  document.removeEventListener('visibilitychange', lock);
  for (const held of await Promise.all(locks)) void held?.release();
}
