/** How long one tab waits for another; ms. */
const PATIENCE = 10_000;

/**
 * Has the tabs of a browser do a work one after the other. A tab that waits too long, or can't know of
 * others, does it at once.
 */
export async function inTurn<T>(name: string, work: () => Promise<T>): Promise<T> {
  const { locks } = navigator as { locks?: LockManager };
  if (!locks) return work();
  let hasBegun = false;
  const begin = () => {
    hasBegun = true;
    return work();
  };
  return locks.request(name, { signal: AbortSignal.timeout(PATIENCE) }, begin).catch((error) => {
    if (hasBegun) throw error;
    return work();
  });
}
