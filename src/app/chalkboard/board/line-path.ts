import { classRegistry, Control, Path, Point, util } from 'fabric/es';
import type { LineShape as LineType } from '../catalogue/line-tools';
import { bezier } from './curves';
import type { CapPoints, EndCap } from './end-caps';
import type { StrokeKind } from './lines';
import { capOutlines, paintCaps, tracePath } from './path-painter';
import {
  type Box,
  boxOf,
  distanceToSegment,
  grown,
  type PathCommand,
  plus,
  type XY,
} from './points';
import './stored-properties';

/** Shape and type of a line. */
export interface LineSettings {
  width: number;
  height: number;
  pathOffset: XY;
  lineType?: LineType;
  strokeType?: StrokeKind;
  endCap?: EndCap;
}

const HANDLES = { straight: ['ml', 'mr'], curved: ['cp_0', 'cp_1', 'cp_2', 'cp_3'] };

/** Called while a handle of a line is dragged, with the pointer's position in canvas units. */
export type HandleMove = (line: LinePath, key: string, to: XY) => void;

/** A straight or curved line, or a freehand stroke. */
export class LinePath extends Path {
  static override type = 'path';
  static override customProperties = [...Path.customProperties, 'pathOffset', 'arrowHead'];

  declare lineType?: LineType;
  declare strokeType?: StrokeKind;
  declare endCap?: EndCap;
  declare arrowHead?: CapPoints | CapPoints[];
  declare id?: string;
  declare svgUid?: string;
  /** Index of the grip that the arrow keys move. */
  activeGrip: number | undefined;
  private moveHandle: HandleMove | undefined;

  declare private points?: XY[];
  declare private reach?: Box;
  declare private segments?: [XY, XY][];
  declare private outline?: Path2D;

  /**
   * A curve's start, two control points and end, in canvas units. They are updated when the line
   * has moved.
   */
  get controlPoints(): XY[] | undefined {
    if (!this.points) return undefined;
    const { left, top, width, height } = boxOf(this.points);
    const center = this.getRelativeCenterPoint();
    const moved = { x: center.x - left - width / 2, y: center.y - top - height / 2 };
    if (Math.abs(moved.x) + Math.abs(moved.y) > 1e-6) {
      this.points = this.points.map((point) => plus(point, moved));
    }
    return this.points;
  }

  set controlPoints(points: XY[] | undefined) {
    this.points = points?.map(({ x, y }) => ({ x, y }));
  }

  /** Replaces the path and its box; the line's centre stays in place. */
  reshape(path: PathCommand[], { pathOffset, ...settings }: LineSettings): void {
    this.path = path as Path['path'];
    this.set({ ...settings, pathOffset: new Point(pathOffset), dirty: true });
    this.reach = this.segments = this.outline = undefined;
  }

  /** Extends a freehand stroke to a point in canvas units. */
  lineTo({ x, y }: XY): void {
    this.path.push(['L', x, y]);
    this.outline?.lineTo(x, y);
  }

  override _render(ctx: CanvasRenderingContext2D): void {
    if (!this.outline) {
      // Cache the outline, because a dashed curve has a thousand commands.
      this.outline = new Path2D();
      tracePath(this.outline, this.painted);
    }
    const { outline, fill, stroke, strokeWidth } = this;
    if (typeof fill === 'string' && fill) {
      ctx.fillStyle = fill;
      ctx.fill(outline);
    }
    if (typeof stroke !== 'string' || !stroke) return;
    this._setStrokeStyles(ctx, this);
    if (this.lineType !== 'straight') this._setLineDash(ctx, this.strokeDashArray);
    ctx.stroke(outline);
    paintCaps(ctx, this.painted, { stroke, strokeWidth });
  }

  private get painted() {
    return this as unknown as Parameters<typeof tracePath>[1];
  }

  /** Converts a point from path coordinates to canvas units. */
  toCanvas(point: XY): XY {
    return new Point(point).subtract(this.pathOffset).transform(this.calcTransformMatrix());
  }

  /** Both ends of the line, in canvas units. */
  get ends(): [XY, XY] {
    return [this.toCanvas({ x: 0, y: 0 }), this.toCanvas({ x: this.width, y: 0 })];
  }

  /**
   * Points that the user can move: the ends of a line or the four points of a curve. A freehand
   * stroke has none.
   */
  get grips(): XY[] {
    return this.lineType ? (this.controlPoints ?? this.ends) : [];
  }

  /** Moves the active grip, like dragging its handle. */
  moveGrip(by: XY): void {
    const at = this.activeGrip === undefined ? undefined : this.grips[this.activeGrip];
    if (!at || !this.lineType) return;
    this.moveHandle?.(this, HANDLES[this.lineType][this.activeGrip ?? 0], plus(at, by));
  }

  /**
   * The box around everything painted, in canvas units. End caps and waves reach beyond the line's
   * own box.
   */
  get paintedBox(): Box {
    this.reach ??= this.measure();
    const { left, top, width, height } = this.reach;
    const matrix = this.calcTransformMatrix();
    const corner = (x: number, y: number) => new Point(x, y).transform(matrix);
    const [right, bottom] = [left + width, top + height];
    return boxOf([
      corner(left, top),
      corner(right, top),
      corner(right, bottom),
      corner(left, bottom),
    ]);
  }

  private measure(): Box {
    const { pathOffset, width, height } = this;
    const inBox = capOutlines(this.painted)
      .flat()
      .map(({ x, y }) => ({ x: x - width / 2, y: y - height / 2 }));
    const points = this.path.flatMap(([, ...v]) =>
      Array.from({ length: v.length / 2 }, (_, index) => ({
        x: (v[2 * index] as number) - pathOffset.x,
        y: (v[2 * index + 1] as number) - pathOffset.y,
      })),
    );
    const all = [...points, ...inBox];
    return grown(boxOf(all.length ? all : [{ x: 0, y: 0 }]), this.strokeWidth / 2 + 3);
  }

  /** Returns the distance from a point to the painted line, in canvas units. */
  distanceTo(point: XY): number {
    this.segments ??= segmentsOf(this.path as PathCommand[]);
    const at = new Point(point)
      .transform(util.invertTransform(this.calcTransformMatrix()))
      .add(this.pathOffset);
    const distances = this.segments.map(([from, to]) => distanceToSegment(at, from, to));
    return Math.max(0, Math.min(...distances) - this.strokeWidth / 2);
  }

  /** Adds handles at the ends of a line, or at the four points of a curve. */
  showHandles(move: HandleMove): void {
    const keys = this.lineType ? HANDLES[this.lineType] : [];
    this.moveHandle = move;
    this.hasBorders = !keys.length;
    this.controls = Object.fromEntries(keys.map((key) => [key, handle(key, move)]));
    this._controlsVisibility = Object.fromEntries(keys.map((key) => [key, true]));
  }

  static override async fromObject(stored: object): Promise<LinePath> {
    const { path, pathOffset, type: _, ...rest } = stored as LinePath & { type: string };
    const line = new LinePath(path, rest as Partial<LinePath>);
    const { width = line.width, height = line.height } = rest;
    line.set({ width, height });
    if (pathOffset) line.pathOffset = new Point(pathOffset);
    return line;
  }
}
classRegistry.setClass(LinePath);

function handle(key: string, move: HandleMove): Control {
  return new Control({
    actionName: key.startsWith('cp_') ? 'modifyCurve' : 'modifyLine',
    cursorStyle: 'crosshair',
    positionHandler: (_size, _matrix, object) => {
      const line = object as LinePath;
      const at = line.controlPoints?.[Number(key.slice(3))] ?? line.ends[key === 'ml' ? 0 : 1];
      return new Point(at).transform(line.getViewportTransform());
    },
    render: (ctx, x, y, style, object) => {
      ctx.beginPath();
      const { activeGrip, lineType } = object as LinePath;
      const isActive =
        activeGrip !== undefined && HANDLES[lineType ?? 'straight'][activeGrip] === key;
      ctx.arc(x, y, object.cornerSize / (isActive ? 1 : 2), 0, 2 * Math.PI);
      ctx.fillStyle = ctx.strokeStyle = style?.cornerColor ?? object.cornerColor;
      if (key.startsWith('cp_')) ctx.fill();
      // The light rim is visible on dark sheets, the colour on light ones.
      ctx.lineWidth = 4;
      ctx.strokeStyle = 'rgba(255, 255, 255, 0.7)';
      ctx.stroke();
      ctx.lineWidth = 2;
      ctx.strokeStyle = ctx.fillStyle;
      ctx.stroke();
    },
    actionHandler: (_event, { target }, x, y) => {
      move(target as LinePath, key, { x, y });
      return true;
    },
  });
}

/** Splits a path into short straight segments. */
function segmentsOf(path: readonly PathCommand[]): [XY, XY][] {
  const segments: [XY, XY][] = [];
  let [from, first]: XY[] = [
    { x: 0, y: 0 },
    { x: 0, y: 0 },
  ];
  for (const [kind, ...given] of path) {
    const v: number[] = given;
    const to = kind === 'Z' ? first : { x: v[v.length - 2], y: v[v.length - 1] };
    if (kind === 'M') first = to;
    else if (kind === 'C') {
      const curve = [from, { x: v[0], y: v[1] }, { x: v[2], y: v[3] }, to] as const;
      const points = Array.from({ length: 17 }, (_, index) => bezier(curve, index / 16));
      for (let i = 1; i < points.length; i++) segments.push([points[i - 1], points[i]]);
    } else segments.push([from, to]);
    from = to;
  }
  return segments.length ? segments : [[from, from]];
}
