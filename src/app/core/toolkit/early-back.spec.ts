import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { keepEarlyBack } from './early-back';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('a press on Back counts once, even if the toolkit does not listen yet', async () => {
  const page = document.implementation.createHTMLDocument();
  const handled = vi.fn();
  const press = () => page.dispatchEvent(new Event('backbutton'));
  keepEarlyBack(page);
  press();
  await vi.advanceTimersByTimeAsync(5000);
  page.addEventListener('backbutton', () => page.dispatchEvent(new Event('ionBackButton')));
  page.addEventListener('ionBackButton', handled);
  await vi.advanceTimersByTimeAsync(1000);
  expect(handled).toHaveBeenCalledTimes(1);
  press();
  await vi.advanceTimersByTimeAsync(1000);
  expect(handled).toHaveBeenCalledTimes(2);
});
