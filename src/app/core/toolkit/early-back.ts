import { pause } from '../pause';

/** Pause before a press is repeated; ms. */
const AGAIN = 100;

/**
 * Makes a press on a phone's Back button count even if it comes right after the start. The toolkit
 * notices presses only after the phone has had a quiet moment. On a slow phone, that can be seconds
 * after the page has appeared. Until then, this function repeats each press.
 */
export function keepEarlyBack(page: Document = document): void {
  let isHandled = false;
  page.addEventListener('ionBackButton', () => (isHandled = true), { once: true });
  page.addEventListener('backbutton', async () => {
    if (!isHandled) await pause(AGAIN);
    if (!isHandled) page.dispatchEvent(new Event('backbutton'));
  });
}
