export interface XY {
  x: number;
  y: number;
}

export interface Box {
  left: number;
  top: number;
  width: number;
  height: number;
}

/** SVG path commands with absolute coordinates. */
export type PathCommand =
  | ['M' | 'L', number, number]
  | ['Q', number, number, number, number]
  | ['C', number, number, number, number, number, number]
  | ['Z'];

export const plus = (a: XY, b: XY): XY => ({ x: a.x + b.x, y: a.y + b.y });
export const minus = (a: XY, b: XY): XY => ({ x: a.x - b.x, y: a.y - b.y });
export const times = (a: XY, factor: number): XY => ({ x: a.x * factor, y: a.y * factor });
export const midpoint = (a: XY, b: XY): XY => ({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 });
/** Returns the angle of a vector in radians, clockwise on the screen. */
export const angleOf = (vector: XY): number => Math.atan2(vector.y, vector.x);
export const toDegrees = (radians: number): number => (radians * 180) / Math.PI;

export function arcLength(a: XY, b: XY): number {
  return Math.hypot(b.x - a.x, b.y - a.y);
}

/** Rotates a vector by an angle in radians. */
export function turned({ x, y }: XY, angle: number): XY {
  const [sin, cos] = [Math.sin(angle), Math.cos(angle)];
  return { x: x * cos - y * sin, y: x * sin + y * cos };
}

/** Returns the smallest box that contains the points. */
export function boxOf(points: readonly XY[]): Box {
  const xs = points.map(({ x }) => x);
  const ys = points.map(({ y }) => y);
  const [left, top] = [Math.min(...xs), Math.min(...ys)];
  return { left, top, width: Math.max(...xs) - left, height: Math.max(...ys) - top };
}

/**
 * Returns whether two boxes differ by at most one unit, because devices measure slightly
 * differently.
 */
export function isSameBox(a: Box, b: Box): boolean {
  return (['left', 'top', 'width', 'height'] as const).every(
    (side) => Math.abs(a[side] - b[side]) <= 1,
  );
}

export function corners({ left, top, width, height }: Box): XY[] {
  const [right, bottom] = [left + width, top + height];
  return [
    { x: left, y: top },
    { x: right, y: top },
    { x: right, y: bottom },
    { x: left, y: bottom },
  ];
}

export function boxAround(boxes: readonly Box[]): Box {
  return boxOf(boxes.flatMap(corners));
}

export function grown({ left, top, width, height }: Box, by: number): Box {
  return { left: left - by, top: top - by, width: width + 2 * by, height: height + 2 * by };
}

export function contains({ left, top, width, height }: Box, { x, y }: XY): boolean {
  return x >= left && y >= top && x <= left + width && y <= top + height;
}

/** Returns the distance from a point to the segment between two others. */
export function distanceToSegment(point: XY, from: XY, to: XY): number {
  const along = minus(to, from);
  const length = along.x * along.x + along.y * along.y;
  const toPoint = minus(point, from);
  const share = length ? (toPoint.x * along.x + toPoint.y * along.y) / length : 0;
  return arcLength(point, plus(from, times(along, Math.max(0, Math.min(1, share)))));
}
