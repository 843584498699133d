import { pause } from '../pause';

/** Pause before a press is repeated; ms. */
const AGAIN = 100;

/**
 * Makes a press on a phone's Back button count even if it comes right after the start. The toolkit
 * notices presses only after the phone has had a quiet moment. On a slow phone, that can be seconds
 * after the page has appeared. Until then, this function repeats each press.
 */
export function keepEarlyBack(page: Document = document): void {
  let isListening = false;
  /** The latest press. The toolkit handles each press while its event is being dispatched. */
  let last = { isHandled: false };
  page.addEventListener('ionBackButton', () => (last.isHandled = isListening = true));
  page.addEventListener('backbutton', async (event) => {
    const press = (last = { isHandled: false });
    if (isListening && !(event instanceof RepeatedPress)) return;
    await pause(AGAIN);
    if (!press.isHandled) page.dispatchEvent(new RepeatedPress('backbutton'));
  });
}

class RepeatedPress extends Event {}
