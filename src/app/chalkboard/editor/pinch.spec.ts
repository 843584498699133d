/*
 * Checks that a single touch or pen press calls `begin` when it ends with "pointercancel", and
 * that a touch lifted normally doesn't.
 */
import { expect, it, vi } from 'vitest';
import { followPinches } from './pinch';

it.each([
  ['cancels', 'touch', 'pointercancel', 1],
  ['keeps', 'touch', 'pointerup', 0],
  ['cancels', 'pen', 'pointercancel', 1],
])('%s what a %s has drawn after "%s"', (_, pointerType, end, times) => {
  const view = document.createElement('div');
  document.body.append(view);
  const begin = vi.fn();
  const stop = followPinches(view, { begin, scroll: () => undefined, zoom: () => undefined });
  for (const type of ['pointerdown', end]) {
    // Events must bubble, because the end of a press is heard on the window, not on the view.
    const options = { pointerType, pointerId: 3, bubbles: true };
    view.dispatchEvent(new PointerEvent(type, options));
  }
  expect(begin).toHaveBeenCalledTimes(times);
  stop();
  view.remove();
});
