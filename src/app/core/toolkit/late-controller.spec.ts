/*
 * Plain elements play the dialog and its backdrop, and a listener on the dialog counts the presses
 * that reach it. Fake timers place one press 300 ms and another 600 ms after the dialog announces
 * itself.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { LateController } from './late-controller';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('lets a press beside a dialog close it, but not the second press of a double tap', async () => {
  const close = vi.fn();
  const dialog = document.createElement('div');
  dialog.addEventListener('ionBackdropTap', close);
  const backdrop = dialog.appendChild(document.createElement('div'));
  const pressBeside = () => backdrop.dispatchEvent(new Event('ionBackdropTap', { bubbles: true }));
  const maker = { create: async () => dialog, getTop: async () => undefined };
  const code = async () => ({ defineCustomElement: () => undefined });
  // Creating asks for the code at once, without the head start, so no timer has to advance here.
  await new LateController(maker, code).create({});
  vi.advanceTimersByTime(1000);
  dialog.dispatchEvent(new Event('willPresent'));
  vi.advanceTimersByTime(300);
  pressBeside();
  expect(close).not.toHaveBeenCalled();
  vi.advanceTimersByTime(300);
  pressBeside();
  expect(close).toHaveBeenCalledOnce();
});
