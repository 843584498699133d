/*
 * Plays pointer events on a handle and checks whether the item counts as dropped and was moved at
 * all.
 */
import { expect, it, vi } from 'vitest';
import { followPointer } from './follow-pointer';

it.each([
  { name: 'a press', path: [[1, 0]], isDropped: false, isMoved: false },
  { name: 'a drag', path: [[5, 20]], isDropped: true, isMoved: true },
  {
    name: 'a drag that ends where it began',
    path: [
      [5, 20],
      [1, 0],
    ],
    isDropped: false,
    isMoved: true,
  },
])(
  '$name on a handle drops the item elsewhere: $isDropped',
  async ({ path, isDropped, isMoved }) => {
    const item = document.createElement('div');
    const handle = item.appendChild(document.createElement('button'));
    // The real method throws for a pointer that isn't active, as in these made-up events.
    handle.setPointerCapture = () => undefined;
    const follow = vi.fn();
    const send = (type: string, [x, y]: number[]) =>
      handle.dispatchEvent(
        new PointerEvent(type, { clientX: 100 + x, clientY: 100 + y, buttons: 1 }),
      );
    let dropped: Promise<boolean> | undefined;
    // `followPointer` reads `currentTarget`, which is set only while the event is being
    // dispatched.
    handle.addEventListener('pointerdown', (press) => {
      dropped = followPointer(press, item, 1, true, follow);
    });
    send('pointerdown', [0, 0]);
    for (const step of path) {
      send('pointermove', step);
      // The item moves once per frame, so without this wait the next event would replace the
      // position unseen.
      await new Promise(requestAnimationFrame);
    }
    send('pointerup', path.at(-1)!);
    expect(await dropped).toBe(isDropped);
    expect(follow.mock.calls.length > 0).toBe(isMoved);
  },
);
