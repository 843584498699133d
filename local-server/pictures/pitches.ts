import { element, round } from './svg.ts';

/**
 * Pitches and courts in their real proportions. Every field is described once, in metres, lying on
 * its side: x runs along its length from the left goal line, y across from the upper side line. A
 * view shows the whole field or a part of it in the frame of 120 by 80 units in which diagrams are
 * drawn. Those of the chalkboard are in `tools/draw/chalkboard/pitches.ts`.
 */

export interface Surface {
  ground: string;
  surround: string;
  /** A second colour for mowing stripes, lanes and painted zones. */
  tone: string;
  /** Colour of the lines: white on dark ground, dark on ice. */
  mark: string;
}

export type Mark =
  string | { fill: string; opacity?: number; path: string } | { stroke: string; path: string };

export interface Field {
  length: number;
  width: number;
  surface: Surface;
  marks: Mark[];
  /** Outline of a field that isn't a rectangle. */
  outline?: string;
  stripes?: number;
}

const white = '#ffffff';
const grass: Surface = { ground: '#3f9459', surround: '#34804b', tone: '#479d61', mark: white };

const surfaces = {
  hockey: { ground: '#2a86b4', surround: '#236f98', tone: '#2f8dbb', mark: white },
  netball: { ground: '#7c62ab', surround: '#5f4a8a', tone: '#886fb5', mark: white },
  football: grass,
  rugby: { ground: '#35814c', surround: '#2b6c3f', tone: '#3c8a54', mark: white },
  cricket: { ground: '#6a9c48', surround: '#587f3b', tone: '#73a551', mark: white },
  basketball: { ground: '#cf8f52', surround: '#a9642f', tone: '#b5682f', mark: white },
  tennis: { ground: '#3a72ab', surround: '#4a8b63', tone: '#437bb4', mark: white },
  swimming: { ground: '#3fa9cd', surround: '#d8dde2', tone: '#4fb5d7', mark: white },
  iceHockey: { ground: '#eaf3f8', surround: '#7f98a8', tone: '#dbeaf2', mark: '#323232' },
  volleyball: { ground: '#d98b4a', surround: '#3f7f9f', tone: '#e0965a', mark: white },
  handball: { ground: '#3f95a0', surround: '#e0a458', tone: '#4a9faa', mark: white },
  athletics: { ground: '#c1573b', surround: '#3f9459', tone: '#cb6348', mark: white },
  hall: { ground: '#4b5568', surround: '#3d4656', tone: '#556075', mark: white },
} satisfies Record<string, Surface>;

/** Repeats the marks at the other end of a field. */
function bothEnds(
  length: number,
  draw: (x: (fromGoalLine: number) => number, dir: 1 | -1) => Mark[],
): Mark[] {
  return [...draw((x) => x, 1), ...draw((x) => round(length - x), -1)];
}

const box = (x1: number, y1: number, x2: number, y2: number): string =>
  `M${x1} ${y1}H${x2}V${y2}H${x1}Z`;
const circle = (x: number, y: number, r: number): string =>
  `M${round(x - r)} ${y}a${r} ${r} 0 1 0 ${2 * r} 0a${r} ${r} 0 1 0 ${-2 * r} 0`;
/** Returns an arc between two points. `dir` mirrors it for the other end of the field. */
const arc = (x1: number, y1: number, r: number, x2: number, y2: number, dir: 1 | -1): string =>
  `M${x1} ${y1}A${r} ${r} 0 0 ${dir === 1 ? 1 : 0} ${x2} ${y2}`;
const spot = (x: number, y: number, r: number): Mark => ({ fill: white, path: circle(x, y, r) });
/** Returns a goal with its net behind the goal line. */
const goal = (x: (m: number) => number, middle: number, width: number, depth: number): Mark[] => [
  { fill: white, opacity: 0.3, path: box(x(0), middle - width / 2, x(-depth), middle + width / 2) },
  box(x(0), middle - width / 2, x(-depth), middle + width / 2),
];

const fields = {
  hockey: {
    length: 91.4,
    width: 55,
    surface: surfaces.hockey,
    marks: [
      'M45.7 0V55',
      ...bothEnds(91.4, (x, dir) => [
        ...goal(x, 27.5, 3.66, 1.6),
        `M${x(22.9)} 0V55`,
        // Two quarter circles around the posts, joined by a straight line as wide as the goal.
        `M${x(0)} 11.04A14.63 14.63 0 0 ${dir === 1 ? 1 : 0} ${x(14.63)} 25.67V29.33A14.63 14.63 0 0 ${dir === 1 ? 1 : 0} ${x(0)} 43.96`,
        spot(x(6.4), 27.5, 0.35),
      ]),
    ],
  },
  netball: {
    length: 30.5,
    width: 15.25,
    surface: surfaces.netball,
    marks: [
      { fill: surfaces.netball.tone, path: box(10.17, 0, 20.33, 15.25) },
      'M10.17 0V15.25M20.33 0V15.25',
      circle(15.25, 7.625, 0.45),
      ...bothEnds(30.5, (x, dir) => [
        { fill: surfaces.netball.tone, path: `${arc(x(0), 2.725, 4.9, x(0), 12.525, dir)}Z` },
        arc(x(0), 2.725, 4.9, x(0), 12.525, dir),
        circle(x(0.1), 7.625, 0.28),
      ]),
    ],
  },
  football: {
    length: 105,
    width: 68,
    surface: surfaces.football,
    stripes: 12,
    marks: [
      'M52.5 0V68',
      circle(52.5, 34, 9.15),
      spot(52.5, 34, 0.5),
      ...bothEnds(105, (x, dir) => [
        ...goal(x, 34, 7.32, 2),
        box(x(0), 13.84, x(16.5), 54.16),
        box(x(0), 24.84, x(5.5), 43.16),
        spot(x(11), 34, 0.4),
        arc(x(16.5), 26.69, 9.15, x(16.5), 41.31, dir),
      ]),
    ],
  },
  rugby: {
    // Between the dead-ball lines: 100 m of play and 10 m of in-goal area at each end.
    length: 120,
    width: 70,
    surface: surfaces.rugby,
    stripes: 12,
    marks: [
      {
        fill: surfaces.rugby.surround,
        opacity: 0.55,
        path: box(0, 0, 10, 70) + box(110, 0, 120, 70),
      },
      'M60 0V70',
      ...bothEnds(120, (x) => [
        `M${x(10)} 0V70M${x(32)} 0V70`,
        `M${x(50)} 2.5v5m0 5v5m0 5v5m0 5v5m0 5v5m0 5v5m0 5v5`,
        `M${x(15)} 4v3m0 6v3m0 8v3m0 16v3m0 8v3m0 6v3`,
        // The posts are 5.6 m apart on the goal line.
        { fill: white, path: circle(x(10), 32.2, 0.6) + circle(x(10), 37.8, 0.6) },
        { stroke: white, path: `M${x(10)} 32.2V37.8` },
      ]),
    ],
  },
  basketball: {
    length: 28,
    width: 15,
    surface: surfaces.basketball,
    marks: [
      { fill: surfaces.basketball.tone, path: circle(14, 7.5, 1.8) },
      'M14 0V15',
      circle(14, 7.5, 1.8),
      ...bothEnds(28, (x, dir) => [
        { fill: surfaces.basketball.tone, path: box(x(0), 5.05, x(5.8), 9.95) },
        box(x(0), 5.05, x(5.8), 9.95),
        arc(x(5.8), 5.7, 1.8, x(5.8), 9.3, dir),
        `M${x(0)} .9H${x(2.99)}A6.75 6.75 0 0 ${dir === 1 ? 1 : 0} ${x(2.99)} 14.1H${x(0)}`,
        `M${x(1.2)} 6.6V8.4`,
        { stroke: '#ffd9a3', path: circle(x(1.575), 7.5, 0.23) },
      ]),
    ],
  },
  tennis: {
    length: 23.77,
    width: 10.97,
    surface: surfaces.tennis,
    marks: [
      'M0 1.37H23.77M0 9.6H23.77M5.485 1.37V9.6M18.285 1.37V9.6M5.485 5.485H18.285',
      'M0 5.485h.3M23.77 5.485h-.3',
      { stroke: '#1c1d26', path: 'M11.885 -.6V11.57' },
      { fill: white, path: circle(11.885, -0.6, 0.14) + circle(11.885, 11.57, 0.14) },
    ],
  },
  cricket: {
    length: 140,
    width: 120,
    surface: surfaces.cricket,
    outline: 'M0 60A70 60 0 1 0 140 60A70 60 0 1 0 0 60Z',
    marks: [
      {
        fill: surfaces.cricket.tone,
        path: 'M59.94 32.57H80.06A27.43 27.43 0 0 1 80.06 87.43H59.94A27.43 27.43 0 0 1 59.94 32.57Z',
      },
      { fill: '#5c8f3d', path: box(56, 50, 84, 70) },
      { fill: '#d9c48f', path: box(58.7, 58.47, 81.3, 61.53) },
      'M59.94 58.68V61.32M80.06 58.68V61.32M61.16 58.2V61.8M78.84 58.2V61.8',
    ],
  },
  cricketPitch: {
    length: 23,
    width: 3.05,
    surface: { ...surfaces.cricket, ground: '#d9c48f', surround: '#5f9140' },
    marks: [
      ...bothEnds(23, (x) => [
        `M${x(1.44)} .2V2.85M${x(2.66)} -.3V3.35M${x(0.2)} .2H${x(2.66)}M${x(0.2)} 2.85H${x(2.66)}`,
        {
          fill: '#7a4a21',
          path:
            circle(x(1.44), 1.41, 0.06) +
            circle(x(1.44), 1.525, 0.06) +
            circle(x(1.44), 1.64, 0.06),
        },
      ]),
    ],
  },
  swimming: {
    length: 25,
    width: 15,
    surface: surfaces.swimming,
    marks: [
      // The dark line on the floor of each lane, with a T before the wall.
      ...[1.25, 3.75, 6.25, 8.75, 11.25, 13.75].map((y): Mark => ({
        fill: '#216e9b',
        opacity: 0.45,
        path:
          box(2, y - 0.12, 23, y + 0.12) +
          box(1.9, y - 0.5, 2.1, y + 0.5) +
          box(22.9, y - 0.5, 23.1, y + 0.5),
      })),
      ...[2.5, 5, 7.5, 10, 12.5].flatMap((y): Mark[] => [
        { stroke: white, path: `M0 ${y}H25` },
        { stroke: '#f89c0e', path: `M0 ${y}H5M20 ${y}H25` },
      ]),
    ],
  },
  iceHockey: {
    length: 60,
    width: 30,
    surface: surfaces.iceHockey,
    outline:
      'M8.5 0H51.5A8.5 8.5 0 0 1 60 8.5V21.5A8.5 8.5 0 0 1 51.5 30H8.5A8.5 8.5 0 0 1 0 21.5V8.5A8.5 8.5 0 0 1 8.5 0Z',
    marks: [
      { stroke: '#c7211f', path: 'M30 0V30' },
      { stroke: '#34a2d1', path: circle(30, 15, 4.5) },
      ...bothEnds(60, (x, dir) => [
        { stroke: '#34a2d1', path: `M${x(22.86)} 0V30` },
        { stroke: '#c7211f', path: `M${x(4)} 1.3V28.7` },
        { fill: '#34a2d1', opacity: 0.35, path: `${arc(x(4), 13.17, 1.83, x(4), 16.83, dir)}Z` },
        { stroke: '#c7211f', path: circle(x(10), 8, 4.5) + circle(x(10), 22, 4.5) },
        {
          fill: '#c7211f',
          path:
            circle(x(10), 8, 0.35) +
            circle(x(10), 22, 0.35) +
            circle(x(24.4), 8, 0.35) +
            circle(x(24.4), 22, 0.35),
        },
        { stroke: '#c7211f', path: `M${x(4)} 14.08H${x(2.9)}V15.92H${x(4)}` },
      ]),
    ],
  },
  volleyball: {
    length: 18,
    width: 9,
    surface: surfaces.volleyball,
    marks: ['M6 0V9M12 0V9', { stroke: '#1c1d26', path: 'M9 -.6V9.6' }],
  },
  handball: {
    length: 40,
    width: 20,
    surface: surfaces.handball,
    marks: [
      'M20 0V20',
      ...bothEnds(40, (x, dir) => {
        const sweep = dir === 1 ? 1 : 0;
        const area = `M${x(0)} 2.5A6 6 0 0 ${sweep} ${x(6)} 8.5V11.5A6 6 0 0 ${sweep} ${x(0)} 17.5`;
        return [
          { fill: surfaces.handball.surround, opacity: 0.55, path: `${area}Z` },
          area,
          // The free-throw line: dashed, 3 m outside the goal area.
          `M${x(2.96)} 0A9 9 0 0 ${sweep} ${x(9)} 8.5V11.5A9 9 0 0 ${sweep} ${x(2.96)} 20`,
          `M${x(7)} 9.5V10.5`,
          ...goal(x, 10, 3, 1),
        ];
      }),
    ],
  },
  track: {
    length: 176.9,
    width: 92.5,
    surface: surfaces.athletics,
    outline: 'M46.25 0H130.65A46.25 46.25 0 0 1 130.65 92.5H46.25A46.25 46.25 0 0 1 46.25 0Z',
    marks: [
      ...[1, 2, 3, 4, 5, 6, 7].map((lane) => {
        const inset = lane * 1.22;
        const r = 46.25 - inset;
        return `M46.25 ${inset}H130.65A${r} ${r} 0 0 1 130.65 ${92.5 - inset}H46.25A${r} ${r} 0 0 1 46.25 ${inset}Z`;
      }),
      {
        fill: grass.ground,
        path: 'M46.25 9.76H130.65A36.49 36.49 0 0 1 130.65 82.74H46.25A36.49 36.49 0 0 1 46.25 9.76Z',
      },
      'M46.25 9.76H130.65A36.49 36.49 0 0 1 130.65 82.74H46.25A36.49 36.49 0 0 1 46.25 9.76Z',
      'M130.65 82.74V92.5',
    ],
  },
  lanes: {
    length: 20,
    width: 9.76,
    surface: surfaces.athletics,
    marks: [
      'M0 1.22H20M0 2.44H20M0 3.66H20M0 4.88H20M0 6.1H20M0 7.32H20M0 8.54H20M2 0V9.76M18 0V9.76',
    ],
  },
  grass: { length: 24, width: 16, surface: grass, stripes: 8, marks: [] },
  hall: { length: 24, width: 16, surface: surfaces.hall, marks: [] },
  turf: { length: 24, width: 16, surface: surfaces.hockey, marks: [] },
} satisfies Record<string, Field>;

interface View {
  field: keyof typeof fields;
  /** Units of the frame per metre. */
  scale: number;
  /** Whether the field stands upright, with the goal line at the top. */
  upright?: boolean;
  /** y of the field's top edge in the frame; centred if absent. */
  top?: number;
}

/**
 * What a diagram can be drawn on. Positions in the frame, for those who place players:
 *
 * | pitch | where things are (x, y) |
 * | --- | --- |
 * | hockey-full | goals (5, 40) and (115, 40), side lines y 7 and 73, 23 m lines x 33 and 87 |
 * | hockey-half | goal (60, 7), circle x 35 to 85 and down to y 29, 23 m line y 41, halfway y 76, side lines x 19 and 101 |
 * | hockey-circle | goal (60, 9), circle x 20 to 100 and down to y 44, penalty spot (60, 24), 23 m line y 64 |
 * | netball-full | posts (5, 40) and (115, 40), thirds x 42 and 78, side lines y 13 and 67 |
 * | netball-third | post (60, 8), circle x 29 to 91 and down to y 39, line of the third y 72, side lines x 11 and 109 |
 * | football-full | goals (5, 40) and (115, 40), penalty areas to x 22 and 98, side lines y 5 and 75 |
 * | football-half | goal (60, 6), penalty area x 33 to 87 and down to y 28, halfway y 77, side lines x 14 and 106 |
 * | football-box | goal (60, 8), goal area x 40 to 80 down to y 20, penalty area x 16 to 104 down to y 44 |
 * | rugby-full | posts (14, 40) and (106, 40), 22 m lines x 34 and 86, halfway x 60 |
 * | rugby-half | posts (60, 17), 22 m line y 43, halfway y 76, side lines x 19 and 101 |
 * | rugby-22 | posts (60, 20), 22 m line y 62, side lines outside the frame |
 * | basketball-full | baskets (11, 40) and (109, 40), keys to x 28 and 92, side lines y 11 and 69 |
 * | basketball-half | basket (60, 13), key x 48 to 72 down to y 34, three points down to y 46, halfway y 75 |
 * | tennis-full | net x 60, base lines x 12 and 108, service lines x 34 and 86, doubles lines y 18 and 62 |
 * | tennis-half | net at y 6, service line y 39, base line y 66, doubles lines x 32 and 88 |
 * | cricket-oval | pitch from (54, 40) to (66, 40), inner ring y 24 to 56, boundary x 20 to 100 |
 * | cricket-pitch | stumps (15, 40) and (105, 40), popping creases x 21 and 99 |
 * | swimming-pool | walls x 9 and 111, six lanes with their middles at y 14, 25, 35, 45, 55 and 66 |
 * | ice-hockey-full | goals (13, 40) and (107, 40), blue lines x 47 and 73 |
 * | ice-hockey-zone | goal (60, 18), face-off spots (40, 35) and (80, 35), blue line y 72 |
 * | volleyball-full | net x 60, attack lines x 43 and 77, base lines x 9 and 111, side lines y 15 and 65 |
 * | handball-full | goals (6, 40) and (114, 40), goal areas to x 22 and 98 |
 * | handball-half | goal (60, 8), goal area down to y 29, free-throw line down to y 40, halfway y 78 |
 * | athletics-track | straights y 15 and 65, the finish at (85, 65) |
 * | athletics-lanes | eight lanes of 7 units from y 12 to 68, start x 14, finish x 106 |
 * | grass, hall | an open ground of 24 x 16 m: 5 units are a metre |
 * | hockey-open, football-open, rugby-open | the same on the sport's ground and with its ball |
 */
export const views = {
  'hockey-full': { field: 'hockey', scale: 1.2 },
  'hockey-half': { field: 'hockey', scale: 1.5, upright: true, top: 7 },
  'hockey-circle': { field: 'hockey', scale: 2.4, upright: true, top: 9 },
  'netball-full': { field: 'netball', scale: 3.6 },
  'netball-third': { field: 'netball', scale: 6.4, upright: true, top: 7 },
  'football-full': { field: 'football', scale: 1.04 },
  'football-half': { field: 'football', scale: 1.35, upright: true, top: 6 },
  'football-box': { field: 'football', scale: 2.18, upright: true, top: 8 },
  'rugby-full': { field: 'rugby', scale: 0.93 },
  'rugby-half': { field: 'rugby', scale: 1.18, upright: true, top: 5 },
  'rugby-22': { field: 'rugby', scale: 1.9, upright: true, top: 1 },
  'basketball-full': { field: 'basketball', scale: 3.9 },
  'basketball-half': { field: 'basketball', scale: 5, upright: true, top: 5 },
  'tennis-full': { field: 'tennis', scale: 4.05 },
  'tennis-half': { field: 'tennis', scale: 5.1, upright: true, top: -55 },
  'cricket-oval': { field: 'cricket', scale: 0.57 },
  'cricket-pitch': { field: 'cricketPitch', scale: 4.47 },
  'swimming-pool': { field: 'swimming', scale: 4.1 },
  'ice-hockey-full': { field: 'iceHockey', scale: 1.8 },
  'ice-hockey-zone': { field: 'iceHockey', scale: 2.9, upright: true, top: 6 },
  'volleyball-full': { field: 'volleyball', scale: 5.6 },
  'handball-full': { field: 'handball', scale: 2.7 },
  'handball-half': { field: 'handball', scale: 3.5, upright: true, top: 8 },
  'athletics-track': { field: 'track', scale: 0.6 },
  'athletics-lanes': { field: 'lanes', scale: 5.7 },
  grass: { field: 'grass', scale: 5 },
  hall: { field: 'hall', scale: 5 },
  'hockey-open': { field: 'turf', scale: 5 },
  'football-open': { field: 'grass', scale: 5 },
  'rugby-open': { field: 'grass', scale: 5 },
} satisfies Record<string, View>;

export type PitchName = keyof typeof views;

export const frame = { width: 120, height: 80 };

/** Returns a whole field in metres. */
export function fieldOf(pitch: PitchName): Field {
  return fields[views[pitch].field];
}

export function surfaceOf(pitch: PitchName): Surface {
  return fields[views[pitch].field].surface;
}

/** Returns where the field begins in the frame: along its length, and across. */
function cornerOf({ field, scale, top, upright }: View): { start: number; side: number } {
  const { length, width } = fields[field];
  const across = upright ? frame.width : frame.height;
  return {
    start: top ?? (frame.width - length * scale) / 2,
    side: (across - width * scale) / 2,
  };
}

/**
 * Converts a position in the frame to metres on the field: along its length, and across from its
 * left side.
 */
export function metresAt(pitch: PitchName, [x, y]: readonly [number, number]): [number, number] {
  const view: View = views[pitch];
  const { start, side } = cornerOf(view);
  const [along, across] = view.upright ? [y, x] : [x, y];
  const metres = (across - side) / view.scale;
  return [(along - start) / view.scale, view.upright ? fields[view.field].width - metres : metres];
}

/** Draws a pitch that fills the frame. `weight` is the width of its lines in units. */
export function drawPitch(name: PitchName, weight = 0.5): string {
  const view: View = views[name];
  const field: Field = fields[view.field];
  const { scale } = view;
  const { ground, surround, tone, mark } = field.surface;
  const { start, side } = cornerOf(view);
  // Swap x and y for upright views. That also mirrors the field, which doesn't show.
  const place = view.upright
    ? `matrix(0 ${scale} ${scale} 0 ${side} ${start})`
    : `matrix(${scale} 0 0 ${scale} ${start} ${side})`;
  const outline = field.outline ?? box(0, 0, field.length, field.width);
  const stripe = field.length / (field.stripes ?? 1);
  const stripes = Array.from({ length: Math.floor((field.stripes ?? 0) / 2) }, (_, index) =>
    box(stripe * (2 * index + 1), 0, stripe * (2 * index + 2), field.width),
  ).join('');
  const lines = { fill: 'none', 'stroke-width': weight / scale, 'stroke-linejoin': 'round' };
  const drawn = (field.marks.length ? [outline, ...field.marks] : []).map((entry) => {
    if (typeof entry === 'string')
      return element('path', { d: entry, stroke: mark, 'stroke-opacity': 0.85, ...lines });
    if ('stroke' in entry)
      return element('path', { d: entry.path, stroke: entry.stroke, ...lines });
    return element('path', { d: entry.path, fill: entry.fill, opacity: entry.opacity });
  });
  return (
    element('rect', { width: frame.width, height: frame.height, fill: surround }) +
    element(
      'g',
      { transform: place },
      element('path', { d: outline, fill: ground }) +
        (stripes && element('path', { d: stripes, fill: tone })) +
        drawn.join(''),
    )
  );
}
