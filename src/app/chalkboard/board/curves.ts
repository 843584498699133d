import { angleOf, arcLength, type PathCommand, plus, turned, type XY } from './points';

/** A cubic curve: start, two control points, end. */
export type Curve = readonly [XY, XY, XY, XY];

/** Returns the point of a cubic curve at `t`, from 0 to 1. */
export function bezier([a, b, c, d]: Curve, t: number): XY {
  const u = 1 - t;
  const [wa, wb, wc, wd] = [u * u * u, 3 * u * u * t, 3 * u * t * t, t * t * t];
  return {
    x: wa * a.x + wb * b.x + wc * c.x + wd * d.x,
    y: wa * a.y + wb * b.y + wc * c.y + wd * d.y,
  };
}

/**
 * The 999 steps along a curve. They are summed up, rounding errors included, so that stored lines
 * look the same when they are drawn again.
 */
const STEPS: readonly number[] = (() => {
  const steps: number[] = [];
  for (let t = 0.001; t <= 1; t += 0.001) steps.push(t);
  return steps;
})();

/**
 * Returns the dashes of a curve, each as a list of points. `pattern` alternates dash and gap
 * lengths.
 */
export function calculateDashedBezier(curve: Curve, pattern: readonly number[]): XY[][] {
  const dashes: XY[][] = [];
  let dash: XY[] = [];
  let [entry, sum] = [0, 0];
  let last: XY | undefined;
  for (const t of STEPS) {
    const point = bezier(curve, t);
    if (last) sum += arcLength(last, point);
    last = point;
    const isDash = entry % 2 === 0;
    if (isDash) dash.push(point);
    if (sum < pattern[entry % pattern.length]) continue;
    if (isDash) dashes.push(dash);
    dash = [];
    entry++;
    sum = 0;
  }
  if (dash.length) dashes.push(dash);
  return dashes;
}

/** Converts lists of points to path commands; each list becomes a separate part of the path. */
export function pathParts(parts: readonly XY[][], { x, y }: XY): PathCommand[] {
  return parts.flatMap((points) =>
    points.map((point, index): PathCommand => [index ? 'L' : 'M', point.x - x, point.y - y]),
  );
}

export function dashedBezier(curve: Curve, pattern: readonly number[], offset: XY): PathCommand[] {
  return pathParts(calculateDashedBezier(curve, pattern), offset);
}

/** Returns one wave between two points, as a separate part of the path. */
export function addAngledSquiggle(to: XY, from: XY, offset: XY, scale: number): PathCommand[] {
  const angle = angleOf({ x: to.x - from.x, y: to.y - from.y });
  const first = plus(from, turned({ x: 5 * scale, y: -10 * scale }, angle));
  const second = plus(from, turned({ x: 10 * scale, y: 10 * scale }, angle));
  const [dx, dy] = [offset.x, offset.y];
  return [
    ['M', from.x - dx, from.y - dy],
    ['C', first.x - dx, first.y - dy, second.x - dx, second.y - dy, to.x - dx, to.y - dy],
  ];
}

/** Where the waves of a curve begin and end, in canvas units. */
export interface WaveEnds {
  endType?: string | null;
  /** The middle of the back edge of the start cap and of the end cap. */
  start?: XY;
  end?: XY;
}

/** Returns a curve drawn as waves that end at the back of its arrows. */
export function calculateSquiggledBezier(
  curve: Curve,
  offset: XY,
  ends: WaveEnds,
  scale: number,
): PathCommand[] {
  const length = 15 * scale;
  const { tStart, tEnd, from, to } = waveWindow(curve, ends, length);
  const commands: PathCommand[] = [];
  let [anchor, sum] = [from, 0];
  let last: XY | undefined;
  let isFirst = tStart > 0;
  for (const t of STEPS) {
    const point = bezier(curve, t);
    if (t >= tEnd) {
      commands.push(...addAngledSquiggle(to, anchor, offset, scale));
      break;
    }
    if (t > tStart) {
      if (last) sum += arcLength(last, point);
      if (isFirst || sum >= length) {
        commands.push(...addAngledSquiggle(point, anchor, offset, scale));
        [anchor, sum, isFirst] = [point, 0, false];
      }
    }
    last = point;
  }
  return commands;
}

function waveWindow(curve: Curve, { endType, start, end }: WaveEnds, length: number) {
  // The last three positions (`t`) where a whole wave ends, latest first.
  let bounds = [0, 0, 0];
  let sum = 0;
  let last: XY | undefined;
  for (const t of STEPS) {
    const point = bezier(curve, t);
    if (last) sum += arcLength(last, point);
    last = point;
    if (sum < length) continue;
    bounds = [t, bounds[0], bounds[1]];
    sum = 0;
  }
  if (start && end) {
    const third = bounds[2] % 0.002 === 0 ? bounds[2] : bounds[2] + 0.001;
    const tStart = (1 - third) / 2;
    return { tStart, tEnd: 1 - tStart, from: start, to: end };
  }
  const hasArrow = endType === 'arrow';
  return {
    tStart: 0,
    tEnd: hasArrow ? bounds[1] : bounds[0],
    from: curve[0],
    to: (hasArrow && end) || curve[3],
  };
}
