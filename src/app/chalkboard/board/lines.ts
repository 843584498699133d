import type { LineKind } from '../catalogue/line-tools';
import { calculateSquiggledBezier, type Curve, dashedBezier } from './curves';
import { addEndCap, type EndCap } from './end-caps';
import { type Box, boxOf, grown, type PathCommand, plus, type XY } from './points';

export type StrokeKind = LineKind | 'freeHand' | 'unknown';

/** Determines the size of a line's waves, dashes and end caps. */
export interface LineScale {
  /** Zoom of the canvas. */
  zoom: number;
  /** Width of the canvas in px, zoom included. */
  canvasWidth: number;
  /** From the drawing's template. */
  lineScale: number;
  iconScale: number;
}

/** Returns the scale of a straight line's waves. */
export function waveUnit({ zoom, canvasWidth, lineScale, iconScale }: LineScale): number {
  return ((canvasWidth * lineScale) / 100) * (iconScale / 100) * zoom;
}

/** Returns the scale of the end caps. */
export function capUnit({ zoom, canvasWidth, lineScale, iconScale }: LineScale): number {
  const divisor = zoom > 1 ? zoom / 1.4 : 1;
  return (((canvasWidth * (lineScale / divisor)) / 100) * (iconScale / 100)) / divisor;
}

/** A line's path and end caps, relative to the upper left corner of its box. */
export interface LineShape {
  path: PathCommand[];
  endCap: EndCap;
  width: number;
  height: number;
}

/** Builds a straight line along the x axis, from 0 to its length; the caller rotates it. */
export function straightLine(
  length: number,
  kind: StrokeKind,
  { startType, endType }: EndCap,
  look: { strokeWidth: number; cornerSize: number },
  scale: LineScale,
): LineShape {
  const start: XY = { x: 0, y: 0 };
  const line = [start, { x: length, y: 0 }];
  const unit = capUnit(scale);
  const path: PathCommand[] =
    kind === 'squiggle'
      ? straightWaves(length, { startType, endType }, waveUnit(scale))
      : [
          ['M', 0, 0],
          ['L', length, 0],
        ];
  return {
    path,
    endCap: {
      startType,
      endType,
      startPath: addEndCap(line, startType, start, true, unit),
      endPath: addEndCap(line, endType, start, false, unit),
    },
    width: length,
    height: look.strokeWidth + look.cornerSize / 2 + (kind === 'squiggle' ? 5 : 0),
  };
}

function straightWaves(
  length: number,
  { startType, endType }: EndCap,
  unit: number,
): PathCommand[] {
  const wave = 15 * unit;
  const whole = length / wave;
  // Each arrow replaces one wave.
  const arrows = startType ? 2 : endType === 'screen' ? 0 : 1;
  const count = !arrows ? whole : whole > arrows + 1 ? whole - arrows : 1;
  const first = startType ? (length - count * wave) / 2 : 0;
  const waves = Array.from({ length: Math.ceil(count) }, (_, index): PathCommand => {
    const x = first + wave * index;
    return ['C', x + 5 * unit, -10 * unit, x + 10 * unit, 10 * unit, x + wave, 0];
  });
  return [['M', 0, 0], ['L', first, 0], ...waves, ['L', length, 0]];
}

/** Builds a curve from points in canvas units, in a box with space for its handles. */
export function curvedLine(
  curve: Curve,
  kind: StrokeKind,
  { startType, endType }: EndCap,
  cornerSize: number,
  scale: LineScale,
): LineShape & { box: Box } {
  const box = grown(boxOf(curve), cornerSize);
  const offset: XY = { x: box.left, y: box.top };
  const unit = capUnit(scale);
  const hasCaps = endType !== null;
  const endCap: EndCap = {
    startType,
    endType,
    startPath: hasCaps ? addEndCap(curve, startType, offset, true, unit) : undefined,
    endPath: hasCaps ? addEndCap(curve, endType, offset, false, unit) : undefined,
  };
  const { width, height } = box;
  return { path: curvePath(curve, kind, endCap, offset, scale.zoom), endCap, width, height, box };
}

function curvePath(
  curve: Curve,
  kind: StrokeKind,
  { endType, startPath, endPath }: EndCap,
  offset: XY,
  zoom: number,
): PathCommand[] {
  if (kind === 'dashed') {
    const dash = 10 / (zoom / 2);
    return dashedBezier(curve, [dash, dash], offset);
  }
  if (kind === 'squiggle') {
    const start = startPath && plus(startPath.midPoint, offset);
    const end = endPath && plus(endPath.midPoint, offset);
    return calculateSquiggledBezier(curve, offset, { endType, start, end }, zoom);
  }
  const [a, b, c, d] = curve.map(({ x, y }) => [x - offset.x, y - offset.y]);
  return [
    ['M', a[0], a[1]],
    ['C', b[0], b[1], c[0], c[1], d[0], d[1]],
  ];
}

/** Returns the initial curve between two points. */
export function firstCurve(start: XY, end: XY): Curve {
  const bend = { x: (end.x - start.x) / 3 + 10, y: (end.y - start.y) / 3 + 10 };
  return [start, plus(start, bend), { x: end.x - bend.x, y: end.y - bend.y }, end];
}
