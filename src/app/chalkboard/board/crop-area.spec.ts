/*
 * Checks how the export area is chosen around drawn boxes and how it is fitted onto the sheet. The
 * table cases run through `areaAround`, which itself ends in `keptOnSheet`; the last test calls
 * `keptOnSheet` directly.
 */
import { expect, it } from 'vitest';
import { areaAround, type CropZone, keptOnSheet } from './crop-area';

const square = { aspectRatio: 1, exportWidth: 600, minWidth: 300 };
const wide = { aspectRatio: 1.5, exportWidth: 600, minWidth: 300 };
const pitch = { aspectRatio: 480 / 700, exportWidth: 800, minWidth: 400 };
const football = { zones: [pitch, square, wide], sheet: { width: 480, height: 700 } };
const blank = { zones: [square, wide], sheet: { width: 500, height: 500 } };

interface Case {
  name: string;
  on: { zones: CropZone[]; sheet: { width: number; height: number } };
  drawn: number[];
  zone: CropZone;
  area: number[];
}

// In the last case the margin makes the box 480 by 500. A square would need a width of 500 but has
// room for 480, so the pitch shape is taken.
it.each<Case>([
  {
    name: 'players from goal to goal',
    on: football,
    drawn: [100, 20, 280, 660],
    zone: pitch,
    area: [20.57, 15, 459.43, 670],
  },
  {
    name: 'a high column on a blank sheet',
    on: blank,
    drawn: [50, 50, 100, 300],
    zone: square,
    area: [45, 45, 310, 310],
  },
  {
    name: 'a small drawing in the corner',
    on: football,
    drawn: [440, 660, 30, 20],
    zone: wide,
    area: [180, 500, 300, 200],
  },
  {
    name: 'what no square on the sheet holds, in the next shape',
    on: { zones: [square, pitch], sheet: { width: 480, height: 700 } },
    drawn: [5, 100, 470, 490],
    zone: pitch,
    area: [0, 0, 480, 700],
  },
])('the export area holds $name', ({ on, drawn: [left, top, width, height], zone, area }) => {
  const found = areaAround([{ left, top, width, height }], on.zones, on.sheet);
  // `toBe` compares identity, so the zone must be returned itself, not as a copy.
  expect(found.zone).toBe(zone);
  // The values are compared by position, so the area's keys must stay in the order left, top,
  // width, height.
  expect(Object.values(found.area).map((value) => Math.round(value * 100) / 100)).toEqual(area);
});

it('an export area that gets another shape is moved back onto the sheet', () => {
  const area = { left: 300, top: 600, width: 480, height: 200 };
  const sheet = { width: 480, height: 700 };
  expect(keptOnSheet(area, 1.5, sheet)).toEqual({ left: 0, top: 380, width: 480, height: 320 });
  // The sheet's height limits the width to 700 * 0.5 = 350, so left becomes 480 - 350 = 130.
  expect(keptOnSheet(area, 0.5, sheet)).toEqual({ left: 130, top: 0, width: 350, height: 700 });
});
