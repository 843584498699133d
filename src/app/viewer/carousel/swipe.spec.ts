/*
 * Checks how many slides a finished drag moves: 1 for a drag to the left, -1 to the right, 0 to
 * stay. With 300 as the third argument half is 150, so -160 moves on and 140 doesn't.
 */
import { expect, it } from 'vitest';
import { landing } from './swipe';

it.each<[string, dx: number, velocity: number, shortSwipes: boolean, step: number]>([
  ['a flick to the left', -30, -0.8, true, 1],
  ['a flick to the right', 30, 0.8, true, -1],
  ['a flick back', -200, 0.8, true, 0],
  ['the same with a mouse', -30, -0.8, false, 0],
  ['a slow pull over the half', -160, 0, true, 1],
  ['a slow pull under the half', 140, 0.1, true, 0],
  ['a long pull with a mouse', 160, 0.8, false, -1],
  ['a tap', 0, 0, true, 0],
])('lands %s', (_name, dx, velocity, shortSwipes, step) => {
  expect(landing(dx, velocity, 300, shortSwipes)).toBe(step);
});
