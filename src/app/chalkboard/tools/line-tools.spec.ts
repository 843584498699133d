/*
 * Checks that a tap with either line tool yields a line of default length, using stubs that return
 * the end points or curve they are given.
 */
import { expect, it } from 'vitest';
import { firstCurve } from '../board/lines';
import type { XY } from '../board/points';
import { curvedLine } from './curved-line';
import type { ToolContext } from './drawing-tool';
import { straightLine } from './straight-line';

const press = { x: 200, y: 300 };
const shapes = {
  finishLine: (_look: unknown, from: XY, to: XY) => [from, to],
  finishCurvedLine: (_look: unknown, curve: unknown) => curve,
};

it.each([
  ['straight line', straightLine, [press, { x: 300, y: 300 }]],
  ['curved line', curvedLine, firstCurve(press, { x: 200, y: 200 })],
])('a tap draws a whole %s, even if the pointer moves a little', (_, tool, expected) => {
  // Every stroke counts as a tap here, so the move to (201, 302) must not affect the result.
  const canvas = { isTap: () => true, sheetSize: { width: 480, height: 700 } };
  const stroke = tool.begin!({ canvas, shapes, press } as unknown as ToolContext);
  stroke.move({ x: 201, y: 302 });
  expect(stroke.finish()).toEqual(expected);
});
