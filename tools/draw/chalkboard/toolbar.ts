/*
 * Defines the toolbar's images as SVG text, keyed by the file name each is meant for. Small
 * helpers wrap path data in strokes or filled areas and put them on a canvas, and shared pieces
 * such as tips, curves and dashes are combined into several icons. The maps are built once, when
 * the module loads, so the helpers and pieces must be declared above them.
 */
import { colour, element } from '../../../local-server/pictures/svg.ts';

/** The icons for the chalkboard's toolbar, on a grid of 30 units. */

const grey = '#999999';

/**
 * The extra attributes are spread last, so they can add to the defaults or replace them.
 */
const line = (d: string, stroke: string, width = 2, more: Record<string, string> = {}): string =>
  element('path', {
    d,
    fill: 'none',
    stroke,
    'stroke-width': width,
    'stroke-linecap': 'round',
    'stroke-linejoin': 'round',
    ...more,
  });
const area = (d: string, fill: string): string => element('path', { d, fill });

/**
 * The viewBox and the size are equal, so one path unit is one pixel at the drawing's natural size.
 * Later shapes cover earlier ones.
 */
function svg(width: number, height: number, ...shapes: string[]): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}">${shapes.join('')}</svg>`;
}

const ink = (...paths: string[]): string => svg(30, 30, ...paths);
const stroke = (d: string, more?: Record<string, string>): string => line(d, colour.ink, 2.2, more);
/**
 * Round caps lengthen each dash by half the stroke width at both ends. At width 2.2, a dash of 3.6
 * looks 5.8 long and the gap of 4.4 shrinks to 2.2.
 */
const dashes = { 'stroke-dasharray': '3.6 4.4' };
/** Arrowheads: for a diagonal line, and for a curve that comes from the left. */
const tip = area('M27 3L24.4 12L18 5.6Z', colour.ink);
/**
 * The base lies at x 19.6, just before the curves end at 20, 5, so no gap shows between line and
 * head. If a curve's end moves, this has to move with it.
 */
const curveTip = area('M27 5L19.6 1.6V8.4Z', colour.ink);

const trace = 'M3 21C6 7 12 5 13 11S8 25 14 24S19 10 27 8';
const curve = 'M3 26C3 12 10 5 20 5';

/**
 * The shaft runs from 6 to 24 and its ends disappear under heads that reach in to 10 and 20. An
 * icon without a head on one side adds a stroke to lengthen the shaft there.
 */
const arrowsOf = (heads: string): string => svg(30, 30, stroke('M6 15H24'), heads);
const left = area('M2 15L10 10.4V19.6Z', colour.ink);
const right = area('M28 15L20 10.4V19.6Z', colour.ink);

/**
 * Returns the same arrow in two colours. The order matters, because the pair is unpacked by
 * position when the file names are made.
 */
function rotate(width: number, height: number, d: string): [on: string, off: string] {
  const arrow = (fill: string) => svg(width, height, area(d, fill));
  return [arrow(colour.brandDeep), arrow(grey)];
}

/**
 * The keys become part of the file names: Up yields chalkBoard/arrUpOn.png and
 * chalkBoard/arrUpOff.png.
 */
const turns = {
  Up: rotate(21, 20, 'M10.5 1L20 11H14V19H7V11H1Z'),
  Left: rotate(19, 22, 'M1 11L10 1.5V7.5H18V14.5H10V20.5Z'),
  Right: rotate(21, 22, 'M20 11L10.5 1.5V7.5H2V14.5H10.5V20.5Z'),
  Down: rotate(21, 19, 'M10.5 18L1 8H7V1H14V8H20Z'),
};

/** Drawn at twice their size for high-resolution screens. */
export const toolbarPixels: Record<string, string> = {
  'freeHandLine.png': ink(stroke(trace)),
  'freeHandLineBlue.png': ink(line(trace, colour.brandDeep, 2.4)),
  'strLine.png': ink(stroke('M3 27L22 8'), tip),
  'dashLine.png': ink(stroke('M3 27L22 8', dashes), tip),
  'dribLine.png': ink(
    stroke('M3 27C2 21 7 25 7.5 20.5S12 20 12.5 15.5S17 15 17.5 10.5S21 9 22 8'),
    tip,
  ),
  'strkLine.png': ink(stroke('M3 27L15 17L10.5 13.5L22 8'), tip),
  'strCur.png': ink(stroke(curve), curveTip),
  'dashCur.png': ink(stroke(curve, dashes), curveTip),
  'dribCur.png': ink(
    stroke('M3 27C7 24 0 21.5 4 18.5S4 13 8 12.5S9.5 6.5 13.5 8S17 4 20 5'),
    curveTip,
  ),
  'rectangleOutline.png': ink(stroke('M3 6H27V24H3Z')),
  'circleOutline.png': ink(stroke('M3 15A12 9.6 0 1 1 27 15A12 9.6 0 1 1 3 15Z')),
  'arrowHead.png': arrowsOf(right + stroke('M3 15H8')),
  'arrowHeadDouble.png': arrowsOf(left + right),
  'noHead.png': arrowsOf(stroke('M3 15H27')),
  'screenLine.png': arrowsOf(stroke('M3 15H27M27 7V23')),
  'chalkBoard/arrMid.png': svg(
    21,
    22,
    line('M16.6 7.4A7 7 0 1 0 17.4 12.6', grey, 2),
    area('M18.6 3V9.4H12.2Z', grey),
  ),
  ...Object.fromEntries(
    Object.entries(turns).flatMap(([name, [on, off]]) => [
      [`chalkBoard/arr${name}On.png`, on],
      [`chalkBoard/arr${name}Off.png`, off],
    ]),
  ),
};

/** The mouse pointer for drawing freehand. The editor expects its tip at 20, 22. */
export const pencil: Record<string, string> = {
  'freeHand.png': svg(
    42,
    24,
    element('path', {
      d: 'M20 22L21.6 15.4L34.6 2.4Q36 1 37.6 2.4L39.6 4.4Q41 6 39.6 7.4L26.6 20.4Z',
      fill: colour.action,
      stroke: colour.white,
      'stroke-width': 1.4,
      'stroke-linejoin': 'round',
    }),
    area('M20 22L21.2 17L25 20.8Z', colour.ink),
  ),
};

/**
 * Both alignment icons share this drawing. Turning it by -90 degrees about 12, 12, the middle of
 * the 24 unit square, keeps it inside the frame and moves the upper, wider bar to the left.
 */
const centred = (turned: string): string =>
  svg(
    24,
    24,
    element(
      'g',
      { transform: turned },
      line('M12 2V22', colour.brandDeep, 1.8) +
        element('rect', { x: 4, y: 5, width: 16, height: 5, rx: 1, fill: colour.ink }) +
        element('rect', { x: 7, y: 14, width: 10, height: 5, rx: 1, fill: colour.ink }),
    ),
  );

export const toolbarDrawings: Record<string, string> = {
  'alignCenterVertical.svg': centred('rotate(0)'),
  'alignCenterHorizontal.svg': centred('rotate(-90 12 12)'),
};
