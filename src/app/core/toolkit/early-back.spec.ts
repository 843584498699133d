/*
 * Plays the toolkit with a listener that joins five seconds late, and counts the presses it
 * handles. Fake timers carry the repeats across that gap without real waiting.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { keepEarlyBack } from './early-back';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('each press on Back counts once, even if the toolkit does not listen yet', async () => {
  const page = document.implementation.createHTMLDocument();
  const handled = vi.fn();
  const press = () => page.dispatchEvent(new Event('backbutton'));
  let isBusy = false;
  keepEarlyBack(page);
  // Each early press repeats on its own until one of its repeats is handled, so two presses end as
  // two, not one.
  press();
  press();
  await vi.advanceTimersByTimeAsync(5000);
  page.addEventListener('backbutton', () => {
    if (!isBusy) page.dispatchEvent(new Event('ionBackButton'));
  });
  page.addEventListener('ionBackButton', handled);
  await vi.advanceTimersByTimeAsync(1000);
  expect(handled).toHaveBeenCalledTimes(2);
  press();
  await vi.advanceTimersByTimeAsync(1000);
  expect(handled).toHaveBeenCalledTimes(3);

  // The toolkit ignores a press while it still handles the last one.
  isBusy = true;
  // The toolkit has been heard by now, so this press isn't repeated and stays lost after it is
  // free again.
  press();
  isBusy = false;
  await vi.advanceTimersByTimeAsync(1000);
  expect(handled).toHaveBeenCalledTimes(3);
});
