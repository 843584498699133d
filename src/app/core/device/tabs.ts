/**
 * Runs the work of a browser's tabs one after the other. A tab that has waited for `timeoutMs` ms
 * starts anyway, and so does every tab if the browser has no locks.
 */
export async function withTabLock<T>(
  name: string,
  work: () => Promise<T>,
  timeoutMs = 10_000,
): Promise<T> {
  const { locks } = navigator as { locks?: LockManager };
  if (!locks) return work();
  let hasBegun = false;
  const begin = () => {
    hasBegun = true;
    return work();
  };
  return locks.request(name, { signal: AbortSignal.timeout(timeoutMs) }, begin).catch((error) => {
    if (hasBegun) throw error;
    return work();
  });
}

/**
 * Claims a name for this tab; resolves to false if another tab has it. The claim lasts until `end`
 * resolves or the tab closes. Without locks in the browser, every claim succeeds.
 */
export async function claim(name: string, end: Promise<void>): Promise<boolean> {
  const { locks } = navigator as { locks?: LockManager };
  if (!locks) return true;
  return new Promise((resolve) => {
    const hold = (lock: Lock | null) => {
      resolve(!!lock);
      return lock ? end : undefined;
    };
    locks.request(name, { ifAvailable: true }, hold).catch(() => resolve(true));
  });
}

/** Opens a channel to the app in other tabs; undefined if the browser has none. */
export const openChannel = (name: string): BroadcastChannel | undefined =>
  typeof BroadcastChannel === 'undefined' ? undefined : new BroadcastChannel(name);

const WORK = 'kestrova-work';

/** Lets other tabs know of work that a sign-out would stop, until it is done. */
export async function announceWork(work: Promise<unknown>): Promise<void> {
  const { locks } = navigator as { locks?: LockManager };
  const done = work.catch(() => undefined);
  await locks?.request(WORK, { mode: 'shared' }, () => done).catch(() => undefined);
}

/** Whether any tab has announced work that is still running. */
export async function isWorkUnderWay(): Promise<boolean> {
  const { locks } = navigator as { locks?: LockManager };
  const held = (await locks?.query().catch(() => undefined))?.held ?? [];
  return held.some(({ name }) => name === WORK);
}
