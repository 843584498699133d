/*
 * Checks the painter's dashes and zigzags as plain coordinates, and the colour conversion for a
 * sheet's surroundings.
 */
import { expect, it } from 'vitest';
import { dashesAlong, tracePath } from './path-painter';
import { convertToRgbA } from './surround-colour';

// The 25 units split into a dash of 10, a gap of 10 and a last dash cut to 5.
it('draws dashes from end to end of a line that runs to the left', () => {
  const dashes = dashesAlong({ x: 25, y: 0 }, { x: 0, y: 0 }, [10, 10]);
  expect(dashes.map(([from, to]) => [from.x, to.x])).toEqual([
    [25, 15],
    [5, 0],
  ]);
});

it('draws one zigzag in the middle of a shot', () => {
  const points: number[][] = [];
  const note = (x: number, y: number) => points.push([x, y]);
  const path = [
    ['M', 0, 0],
    ['L', 100, 0],
  ] as never;
  // The offset moves the line's middle to (0, -3), from which the zigzag's corners lie 5 across
  // and 3 up or down.
  const line = { path, pathOffset: { x: 50, y: 3 }, width: 100, height: 6 };
  const pen = { moveTo: note, lineTo: note } as never;
  tracePath(pen, { ...line, lineType: 'straight', strokeType: 'shot' });
  expect(points).toEqual([
    [-50, -3],
    [5, -6],
    [-5, 0],
    [50, -3],
  ]);
});

// Hex channels are scaled to 45% and rounded, so 208 becomes 94; `rgb()` channels stay as they
// are.
it.each([
  ['#a0d038', 0.9, 'rgba(72, 94, 25, 0.9)'],
  ['FFF', 0.5, 'rgba(115, 115, 115, 0.5)'],
  ['rgb(10, 20, 30)', 0.5, 'rgba(10, 20, 30, 0.5)'],
])('shades the surroundings of a sheet in %s', (colour, alpha, around) => {
  expect(convertToRgbA(colour, alpha)).toBe(around);
});
