/*
 * Checks the geometry of lines by reading the path commands and cap points that `straightLine` and
 * `curvedLine` return, so no canvas is needed. Straight lines are measured along the x axis from
 * 0, curves from the corner of the box around them. Expected sizes derive from one shared scale,
 * in which some cases replace the zoom.
 */
import { describe, expect, it } from 'vitest';
import { endCapOf } from './end-caps';
import { capUnit, curvedLine, type LineScale, straightLine, waveUnit } from './lines';
import type { PathCommand } from './points';

const scale: LineScale = { zoom: 1, canvasWidth: 600, lineScale: 3, iconScale: 7 };
const look = { strokeWidth: 1, cornerSize: 9 };
/**
 * At zoom 1, `capUnit` and `waveUnit` agree: 600 × 3 / 100 × 7 / 100 = 1.26. One wave is then 18.9
 * long.
 */
const unit = 1.26;
const wave = 15 * unit;

describe('a straight line', () => {
  // `canvasWidth` includes the zoom and `waveUnit` multiplies by it again, so waves grow with its
  // square. Above zoom 1, `capUnit` divides twice by zoom / 1.4, which gives 0.98 × `unit` at zoom
  // 2.
  it.each([
    { zoom: 1, canvasWidth: 600, cap: unit, waves: unit },
    { zoom: 0.5, canvasWidth: 300, cap: unit / 2, waves: unit / 4 },
    // Above zoom 1, end caps keep about the same size, although the canvas grows.
    { zoom: 2, canvasWidth: 1200, cap: (2 * unit * 1.4 ** 2) / 4, waves: 4 * unit },
  ])('sizes its end caps and waves for zoom $zoom', ({ cap, waves, ...zoomed }) => {
    expect(capUnit({ ...scale, ...zoomed })).toBeCloseTo(cap);
    expect(waveUnit({ ...scale, ...zoomed })).toBeCloseTo(waves);
  });

  // Lengths are in waves. With 5.5 and one arrow, 4.5 remain and are rounded up to 5. With 3 and
  // two arrows, the count falls back to 1, centred by a lead of (3 - 1) / 2 = 1.
  it.each([
    { length: 3, ends: 'none', waves: 2, first: 0 },
    { length: 3, ends: 'arrowDbl', waves: 1, first: 1 },
    { length: 1.5, ends: 'arrow', waves: 1, first: 0 },
    { length: 5.5, ends: 'arrow', waves: 5, first: 0 },
    { length: 2.4, ends: 'screen', waves: 3, first: 0 },
  ])(
    'with room for $length waves and the end cap "$ends" has $waves waves',
    ({ length, ends, ...shown }) => {
      const { path } = straightLine(length * wave, 'squiggle', endCapOf(ends), look, scale);
      expect(path.filter(([kind]) => kind === 'C')).toHaveLength(shown.waves);
      // The second command is the straight lead-in, so its x is where the first wave starts.
      expect(path[1][1]).toBeCloseTo(shown.first * wave);
      expect(path.at(-1)).toEqual(['L', length * wave, 0]);
    },
  );

  it('has arrows that point outwards at both ends', () => {
    const { endCap } = straightLine(100, 'solid', endCapOf('arrowDbl'), look, scale);
    const near = (x: number, y: number) => ({ x: expect.closeTo(x), y: expect.closeTo(y) });
    expect(endCap.endPath).toMatchObject({
      arrowPoint: near(100, 0),
      upperArm: near(100 - 12 * unit, -4 * unit),
      lowerArm: near(100 - 12 * unit, 4 * unit),
      midPoint: near(100 - 12 * unit, 0),
    });
    expect(endCap.startPath).toMatchObject({
      arrowPoint: near(0, 0),
      midPoint: near(12 * unit, 0),
    });
  });
});

describe('a curve', () => {
  const curve = [
    { x: 100, y: 100 },
    { x: 150, y: 50 },
    { x: 250, y: 150 },
    { x: 300, y: 100 },
  ] as const;
  const draw = (kind: 'dashed' | 'squiggle', ends: string, zoom = 1) =>
    curvedLine(curve, kind, endCapOf(ends), 12, { ...scale, zoom });
  // The last two values of a move, line or curve command are its end point.
  const ends = ([, ...values]: PathCommand) => values.slice(-2) as number[];

  it.each([
    { zoom: 1, dash: 20 },
    { zoom: 2, dash: 10 },
  ])('has dashes of $dash at zoom $zoom', ({ zoom, dash }) => {
    const { path } = draw('dashed', 'none', zoom);
    // The second move starts the second dash, so the command before it ends the first.
    const second = path.findIndex(([kind], index) => index > 0 && kind === 'M');
    const [from, to] = [ends(path[0]), ends(path[second - 1])];
    expect(Math.hypot(to[0] - from[0], to[1] - from[1])).toBeCloseTo(dash, 0);
  });

  it.each(['arrow', 'arrowDbl'])('ends its waves at the backs of its caps: %s', (caps) => {
    const { path, endCap } = draw('squiggle', caps);
    const { x, y } = endCap.endPath?.midPoint ?? { x: 0, y: 0 };
    expect(ends(path.at(-1) as PathCommand)).toEqual([expect.closeTo(x), expect.closeTo(y)]);
    // A single arrow leaves the start without a cap; the waves then begin at the curve's first
    // point, 12 from the box's left edge.
    const start = endCap.startPath?.midPoint ?? { x: 12, y: 100 - draw('squiggle', caps).box.top };
    expect(ends(path[0])).toEqual([expect.closeTo(start.x), expect.closeTo(start.y)]);
  });

  it('has one wave if it is shorter than a wave', () => {
    const short = curve.map(({ x, y }) => ({ x: x / 30, y: y / 30 }));
    const { path } = curvedLine(short as never, 'squiggle', endCapOf('none'), 12, scale);
    expect(path).toHaveLength(2);
  });
});
