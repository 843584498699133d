/**
 * Has the tabs of a browser do a work one after the other. A tab that waits longer than its patience (in
 * ms), or can't know of others, does it at once.
 */
export async function inTurn<T>(
  name: string,
  work: () => Promise<T>,
  patience = 10_000,
): Promise<T> {
  const { locks } = navigator as { locks?: LockManager };
  if (!locks) return work();
  let hasBegun = false;
  const begin = () => {
    hasBegun = true;
    return work();
  };
  return locks.request(name, { signal: AbortSignal.timeout(patience) }, begin).catch((error) => {
    if (hasBegun) throw error;
    return work();
  });
}

/**
 * Whether no other tab has claimed the name. It is this one's then, until `end` or until the tab is
 * gone. A tab that can't know of others gets every name.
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

/** To the same page in other tabs; none where it can't reach them. */
export const openChannel = (name: string): BroadcastChannel | undefined =>
  typeof BroadcastChannel === 'undefined' ? undefined : new BroadcastChannel(name);

const WORK = 'kestrova-work';

/** Lets the other tabs know of a work that ends with the session, until it is done. */
export async function announceWork(work: Promise<unknown>): Promise<void> {
  const { locks } = navigator as { locks?: LockManager };
  const done = work.catch(() => undefined);
  await locks?.request(WORK, { mode: 'shared' }, () => done).catch(() => undefined);
}

/** Whether any tab has such a work under way. */
export async function isWorkUnderWay(): Promise<boolean> {
  const { locks } = navigator as { locks?: LockManager };
  const held = (await locks?.query().catch(() => undefined))?.held ?? [];
  return held.some(({ name }) => name === WORK);
}
