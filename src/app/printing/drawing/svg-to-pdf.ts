import type { Face } from '../layout/text';
import { readColour } from './colour';

/*
 * Draws the logo and the icons. Supports only simple SVG: shapes with colour attributes, and paths
 * with absolute commands. Ignores transforms, view boxes and style sheets.
 */

export interface SvgDrawOptions {
  /** Position of the drawing's upper left corner. */
  x: number;
  y: number;
  /** Width of the whole drawing. */
  width: number;
  /** Whether to centre a drawing vertically if it isn't square. */
  adjustY: boolean;
  /** Points for each unit of the drawing; 1 calculates the scale from `width`. */
  scale: number;
}

/** Fill, stroke or both; a star means the even-odd rule, which keeps holes open. */
export type PaintStyle = 'F' | 'S' | 'FD' | 'f*' | 'B*' | undefined;

/** Part of a path. Each segment is relative to the end of the previous one. */
export interface SubpathLines {
  x: number;
  y: number;
  /** Each segment has two numbers for a straight line, or six for a curve. */
  lines: number[][];
  closed: boolean;
}

/** The drawing methods that the SVG needs from the document. */
export interface VectorWriter {
  setFill(colour: string): void;
  setStroke(colour: string): void;
  setLineWidth(width: number): void;
  line(x1: number, y1: number, x2: number, y2: number): void;
  rect(x: number, y: number, width: number, height: number, style: PaintStyle): void;
  ellipse(x: number, y: number, radiusX: number, radiusY: number, style: PaintStyle): void;
  lines(parts: readonly SubpathLines[], style: PaintStyle): void;
  letters(text: string, x: number, y: number, size: number, face: Face): void;
}

const PAINTED = /^(g|line|rect|ellipse|circle|polygon|polyline|path|text)$/;
const NUMBER = /[+-]?(?:\d+(?:\.\d*)?|\.\d+)(?:e[+-]?\d+)?/gi;

export function svgElementToPdf<Writer extends VectorWriter>(
  element: Element,
  doc: Writer,
  options: SvgDrawOptions,
): Writer {
  const isRoot = element.localName === 'svg';
  const [width, height] = ['width', 'height'].map(
    (name) => Number(element.getAttribute(name)) || 0,
  );
  if (options.scale === 1 && isRoot && options.width > 0 && width > 0) {
    options.scale = options.width / width;
  }
  const { x, scale } = options;
  const y = options.y + (options.adjustY && isRoot ? ((width - height) / 2) * scale : 0);
  for (const child of element.children) drawChild(child, doc, { x, y, scale }, options);
  return doc;
}

type Origin = Pick<SvgDrawOptions, 'x' | 'y' | 'scale'>;

function drawChild(child: Element, doc: VectorWriter, origin: Origin, options: SvgDrawOptions) {
  const { scale } = origin;
  const given = (name: string) => Number(child.getAttribute(name)) || 0;
  const x = (value: number) => scale * value + origin.x;
  const y = (value: number) => scale * value + origin.y;
  const onPage = ({ lines, ...from }: SubpathLines): SubpathLines => ({
    ...from,
    x: x(from.x),
    y: y(from.y),
    lines: lines.map((segment) => segment.map((value) => value * scale)),
  });
  const style = PAINTED.test(child.localName) ? paint(child, doc, scale) : undefined;
  switch (child.localName) {
    case 'svg':
    case 'a':
    case 'g':
      svgElementToPdf(child, doc, options);
      break;
    case 'line':
      doc.line(x(given('x1')), y(given('y1')), x(given('x2')), y(given('y2')));
      break;
    case 'rect':
      doc.rect(
        x(given('x')),
        y(given('y')),
        scale * given('width'),
        scale * given('height'),
        style,
      );
      break;
    case 'ellipse':
      doc.ellipse(x(given('cx')), y(given('cy')), scale * given('rx'), scale * given('ry'), style);
      break;
    case 'circle':
      doc.ellipse(x(given('cx')), y(given('cy')), scale * given('r'), scale * given('r'), style);
      break;
    case 'polygon':
    case 'polyline': {
      const outline = getLinesOptionsOfPoly(child);
      if (outline) doc.lines([onPage(outline)], style);
      break;
    }
    case 'path': {
      const parts = style ? getLinesOptionsOfPath(child) : [];
      if (parts.length) doc.lines(parts.map(onPage), withHoles(style, child));
      break;
    }
    case 'text': {
      const bold = child.getAttribute('font-weight') === 'bold' ? 'bold' : '';
      const italic = child.getAttribute('font-style') === 'italic' ? 'italic' : '';
      const face = (`${bold}${italic}` || 'normal') as Face;
      const hasPosition = child.hasAttribute('text-anchor');
      const [left, base] = hasPosition ? [x(given('x')), y(given('y'))] : [origin.x, origin.y];
      doc.letters(child.textContent, left, base, given('font-size') || 16, face);
    }
  }
}

function withHoles(style: PaintStyle, element: Element): PaintStyle {
  if (element.getAttribute('fill-rule') !== 'evenodd') return style;
  return style === 'F' ? 'f*' : style === 'FD' ? 'B*' : style;
}

/** Sets an element's colours and returns its paint style. A stroke without a width is not drawn. */
function paint(element: Element, doc: VectorWriter, scale: number): PaintStyle {
  const given = (name: string) => element.getAttribute(name);
  const colour = (name: string) => {
    const text = given(name);
    return text && text !== 'none' && given(`${name}-opacity`) !== '0' ? text : undefined;
  };
  const fill = readColour(colour('fill') ?? '');
  if (fill) doc.setFill(fill);
  const width = given('stroke-width');
  const stroke = width && width !== '0' ? colour('stroke') : undefined;
  if (element.localName === 'text' || !stroke) return fill ? 'F' : undefined;
  doc.setLineWidth(scale * (parseFloat(width!) || 0));
  const line = readColour(stroke);
  if (!line) return undefined;
  doc.setStroke(line);
  return fill ? 'FD' : 'S';
}

/** Parses the data of a path. */
export function getLinesOptionsOfPath(path: Element | null): SubpathLines[] {
  const data = path?.localName === 'path' ? path.getAttribute('d') : '';
  const parts: SubpathLines[] = [];
  let part: SubpathLines = { x: 0, y: 0, lines: [], closed: false };
  let [x, y] = [0, 0];
  for (const command of (data ?? '').replace(/^m/, 'M').split(/(?=[MLHVCZ])/)) {
    const values = (command.slice(1).match(NUMBER) ?? []).map(Number);
    switch (command[0]) {
      case 'M':
        if (part.lines.length) parts.push(part);
        [x = 0, y = 0] = values;
        part = { x, y, lines: [], closed: false };
        break;
      case 'L':
      case 'H':
      case 'V': {
        const to = { L: values, H: [values[0], y], V: [x, values[0]] }[command[0]];
        part.lines.push([to[0] - x, to[1] - y]);
        [x, y] = to;
        break;
      }
      case 'C':
        for (let at = 0; at + 6 <= values.length; at += 6) {
          const curve = values.slice(at, at + 6);
          part.lines.push(curve.map((value, index) => value - (index % 2 ? y : x)));
          [x, y] = curve.slice(4);
        }
        break;
      case 'Z':
        part.closed = true;
        ({ x, y } = part);
    }
  }
  return part.lines.length ? [...parts, part] : parts;
}

/** Parses the points of a polygon or polyline. */
export function getLinesOptionsOfPoly(element: Element): SubpathLines | undefined {
  const values = (element.getAttribute('points')?.match(NUMBER) ?? []).map(Number);
  if (values.length < 4) return undefined;
  const lines: number[][] = [];
  for (let at = 2; at + 1 < values.length; at += 2) {
    lines.push([values[at] - values[at - 2], values[at + 1] - values[at - 1]]);
  }
  return { x: values[0], y: values[1], lines, closed: true };
}
