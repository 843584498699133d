import { round } from './svg.ts';

/** Paths of players and balls, as lists of points. */
export type Point = readonly [x: number, y: number];

export const distance = (a: Point, b: Point): number => Math.hypot(a[0] - b[0], a[1] - b[1]);

export const toPath = (points: readonly Point[]): string =>
  simplified(points)
    .map(([x, y], index) => `${index ? 'L' : 'M'}${round(x)} ${round(y)}`)
    .join('');

/** Distance between the points of a path. */
const STEP = 0.2;

/** Removes points that lie on the line between their neighbours. */
export function simplified(points: readonly Point[], tolerance = 0.05): readonly Point[] {
  const [a, b] = [points[0], points[points.length - 1]];
  const length = distance(a, b);
  const off = points.map(([x, y]) =>
    length
      ? Math.abs((b[0] - a[0]) * (a[1] - y) - (a[0] - x) * (b[1] - a[1])) / length
      : distance(a, [x, y]),
  );
  const farthest = off.indexOf(Math.max(...off));
  if (points.length < 3 || off[farthest] < tolerance) return [a, b];
  return [
    ...simplified(points.slice(0, farthest + 1), tolerance).slice(0, -1),
    ...simplified(points.slice(farthest), tolerance),
  ];
}

/** Returns a curve through all points. */
export function smooth(points: readonly Point[]): Point[] {
  const path: Point[] = [];
  for (let index = 0; index < points.length - 1; index++) {
    const [a, b] = [points[index], points[index + 1]];
    const before = points[index - 1] ?? a;
    const after = points[index + 2] ?? b;
    const steps = Math.max(2, Math.ceil(distance(a, b) * 2));
    for (let step = 0; step < steps; step++) path.push(between(before, a, b, after, step / steps));
  }
  path.push(points[points.length - 1]);
  return evenly(path);
}

/** Returns the same path with evenly spaced points, so that waves keep their length in curves. */
function evenly(path: Point[]): Point[] {
  const even: Point[] = [path[0]];
  let carried = 0;
  for (let index = 1; index < path.length; index++) {
    const [a, b] = [path[index - 1], path[index]];
    const length = distance(a, b);
    for (let next = STEP - carried; next <= length; next += STEP) {
      const share = next / length;
      even.push([a[0] + (b[0] - a[0]) * share, a[1] + (b[1] - a[1]) * share]);
    }
    carried = (carried + length) % STEP;
  }
  return even;
}

/**
 * Returns a point on the curve between a and b. The square roots keep the curve from overshooting
 * where points are unevenly spaced.
 */
function between(before: Point, a: Point, b: Point, after: Point, t: number): Point {
  const [d0, d1, d2] = [distance(before, a), distance(a, b), distance(b, after)].map(Math.sqrt);
  const along = (axis: 0 | 1) => {
    const [p0, p1, p2, p3] = [before[axis], a[axis], b[axis], after[axis]];
    const leaving = d0 ? p2 - p1 + d1 * ((p1 - p0) / d0 - (p2 - p0) / (d0 + d1)) : p2 - p1;
    const arriving = d2 ? p2 - p1 + d1 * ((p3 - p2) / d2 - (p3 - p1) / (d1 + d2)) : p2 - p1;
    return (
      (2 * t ** 3 - 3 * t ** 2 + 1) * p1 +
      (t ** 3 - 2 * t ** 2 + t) * leaving +
      (3 * t ** 2 - 2 * t ** 3) * p2 +
      (t ** 3 - t ** 2) * arriving
    );
  };
  return [along(0), along(1)];
}

/** Returns the path without a piece of the given length at its end. */
export function cut(path: Point[], length: number): Point[] {
  const tip = path[path.length - 1];
  const last = path.findLastIndex((point) => distance(point, tip) > length);
  return path.slice(0, Math.max(1, last + 1));
}

/** Returns the path, shifted sideways. */
export function beside(path: Point[], offset: number | ((travelled: number) => number)): Point[] {
  let travelled = 0;
  return path.map((point, index) => {
    const before = path[Math.max(0, index - 1)];
    const after = path[Math.min(path.length - 1, index + 1)];
    travelled += distance(before, point);
    const length = distance(before, after) || 1;
    const side = typeof offset === 'number' ? offset : offset(travelled);
    return [
      point[0] - ((after[1] - before[1]) / length) * side,
      point[1] + ((after[0] - before[0]) / length) * side,
    ];
  });
}

export const wave = (path: Point[]): Point[] =>
  beside(path, (travelled) => Math.sin(travelled * 1.1) * 0.9);
