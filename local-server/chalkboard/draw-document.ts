import { type Point, toPath, wave } from '../pictures/paths.ts';
import { element, escapeXml, svg } from '../pictures/svg.ts';
import type { StoredDrawing } from './sample-drawings.ts';
import { readPicture, type Stored } from './stored-objects.ts';

/** Most objects that are drawn; a larger picture would keep the server busy. */
const MOST = 1000;

/** Draws a stored drawing as SVG. Used when no editor has sent a picture of it. */
export function drawDocument({ objects, background = '#a0d038', template }: StoredDrawing): string {
  const width = Number(template?.['actualWidth'] ?? 483);
  const height = Number(template?.['actualHeight'] ?? 483);
  return svg(
    width,
    height,
    element('rect', { width, height, fill: background }) +
      objects.slice(0, MOST).map(drawObject).join(''),
  );
}

const number = (object: Stored, name: string, otherwise = 0) => Number(object[name] ?? otherwise);

/**
 * Draws one object. Its position refers to its origin, but its shape is drawn around its centre.
 */
function drawObject(object: Stored): string {
  const { controlPoints, lineType, type } = object;
  if (lineType === 'curved') return drawCurve(object, controlPoints as { x: number; y: number }[]);
  const inside = drawings[String(type)]?.(object);
  if (!inside) return '';
  const [left, top, angle] = ['left', 'top', 'angle'].map((name) => number(object, name));
  const [scaleX, scaleY] = ['scaleX', 'scaleY'].map((name) => number(object, name, 1));
  const [width, height] = sizeOf(object);
  const isCentred = object['originX'] === 'center';
  const toMiddle = isCentred ? '' : ` translate(${width / 2} ${height / 2})`;
  const transform = `translate(${left} ${top}) rotate(${angle}) scale(${scaleX} ${scaleY})${toMiddle}`;
  return element('g', { transform, opacity: number(object, 'opacity', 1) }, inside);
}

function sizeOf(object: Stored): [number, number] {
  const side = 2 * number(object, 'radius');
  return [number(object, 'width', side), number(object, 'height', side)];
}

const pen = ({ fill, stroke, strokeWidth, strokeType }: Stored) => ({
  fill: String(fill ?? 'none'),
  stroke: String(stroke ?? 'none'),
  'stroke-width': Number(strokeWidth ?? 1),
  'stroke-dasharray': strokeType === 'dashed' ? '10' : undefined,
});

const drawings: Record<string, (object: Stored) => string> = {
  'path-group': (object) => {
    const { svg, width, height } = readPicture((object['svgOptions'] as { svg: string }).svg);
    const inside = svg.replace(/^<svg[^>]*>|<\/svg>\s*$/g, '');
    return element('g', { transform: `translate(${-width / 2} ${-height / 2})` }, inside);
  },
  rect: (object) => {
    const [width, height] = sizeOf(object);
    return element('rect', { x: -width / 2, y: -height / 2, width, height, ...pen(object) });
  },
  circle: (object) => element('circle', { r: number(object, 'radius'), ...pen(object) }),
  ellipse: (object) =>
    element('ellipse', { rx: number(object, 'rx'), ry: number(object, 'ry'), ...pen(object) }),
  textbox: (object) => {
    const { fill, fontFamily, fontSize, text } = object;
    const attributes = {
      y: Number(fontSize) * 0.9,
      'text-anchor': 'middle',
      fill: String(fill),
      'font-family': String(fontFamily),
      'font-size': Number(fontSize),
    };
    return element('text', attributes, escapeXml(String(text)));
  },
  path: (object) => {
    const { x, y } = object['pathOffset'] as { x: number; y: number };
    const shot = `M0 0L${x + 5} -3L${x - 5} 3L${2 * x} 0`;
    const path = (object['path'] as unknown[][]).flat().join(' ');
    const line = drawLine(object, object['strokeType'] === 'shot' ? shot : path, 2 * x, 0, 0);
    return element('g', { transform: `translate(${-x} ${-y})` }, line);
  },
};

/** Draws a line with an arrowhead at (x, y) that points in the given direction (radians). */
function drawLine(object: Stored, path: string, x: number, y: number, angle: number): string {
  const transform = `translate(${x} ${y}) rotate(${(angle * 180) / Math.PI})`;
  const arrow = { d: 'M0 0L-6 -2V2Z', transform, 'stroke-linejoin': 'round' };
  const look = pen(object);
  return (
    element('path', { d: path, ...look, fill: 'none' }) +
    element('path', { ...arrow, ...look, 'stroke-dasharray': undefined, fill: look.stroke })
  );
}

function drawCurve(object: Stored, [a, b, c, d]: { x: number; y: number }[]): string {
  const points = Array.from({ length: 201 }, (_, index): Point => {
    const t = index / 200;
    const at = (axis: 'x' | 'y') =>
      (1 - t) ** 3 * a[axis] +
      3 * (1 - t) ** 2 * t * b[axis] +
      3 * (1 - t) * t * t * c[axis] +
      t ** 3 * d[axis];
    return [at('x'), at('y')];
  });
  // At this scale the waves are as long as those in the editor.
  const scale = 2.6;
  const small = points.map(([x, y]): Point => [x / scale, y / scale]);
  const waved = wave(small).map(([x, y]): Point => [x * scale, y * scale]);
  const path = toPath(object['strokeType'] === 'squiggle' ? waved : points);
  return drawLine(object, path, d.x, d.y, Math.atan2(d.y - c.y, d.x - c.x));
}
