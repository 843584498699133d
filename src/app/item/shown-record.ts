import { effect, linkedSignal, type WritableSignal } from '@angular/core';

/** What became of each record that was opened. */
const latest = new WeakMap<object, object>();

/**
 * Returns the record that an item's page shows: at first the opened one, as `begin` returns it. The
 * viewer draws only the slides near the one in view, so changes are kept for when the user comes
 * back to this one.
 */
export function shownRecord<T extends object | undefined>(
  opened: () => T,
  begin = (record: T): T => record,
): WritableSignal<T> {
  const shown = linkedSignal(() => {
    const record = opened();
    return ((record && latest.get(record)) as T) ?? begin(record);
  });
  effect(() => {
    const [record, now] = [opened(), shown()];
    if (record && now) latest.set(record, now);
  });
  return shown;
}
