import type { LineShape as LineType } from '../catalogue/line-tools';
import { capOutline, type CapPoints, type EndCap } from './end-caps';
import type { StrokeKind } from './lines';
import { arcLength, midpoint, minus, type PathCommand, plus, times, type XY } from './points';

/** The properties of a line that are needed to paint it. */
export interface PaintedLine {
  path: readonly PathCommand[];
  pathOffset: XY;
  width: number;
  height: number;
  lineType?: LineType;
  strokeType?: StrokeKind;
  strokeDashArray?: readonly number[] | null;
  endCap?: EndCap;
  /** End caps of older drawings. */
  arrowHead?: CapPoints | CapPoints[];
}

type Pen = Pick<
  CanvasRenderingContext2D,
  'moveTo' | 'lineTo' | 'bezierCurveTo' | 'quadraticCurveTo' | 'closePath'
>;

const DASHES = [10, 10];

/** Returns the dashes between two points. `pattern` alternates dash and gap lengths. */
export function dashesAlong(from: XY, to: XY, pattern: readonly number[]): [XY, XY][] {
  const length = arcLength(from, to);
  const direction = times(minus(to, from), length ? 1 / length : 0);
  const dashes: [XY, XY][] = [];
  for (let done = 0, entry = 0; length - done > 0.1; entry++) {
    const next = Math.min(length, done + Math.max(0.1, pattern[entry % pattern.length]));
    const at = (along: number) => plus(from, times(direction, along));
    if (entry % 2 === 0) dashes.push([at(done), at(next)]);
    done = next;
  }
  return dashes;
}

/**
 * Traces a line's path with a pen. The dashes and zigzags of straight lines are not stored, but
 * added here.
 */
export function tracePath(pen: Pen, line: PaintedLine): void {
  const { x, y } = line.pathOffset;
  let at: XY = { x: 0, y: 0 };
  for (const command of line.path) {
    const [kind, ...given] = command;
    const v = given.map((value, index) => value - (index % 2 ? y : x));
    const to = { x: v[v.length - 2], y: v[v.length - 1] };
    if (kind === 'M') pen.moveTo(to.x, to.y);
    else if (kind === 'L') traceSegment(pen, at, to, line);
    else if (kind === 'C') pen.bezierCurveTo(v[0], v[1], v[2], v[3], v[4], v[5]);
    else if (kind === 'Q') pen.quadraticCurveTo(v[0], v[1], v[2], v[3]);
    else pen.closePath();
    if (kind !== 'Z') at = to;
  }
}

function traceSegment(pen: Pen, from: XY, to: XY, line: PaintedLine): void {
  if (line.lineType === 'straight' && line.strokeType === 'dashed') {
    const pattern = line.strokeDashArray?.length ? line.strokeDashArray : DASHES;
    for (const [start, end] of dashesAlong(from, to, pattern)) {
      pen.moveTo(start.x, start.y);
      pen.lineTo(end.x, end.y);
    }
    return;
  }
  if (line.lineType === 'straight' && line.strokeType === 'shot') {
    const middle = midpoint(from, to);
    pen.lineTo(middle.x + 5, middle.y - 3);
    pen.lineTo(middle.x - 5, middle.y + 3);
  }
  pen.lineTo(to.x, to.y);
}

/** Returns the outlines of a line's end caps, in the coordinates of its path. */
export function capOutlines({ endCap, arrowHead }: PaintedLine): XY[][] {
  const caps = endCap
    ? [endCap.startType && endCap.startPath, endCap.endType && endCap.endPath]
    : [arrowHead].flat();
  return caps.map((cap) => capOutline(cap || undefined)).filter(({ length }) => length > 1);
}

/**
 * Returns short lines that connect the arrows of a dashed line to it, because a gap may come before
 * an arrow.
 */
function stems({ strokeType, endCap }: PaintedLine): { from: XY; to: XY }[] {
  if (strokeType !== 'dashed') return [];
  return [endCap?.startPath, endCap?.endPath].flatMap((cap) => {
    if (!cap?.arrowPoint) return [];
    const { midPoint: from, arrowPoint } = cap;
    return [{ from, to: plus(from, times(minus(from, arrowPoint), 0.6)) }];
  });
}

/** Paints a line's end caps. The context's origin must be the middle of the line's box. */
export function paintCaps(
  ctx: CanvasRenderingContext2D,
  line: PaintedLine,
  { stroke, strokeWidth }: { stroke: string; strokeWidth: number },
): void {
  const outlines = capOutlines(line);
  if (!outlines.length) return;
  ctx.save();
  ctx.translate(-line.width / 2, -line.height / 2);
  ctx.fillStyle = ctx.strokeStyle = stroke;
  ctx.lineWidth = strokeWidth;
  ctx.lineCap = ctx.lineJoin = 'round';
  ctx.setLineDash([]);
  for (const [first, ...others] of outlines) {
    ctx.beginPath();
    ctx.moveTo(first.x, first.y);
    for (const { x, y } of others) ctx.lineTo(x, y);
    ctx.closePath();
    ctx.fill();
    ctx.stroke();
  }
  for (const { from, to } of stems(line)) {
    ctx.beginPath();
    ctx.moveTo(from.x, from.y);
    ctx.lineTo(to.x, to.y);
    ctx.stroke();
  }
  ctx.restore();
}
