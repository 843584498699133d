import { round } from './svg.ts';

export type Point = readonly [x: number, y: number];

/**
 * Converts metres into positions in a drawing: the origin, the scale, and the number of clockwise
 * quarter turns.
 */
export interface Placing {
  scale: number;
  turns?: 0 | 1 | 2 | 3;
  /** Mirrors the length before the rotation, for the other end of a pitch. */
  mirrored?: boolean;
  origin: Point;
}

export function placePoint([x, y]: Point, { scale, turns = 0, mirrored, origin }: Placing): Point {
  const [u, v] = [(mirrored ? -x : x) * scale, y * scale];
  const turned = [
    [u, v],
    [-v, u],
    [-u, -v],
    [v, -u],
  ][turns];
  return [origin[0] + turned[0], origin[1] + turned[1]];
}

/**
 * Converts a path in metres into the coordinates of the drawing. The canvas doesn't support nested
 * transforms, so every point is converted here. Arcs must belong to circles, or to ellipses without
 * rotation.
 */
export function placePath(path: string, placing: Placing): string {
  const write = (...points: Point[]): string =>
    points.map((point) => placePoint(point, placing).map(round).join(' ')).join(' ');
  let [x, y]: Point = [0, 0];
  let [startX, startY]: Point = [0, 0];
  let drawn = '';
  for (const [, sign, rest] of path.matchAll(/([a-zA-Z])([^a-zA-Z]*)/g)) {
    const numbers = (rest.match(/-?(\d+\.?\d*|\.\d+)/g) ?? []).map(Number);
    const command = sign.toUpperCase();
    const [fromX, fromY] = sign === command ? [0, 0] : [x, y];
    const size = { M: 2, L: 2, H: 1, V: 1, Q: 4, C: 6, A: 7, Z: 0 }[command];
    if (size === undefined) throw new Error(`no such command: ${sign}`);
    for (let at = 0; at < Math.max(numbers.length, 1); at += size || 1) {
      const step = numbers.slice(at, at + size);
      if (command === 'Z') {
        [x, y] = [startX, startY];
        drawn += 'Z';
      } else if (command === 'A') {
        const [rx, ry, , large, sweep, toX, toY] = step;
        [x, y] = [fromX + toX, fromY + toY];
        const radii = (placing.turns ?? 0) % 2 ? [ry, rx] : [rx, ry];
        const [u, v] = radii.map((radius) => round(radius * placing.scale));
        drawn += `A${u} ${v} 0 ${large} ${placing.mirrored ? 1 - sweep : sweep} ${write([x, y])}`;
      } else if (command === 'H' || command === 'V') {
        [x, y] = command === 'H' ? [fromX + step[0], y] : [x, fromY + step[0]];
        drawn += `L${write([x, y])}`;
      } else {
        const points = step
          .filter((_, index) => index % 2 === 0)
          .map((value, index): Point => [fromX + value, fromY + step[2 * index + 1]]);
        [x, y] = points[points.length - 1];
        if (command === 'M') [startX, startY] = [x, y];
        drawn += command + write(...points);
      }
    }
  }
  return drawn;
}

export const box = (x1: number, y1: number, x2: number, y2: number): string =>
  `M${x1} ${y1}H${x2}V${y2}H${x1}Z`;

export const circle = (x: number, y: number, r: number): string => ellipse(x, y, r, r);

export const ellipse = (x: number, y: number, rx: number, ry: number): string =>
  `M${round(x - rx)} ${y}A${rx} ${ry} 0 1 1 ${round(x + rx)} ${y}A${rx} ${ry} 0 1 1 ${round(x - rx)} ${y}Z`;
