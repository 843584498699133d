import { pause } from '../pause';

/** Pause in ms before a press is repeated. */
const AGAIN = 100;

/**
 * Keeps presses on a phone's Back button that come early. The toolkit handles them only after the
 * browser has been idle, on a slow phone seconds after the page has appeared. Until then, each
 * press is repeated.
 */
export function keepEarlyBack(page: Document = document): void {
  let isHandled = false;
  page.addEventListener('ionBackButton', () => (isHandled = true), { once: true });
  page.addEventListener('backbutton', async () => {
    if (!isHandled) await pause(AGAIN);
    if (!isHandled) page.dispatchEvent(new Event('backbutton'));
  });
}
