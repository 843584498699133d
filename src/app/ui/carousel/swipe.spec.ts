/*
 * Tests landing directly with numbers, and followSwipes with pointer events dispatched on a
 * detached div. The browser can capture only an active pointer, which a dispatched event doesn't
 * have, so each div gets an empty setPointerCapture. The handlers are mocks or do nothing, and the
 * calls they receive are the result.
 */
import { expect, it, vi } from 'vitest';
import { followSwipes, landing } from './swipe';

// Unless given, from equals dx, as for a slide that was at rest. With a width of 300, a slow drag
// counts from 150: -160 gives 1, 140 gives 0. In the second flick, dx -30 decides although the
// slide is still at 170.
it.each<[string, dx: number, velocity: number, shortSwipes: boolean, step: number, from?: number]>([
  ['a flick to the left', -30, -0.8, true, 1],
  ['a flick to the right', 30, 0.8, true, -1],
  ['a flick back', -200, 0.8, true, 0],
  ['the same with a mouse', -30, -0.8, false, 0],
  ['a slow pull over the half', -160, 0, true, 1],
  ['a slow pull under the half', 140, 0.1, true, 0],
  ['a long pull with a mouse', 160, 0.8, false, -1],
  ['a tap', 0, 0, true, 0],
  ['a second flick while the slide is still coming', -30, -0.8, true, 1, 170],
  ['a flick back while the slide is still coming', 30, 0.8, true, -1, 230],
  ['a slide that was only halted on its way', 0, 0, true, 0, 140],
])('finds where the slides stop after %s', (_name, dx, velocity, shortSwipes, step, from = dx) => {
  expect(landing(dx, from, velocity, 300, shortSwipes)).toBe(step);
});

// The pointerup itself has to pass through move, where 200 px exceed the threshold. The velocity
// depends on the real time between the two events, so any number will do.
it('counts a swipe whose moves were never reported', () => {
  const element = document.createElement('div');
  element.setPointerCapture = () => undefined;
  const ended = vi.fn();
  followSwipes(element, { canStart: () => true, moved: () => undefined, ended });
  for (const [type, clientX] of [
    ['pointerdown', 300],
    ['pointerup', 100],
  ] as const) {
    // isPrimary is false by default, and such a pointerdown is ignored.
    element.dispatchEvent(new PointerEvent(type, { clientX, isPrimary: true }));
  }
  expect(ended).toHaveBeenCalledExactlyOnceWith(-200, expect.any(Number));
});

// 8 px lie between the thresholds of 5 for a mouse and 10 for other pointers.
it.each([
  ['touch', 8, 0],
  ['touch', 12, 1],
  ['mouse', 8, 1],
])('counts a %s that slides %i px as %i swipes', (pointerType, clientX, swipes) => {
  const element = document.createElement('div');
  element.setPointerCapture = () => undefined;
  const moved = vi.fn();
  followSwipes(element, { canStart: () => true, moved, ended: () => undefined });
  for (const [type, x] of [
    ['pointerdown', 0],
    ['pointermove', clientX],
  ] as const) {
    const options = { clientX: x, pointerType, buttons: 1, isPrimary: true };
    element.dispatchEvent(new PointerEvent(type, options));
  }
  expect(moved).toHaveBeenCalledTimes(swipes);
});

it('lets go of a mouse whose release was missed', () => {
  const element = document.createElement('div');
  element.setPointerCapture = () => undefined;
  const moved = vi.fn();
  const ended = vi.fn();
  followSwipes(element, { canStart: () => true, moved, ended });
  for (const [type, clientX, buttons] of [
    ['pointerdown', 300, 1],
    ['pointermove', 250, 1],
    ['pointermove', 200, 0],
    ['pointermove', 100, 0],
  ] as const) {
    element.dispatchEvent(new PointerEvent(type, { clientX, buttons, isPrimary: true }));
  }
  // The move to 200 has no button pressed, so it ends the swipe with zeros; the move to 100 then
  // finds no pointer.
  expect(moved.mock.calls).toEqual([[-50]]);
  expect(ended).toHaveBeenCalledExactlyOnceWith(0, 0);
});
