/*
 * Searches the keys of the app's IndexedDB from inside the page, without reading the stored
 * values.
 */
import type { Page } from '@playwright/test';

/** Whether the device has stored something whose key contains this text. */
export function isStored(page: Page, text: string): Promise<boolean> {
  return page.evaluate(async (wanted) => {
    const opening = indexedDB.open('kestrova');
    await new Promise((resolve) => (opening.onsuccess = resolve));
    const keys = opening.result.transaction('items').objectStore('items').getAllKeys();
    await new Promise((resolve) => (keys.onsuccess = resolve));
    // An open connection could block a later upgrade or deletion of the database; the fetched keys
    // stay readable.
    opening.result.close();
    return keys.result.some((key) => String(key).includes(wanted));
  }, text);
}
