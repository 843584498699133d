import type { Location } from '@angular/common';

/**
 * Returns the address in the browser's address bar. The content viewer changes it without the
 * router, and puts "/kv" before it.
 */
export const shownAddress = (location: Location): string =>
  location.path().replace(/^\/kv(?=\/)/, '');
