/*
 * Checks that a popover keeps its distance from a button that has moved, unless the window's edge
 * stops it.
 */
import { expect, it } from 'vitest';
import { type Box, placeBeside } from './keep-beside';

const box = (left: number, top: number, width = 40, height = 40): Box => ({
  left,
  top,
  width,
  height,
});
const [upright, lying] = [
  { width: 390, height: 844 },
  { width: 844, height: 390 },
];

it.each([
  { case: 'follows its button', anchor: box(500, 100), window: lying, position: [400, 150] },
  { case: 'stays in a low window', anchor: box(500, 340), window: lying, position: [400, 182] },
  { case: 'stays in a narrow window', anchor: box(20, 100), window: upright, position: [8, 150] },
])('a popover $case', ({ anchor, window, position }) => {
  // The content begins 50 px below the button's top. A button at 340 asks for 390, but the low
  // window allows 390 - 200 - 8 = 182.
  const before = { anchor: box(300, 100), content: box(200, 150, 150, 200) };
  const { left, top } = placeBeside(before, anchor, before.content, window);
  expect([left, top]).toEqual(position);
});
