import { Service } from '@angular/core';
import { Ellipse, type FabricObject, Rect } from 'fabric/es';
import { newUuid } from '../../core/uuid';
import type { CanvasTemplate } from '../catalogue/canvas-template';
import { type Area, spanArea } from './areas';
import type { ChalkCanvas } from './chalk-canvas';
import type { Curve } from './curves';
import { type EndCap, endCapOf } from './end-caps';
import { LinePath } from './line-path';
import { curvedLine, type LineScale, type StrokeKind, straightLine } from './lines';
import {
  angleOf,
  arcLength,
  boxOf,
  midpoint,
  minus,
  type PathCommand,
  plus,
  toDegrees,
  turned,
  type XY,
} from './points';

/** Colours, thickness and opacity of a new object. */
export interface Look {
  stroke: string | null;
  strokeWidth: number;
  opacity?: number;
  fill?: string | null;
}

/** What a line is built from: the look of a new line, or an existing line. */
export type LineSource = Look & { strokeType?: StrokeKind; endCap?: EndCap };

const HANDLE = { mouse: 9, touch: 20 };
/** Space around a curve for its handles, in canvas units. */
const CURVE_MARGIN = 12;
const ARROW = endCapOf('arrow');

/**
 * Creates freehand strokes, lines with end caps, and areas. A line's settings are stored on the
 * line itself, so that a saved line can be built again.
 */
@Service()
export class ChalkShapeService {
  isTouchDevice = false;
  canvasTemplate: CanvasTemplate | undefined;
  /** Its size determines the size of waves and arrows. */
  canvas: ChalkCanvas | undefined;

  get cornerSize(): number {
    return HANDLE[this.isTouchDevice ? 'touch' : 'mouse'];
  }

  /** Begins a freehand stroke that follows the pointer. */
  createPath(look: Look, point: XY): LinePath {
    const trace = new LinePath([['M', point.x, point.y]], pen(look));
    trace.strokeType = 'freeHand';
    trace.id = newUuid();
    trace.reshape(trace.path as PathCommand[], {
      width: 0,
      height: 0,
      pathOffset: { x: 0, y: 0 },
    });
    trace.set({ left: 0, top: 0, strokeLineCap: 'round', strokeLineJoin: 'round' });
    return trace;
  }

  formPath(trace: LinePath, point: XY): void {
    trace.lineTo(point);
  }

  /** Completes a freehand stroke; returns nothing for a mere tap. */
  finishPath(trace: LinePath): LinePath | undefined {
    const path = trace.path as PathCommand[];
    if (path.length < 2) return undefined;
    const { left, top, width, height } = boxOf(path.map(([, x = 0, y = 0]) => ({ x, y })));
    const center = { x: left + width / 2, y: top + height / 2 };
    trace.reshape(path, { width, height, pathOffset: center });
    trace.set({ left: center.x, top: center.y });
    this.finish(trace);
    return trace;
  }

  /** Builds a straight line between two points: a new one, or `target` again. */
  finishLine(source: LineSource, from: XY, to: XY, target = new LinePath([['M', 0, 0]])): LinePath {
    const strokeType = source.strokeType ?? 'solid';
    const { cornerSize } = this;
    const { path, endCap, width, height } = straightLine(
      arcLength(from, to),
      strokeType,
      source.endCap ?? ARROW,
      { strokeWidth: source.strokeWidth, cornerSize },
      this.scale,
    );
    const pathOffset = { x: width / 2, y: height / 2 };
    target.set({ ...pen(source), angle: toDegrees(angleOf(minus(to, from))) });
    target.reshape(path, { width, height, pathOffset, lineType: 'straight', strokeType, endCap });
    // The path runs along the top edge of the line's box, so the centre lies half its height below.
    const down = turned({ x: 0, y: height / 2 }, angleOf(minus(to, from)));
    const center = plus(midpoint(from, to), down);
    target.set({ left: center.x, top: center.y });
    target.id ??= newUuid();
    target.svgUid ??= newUuid();
    this.finish(target);
    return target;
  }

  /** Builds a curve from its start, two control points and end: a new one, or `target` again. */
  finishCurvedLine(
    source: LineSource,
    points: readonly XY[],
    target = new LinePath([['M', 0, 0]]),
  ): LinePath {
    if (points.length !== 4) return target;
    const strokeType = source.strokeType ?? 'solid';
    const { path, endCap, box } = curvedLine(
      points as unknown as Curve,
      strokeType,
      source.endCap ?? ARROW,
      CURVE_MARGIN,
      this.scale,
    );
    const { left, top, width, height } = box;
    const pathOffset = { x: width / 2, y: height / 2 };
    target.set({ ...pen(source), angle: 0, scaleX: 1, scaleY: 1 });
    target.reshape(path, { width, height, pathOffset, lineType: 'curved', strokeType, endCap });
    target.set({ left: left + width / 2, top: top + height / 2 });
    target.controlPoints = [...points];
    this.finish(target);
    return target;
  }

  /** Rebuilds a line after one of its properties has changed. */
  redrawLine(line: LinePath): void {
    const endCap = line.endCap ?? (line.arrowHead ? ARROW : endCapOf('none'));
    const source = { ...lookOf(line), strokeType: line.strokeType, endCap };
    line.arrowHead = undefined;
    if (line.lineType === 'straight') {
      const [from, to] = line.ends;
      this.finishLine(source, from, to, line);
    } else if (line.controlPoints) {
      this.finishCurvedLine(source, line.controlPoints, line);
    }
  }

  createEllipse(look: Look, point: XY): Area {
    return this.createArea(new Ellipse({ ...areaLook(look), rx: 0, ry: 0 }), point);
  }

  createRectangle(look: Look, point: XY): Area {
    return this.createArea(new Rect(areaLook(look)), point);
  }

  /** Adds the handles to an object. */
  finish(object: FabricObject): void {
    object.set({
      cornerStyle: 'circle',
      cornerSize: this.cornerSize,
      touchCornerSize: 32,
      transparentCorners: object instanceof LinePath,
    });
    if (object instanceof LinePath) {
      object.showHandles((line, key, to) => this.moveHandle(line, key, to));
    }
    object.setCoords();
  }

  private createArea(area: Area, point: XY): Area {
    (area as Area & { id: string }).id = newUuid();
    spanArea(area, point, point);
    this.finish(area);
    return area;
  }

  /** Moves an end of a line, or a point of a curve. */
  private moveHandle(line: LinePath, key: string, to: XY): void {
    if (line.controlPoints) {
      const moved = Number(key.slice(3));
      const points = line.controlPoints.map((point, index) => (index === moved ? to : point));
      this.finishCurvedLine(line as LineSource, points, line);
    } else {
      const [start, end] = line.ends;
      const ends: [XY, XY] = key === 'ml' ? [to, end] : [start, to];
      this.finishLine(line as LineSource, ...ends, line);
    }
  }

  private get scale(): LineScale {
    const { canvas, canvasTemplate } = this;
    return {
      // Waves and arrows have the same size on the sheet at every zoom.
      zoom: 1,
      canvasWidth: canvas?.sheetSize.width ?? 0,
      lineScale: canvasTemplate?.getLineScale(3) ?? 3,
      iconScale: canvasTemplate?.getIconScale() ?? 0,
    };
  }
}

function lookOf({ stroke, strokeWidth, opacity }: LinePath): Look {
  return { stroke: stroke as string, strokeWidth, opacity };
}

const pen = ({ stroke, strokeWidth, opacity = 1 }: Look) => ({
  stroke,
  strokeWidth,
  opacity,
  fill: null,
});

const areaLook = ({ fill, ...look }: Look) => ({
  ...pen(look),
  fill: fill ?? null,
  originX: 'left' as const,
  originY: 'top' as const,
});
