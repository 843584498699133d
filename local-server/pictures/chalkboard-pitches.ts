import { write } from './letters.ts';
import { box, circle, ellipse, placePath, placePoint, type Placing, type Point } from './place.ts';
import { type Surface, surfaces } from './surfaces.ts';
import { element, round } from './svg.ts';

/**
 * The pitches of the chalkboard; those of diagrams are in `local-server/pictures/pitches.ts`.
 * Positions are in metres: x along the pitch from the left goal line, y across it. The colours match
 * the drills of each sport and fill the whole drawing.
 */

interface Paint {
  colour: string;
  opacity: number;
}

type Mark =
  | string
  /** Lines with another colour or with dashes. */
  | { line: string; colour?: string; dash?: [on: number, off: number] }
  | { area: string; paint: Paint };

export interface Pitch {
  /** File name in the folder of the fields. */
  file: string;
  /** Size of the drawing with its margins, in units of the canvas. */
  size: [width: number, height: number];
  /** Units for one metre. */
  scale: number;
  upright?: boolean;
  /** The centre of the pitch, if it isn't that of the drawing. */
  middle?: Point;
  length: number;
  width: number;
  surface: Surface;
  /** Outline of a pitch that is not rectangular; "" if it has no border. */
  outline?: string;
  stripes?: number;
  marks?: Mark[];
  /** Markings at the left end; mirrored at the right end. */
  ends?: Mark[];
}

const white = '#FFFFFF';
const dark = '#333333';
/** Width of all lines, in units of the canvas. */
const weight = 2;

const grass = surfaces.football;
const blueHall = surfaces.hockey;
const basketball = surfaces.basketball;
const whole = (colour: string): Paint => ({ colour, opacity: 1 });
const mown: Paint = { colour: white, opacity: 0.06 };
const lacquer: Paint = { colour: '#990000', opacity: 0.3 };
const net: Paint = { colour: white, opacity: 0.35 };
const zone: Paint = { colour: white, opacity: 0.1 };

const area = (path: string, paint: Paint): Mark => ({ area: path, paint });
const spot = (x: number, y: number, r: number, colour = white): Mark =>
  area(circle(x, y, r), { colour, opacity: 1 });
const dashed = (line: string, on = 8, off = 6): Mark => ({ line, dash: [on, off] });
/** Draws a goal with its net behind the goal line. */
const goal = (middle: number, wide: number, deep: number): Mark[] => {
  const frame = `M0 ${middle - wide / 2}H${-deep}V${middle + wide / 2}H0`;
  return [area(`${frame}Z`, net), frame];
};
/** Draws a net across the middle, with its two posts. */
const tapeAcross = (middle: number, from: number, to: number, post: number): Mark[] => [
  { line: `M${middle} ${from}V${to}`, colour: dark },
  spot(middle, from, post, dark),
  spot(middle, to, post, dark),
];

/** Returns the positions of home, first, second and third base. */
function diamond(side: number, home: Point): Point[] {
  const half = side * Math.SQRT1_2;
  const [x, y] = home;
  return [home, [x + half, y - half], [x, y - 2 * half], [x - half, y - half]];
}
const through = (points: Point[]): string => `M${points.map((point) => point.join(' ')).join('L')}`;

function rounders(): Pick<Pitch, 'marks'> {
  const home: Point = [18.5, 22.3];
  const [, first, second, third] = diamond(12, home);
  const fourth: Point = [third[0] + 8.5 * Math.SQRT1_2, third[1] + 8.5 * Math.SQRT1_2];
  const posts = [first, second, third, fourth];
  return {
    marks: [
      area(`${through([[home[0] - 1, home[1]], [home[0] + 1, home[1]], ...posts])}Z`, zone),
      // The running track round the posts, and the line behind which a ball counts as a backward
      // hit.
      dashed(through([[home[0] + 1, home[1]], ...posts])),
      `M${home[0] + 1} ${home[1]}H36M${fourth[0]} ${fourth[1]}L${home[0] - 1} ${home[1]}H1`,
      box(home[0] - 1, home[1], home[0] + 1, home[1] + 2),
      box(home[0] - 1.25, home[1] - 10, home[0] + 1.25, home[1] - 7.5),
      ...posts.map(([x, y]) => spot(x, y, 0.36)),
    ],
  };
}

function teeBall(): Pick<Pitch, 'marks'> {
  const home: Point = [22, 40];
  const bases = diamond(15.2, home);
  const reach = 31.5;
  const corner = reach * Math.SQRT1_2;
  const [left, right] = [-corner, corner].map((x) => `${home[0] + x} ${home[1] - corner}`);
  const infield = 19.8 * Math.SQRT1_2;
  const base = ([x, y]: Point): string =>
    through([
      [x, y - 0.75],
      [x + 0.75, y],
      [x, y + 0.75],
      [x - 0.75, y],
    ]) + 'Z';
  return {
    marks: [
      area(`M${home.join(' ')}L${left}A${reach} ${reach} 0 0 1 ${right}Z`, whole(grass.ground)),
      area(
        `M${home.join(' ')}L${home[0] - infield} ${home[1] - infield}A16.4 16.4 0 0 1 ${home[0] + infield} ${home[1] - infield}Z`,
        whole('#d9c48f'),
      ),
      area(`${through(diamond(12.2, [home[0], home[1] - 2.2]))}Z`, whole(grass.ground)),
      `M${home.join(' ')}L${left}A${reach} ${reach} 0 0 1 ${right}Z`,
      through([bases[1], bases[2], bases[3]]),
      // The ball must be hit beyond this line.
      dashed(
        `M${home[0] - 3.23} ${home[1] - 3.23}A4.57 4.57 0 0 1 ${home[0] + 3.23} ${home[1] - 3.23}`,
        5,
        4,
      ),
      circle(home[0], home[1] - 10.7, 1.5),
      ...bases.map((point) => area(base(point), { colour: white, opacity: 1 })),
    ],
  };
}

/**
 * Returns the point where a circle round the middle of the left goal line meets the oval boundary.
 */
function onOval(length: number, width: number, radius: number): Point {
  const [a, b] = [length / 2, width / 2];
  let x = 0;
  while (x * x + b * b * (1 - ((x - a) / a) ** 2) < radius * radius) x += 0.01;
  return [x, Math.sqrt(radius * radius - x * x)];
}

function australian(): Pick<Pitch, 'ends'> {
  const [x, up] = onOval(165, 135, 50);
  return {
    ends: [
      `M${x} ${67.5 - up}A50 50 0 0 1 ${x} ${67.5 + up}`,
      'M0 64.3H9V70.7H0',
      ...[57.9, 64.3, 70.7, 77.1].map((y) => spot(Math.abs(y - 67.5) > 5 ? 0.9 : 0.1, y, 0.9)),
    ],
  };
}

/** Draws the lines every ten metres, with numbers that can be read from both sides. */
function rugbyLeague(): Pick<Pitch, 'marks' | 'ends'> {
  return {
    marks: [
      'M58 0V68',
      area(box(0, 0, 8, 68) + box(108, 0, 116, 68), zone),
      ...['10', '20', '30', '40', '50', '40', '30', '20', '10'].flatMap((number, index) => {
        const x = 18 + index * 10;
        // The line runs between the two digits.
        return [...number].flatMap((figure, index) => [
          write(figure, [index ? x - 1.7 : x + 1.7, 5.4], 3.4, 2),
          write(figure, [index ? x + 1.7 : x - 1.7, 62.6], 3.4),
        ]);
      }),
    ],
    ends: [
      'M8 0V68M18 0V68M28 0V68M38 0V68M48 0V68',
      dashed('M8 10H58M8 20H58M8 48H58M8 58H58', 3, 7),
      'M8 31.25V36.75',
      spot(8, 31.25, 0.7),
      spot(8, 36.75, 0.7),
    ],
  };
}

export const pitches: Record<string, Pitch> = {
  hockey_outdoor_field: {
    file: 'hockey/field_outdoorKestrova',
    size: [650, 420],
    scale: 6.7,
    length: 91.4,
    width: 55,
    surface: surfaces.hockey,
    marks: ['M45.7 0V55'],
    ends: [
      ...goal(27.5, 3.66, 1.2),
      area('M0 11.04A14.63 14.63 0 0 1 14.63 25.67V29.33A14.63 14.63 0 0 1 0 43.96Z', zone),
      'M22.9 0V55M0 11.04A14.63 14.63 0 0 1 14.63 25.67V29.33A14.63 14.63 0 0 1 0 43.96',
      dashed('M0 6.04A19.63 19.63 0 0 1 19.63 25.67V29.33A19.63 19.63 0 0 1 0 48.96', 5, 8),
      spot(6.4, 27.5, 0.45),
    ],
  },
  hockey_indoor_field: {
    file: 'hockey/field_indoorKestrova',
    size: [680, 440],
    scale: 14.4,
    length: 44,
    width: 22,
    surface: surfaces.hockey,
    marks: ['M22 0V22'],
    ends: [
      ...goal(11, 3, 0.9),
      area('M0 .5A9 9 0 0 1 9 9.5V12.5A9 9 0 0 1 0 21.5Z', zone),
      'M0 .5A9 9 0 0 1 9 9.5V12.5A9 9 0 0 1 0 21.5',
      spot(7, 11, 0.2),
    ],
  },
  rugby_outdoor_field: {
    file: 'rugby/Field_Kestrova',
    size: [950, 580],
    scale: 7.1,
    length: 120,
    width: 70,
    surface: surfaces.rugby,
    marks: ['M60 0V70', area(box(0, 0, 10, 70) + box(110, 0, 120, 70), zone)],
    ends: [
      'M10 0V70M32 0V70',
      dashed('M50 0V70', 14, 10),
      dashed('M15 5H60M15 15H60M15 55H60M15 65H60M15 5V65', 6, 12),
      'M10 32.2V37.8',
      spot(10, 32.2, 0.7),
      spot(10, 37.8, 0.7),
    ],
  },
  netball_court: {
    file: 'netball/Court_Kestrova',
    size: [750, 420],
    scale: 21.4,
    length: 30.5,
    width: 15.25,
    surface: surfaces.netball,
    marks: [
      area(box(10.167, 0, 20.333, 15.25), zone),
      'M10.167 0V15.25M20.333 0V15.25',
      circle(15.25, 7.625, 0.45),
    ],
    ends: [
      area('M0 2.725A4.9 4.9 0 0 1 0 12.525Z', zone),
      'M0 2.725A4.9 4.9 0 0 1 0 12.525',
      spot(0.1, 7.625, 0.24),
    ],
  },
  football_outdoor_field: {
    file: 'football/Large_Kestrova',
    size: [740, 530],
    scale: 6.2,
    length: 105,
    width: 68,
    surface: grass,
    stripes: 15,
    marks: ['M52.5 0V68', circle(52.5, 34, 9.15), spot(52.5, 34, 0.55)],
    ends: [
      ...goal(34, 7.32, 2),
      `${box(0, 13.84, 16.5, 54.16)}${box(0, 24.84, 5.5, 43.16)}M16.5 26.69A9.15 9.15 0 0 1 16.5 41.31`,
      'M0 1.2A1.2 1.2 0 0 0 1.2 0M1.2 68A1.2 1.2 0 0 0 0 66.8',
      spot(11, 34, 0.45),
    ],
  },
  futsal: {
    file: 'football/Futsal_Kestrova',
    size: [820, 530],
    scale: 17.6,
    // The canvas cuts off five units on one side.
    middle: [410, 260],
    length: 40,
    width: 20,
    surface: grass,
    marks: ['M20 0V20', circle(20, 10, 3), spot(20, 10, 0.2)],
    ends: [
      ...goal(10, 3, 0.9),
      area('M0 2.5A6 6 0 0 1 6 8.5V11.5A6 6 0 0 1 0 17.5Z', zone),
      'M0 2.5A6 6 0 0 1 6 8.5V11.5A6 6 0 0 1 0 17.5',
      'M0 .4A.4 .4 0 0 0 .4 0M.4 20A.4 .4 0 0 0 0 19.6',
      spot(6, 10, 0.18),
      spot(10, 10, 0.18),
    ],
  },
  tennis_court: {
    file: 'tennis/field_courtKestrova',
    size: [800, 450],
    scale: 28.5,
    length: 23.77,
    width: 10.97,
    surface: surfaces.tennis,
    marks: ['M5.485 5.485H18.285', ...tapeAcross(11.885, -0.91, 11.88, 0.16)],
    ends: ['M0 1.37H11.885M0 9.6H11.885M5.485 1.37V9.6M0 5.485H.25'],
  },
  basketball_court: {
    file: 'basketball/field_courtKestrova',
    size: [768, 450],
    scale: 23.4,
    length: 28.65,
    width: 15.24,
    surface: basketball,
    marks: [
      area(circle(14.325, 7.62, 1.83), lacquer),
      'M14.325 0V15.24',
      circle(14.325, 7.62, 1.83),
      circle(14.325, 7.62, 0.61),
    ],
    ends: [
      area(box(0, 5.18, 5.79, 10.06), lacquer),
      box(0, 5.18, 5.79, 10.06),
      'M5.79 5.79A1.83 1.83 0 0 1 5.79 9.45',
      dashed('M5.79 5.79A1.83 1.83 0 0 0 5.79 9.45', 6, 5),
      'M0 .91H4.32A7.24 7.24 0 0 1 4.32 14.33H0',
      'M1.22 6.4H1.6A1.22 1.22 0 0 1 1.6 8.84H1.22M1.22 6.7V8.54',
      circle(1.6, 7.62, 0.23),
    ],
  },
  basketball_fiba_court: {
    file: 'basketball/field_FIBAcourtKestrova',
    size: [768, 450],
    scale: 24,
    length: 28,
    width: 15,
    surface: basketball,
    marks: [area(circle(14, 7.5, 1.8), lacquer), 'M14 0V15', circle(14, 7.5, 1.8)],
    ends: [
      area(box(0, 5.05, 5.8, 9.95), lacquer),
      box(0, 5.05, 5.8, 9.95),
      'M5.8 5.7A1.8 1.8 0 0 1 5.8 9.3',
      'M0 .9H2.99A6.75 6.75 0 0 1 2.99 14.1H0',
      'M1.2 6.25H1.575A1.25 1.25 0 0 1 1.575 8.75H1.2M1.2 6.6V8.4',
      circle(1.575, 7.5, 0.23),
    ],
  },
  gaaPitch: {
    file: 'gaa/full_pitch',
    size: [602, 850],
    // The canvas is 26 units longer than the drawing.
    middle: [301, 437],
    scale: 5.55,
    upright: true,
    length: 145,
    width: 90,
    surface: grass,
    marks: ['M72.5 40V50'],
    ends: [
      ...goal(45, 6.5, 2),
      area(box(0, 35.5, 13, 54.5), zone),
      'M13 0V90M20 0V90M45 0V90M65 0V90M0 38H4.5V52H0M0 35.5H13M13 54.5H0',
      'M20 32A13 13 0 0 1 20 58',
      spot(11, 45, 0.5),
    ],
  },
  handball_court: {
    file: 'handball/field_courtKestrova',
    size: [740, 410],
    scale: 17,
    length: 40,
    width: 20,
    surface: surfaces.handball,
    marks: ['M20 0V20'],
    ends: [
      ...goal(10, 3, 0.9),
      area('M0 2.5A6 6 0 0 1 6 8.5V11.5A6 6 0 0 1 0 17.5Z', zone),
      'M0 2.5A6 6 0 0 1 6 8.5V11.5A6 6 0 0 1 0 17.5M7 9.5V10.5M4 9.92V10.08',
      dashed('M2.96 0A9 9 0 0 1 9 8.5V11.5A9 9 0 0 1 2.96 20'),
    ],
  },
  volleyball_court: {
    file: 'volleyball/field_courtKestrova',
    size: [400, 625],
    scale: 29.5,
    upright: true,
    length: 18,
    width: 9,
    surface: surfaces.volleyball,
    marks: [area(box(6, 0, 12, 9), zone), ...tapeAcross(9, -1, 10, 0.16)],
    ends: ['M6 0V9', dashed('M6 -1.4V0M6 9V10.4', 5, 5)],
  },
  cricket_pitch: {
    file: 'cricket/field_kestrova',
    size: [560, 600],
    scale: 3.84,
    upright: true,
    length: 150,
    width: 138,
    surface: surfaces.cricket,
    outline: ellipse(75, 69, 75, 69),
    marks: [
      area(
        'M64.94 41.57H85.06A27.43 27.43 0 0 1 85.06 96.43H64.94A27.43 27.43 0 0 1 64.94 41.57Z',
        zone,
      ),
      dashed(
        'M64.94 41.57H85.06A27.43 27.43 0 0 1 85.06 96.43H64.94A27.43 27.43 0 0 1 64.94 41.57Z',
      ),
      area(box(62.4, 67, 87.6, 71), whole('#d9c48f')),
    ],
    ends: [{ line: 'M66.16 67V71M64.94 67.6V70.4', colour: white }],
  },
  rugbyLeague_outdoor_field: {
    file: 'rugby/field_outdoorLeagueKestrova',
    size: [816, 500],
    scale: 6.35,
    length: 116,
    width: 68,
    surface: surfaces.rugby,
    ...rugbyLeague(),
  },
  iceHockey_rink: {
    file: 'iceHockey/field_rinkKestrova',
    size: [674, 376],
    scale: 9.5,
    length: 60,
    width: 30,
    surface: surfaces.iceHockey,
    outline:
      'M8.5 0H51.5A8.5 8.5 0 0 1 60 8.5V21.5A8.5 8.5 0 0 1 51.5 30H8.5A8.5 8.5 0 0 1 0 21.5V8.5A8.5 8.5 0 0 1 8.5 0Z',
    marks: [
      { line: 'M30 0V30', colour: '#FF0000' },
      { line: circle(30, 15, 4.5), colour: '#0000FF' },
      spot(30, 15, 0.3, '#0000FF'),
    ],
    ends: [
      area('M4 13.17A1.83 1.83 0 0 1 4 16.83Z', { colour: '#66C2FF', opacity: 1 }),
      { line: 'M22.86 0V30', colour: '#0000FF' },
      {
        line: `M4 1.28V28.72M4 13.17A1.83 1.83 0 0 1 4 16.83${circle(10, 8, 4.5)}${circle(10, 22, 4.5)}`,
        colour: '#FF0000',
      },
      ...[8, 22].flatMap((y) => [spot(10, y, 0.3, '#FF0000'), spot(24.36, y, 0.3, '#FF0000')]),
      { line: 'M4 14.08H2.9V15.92H4', colour: '#FF0000' },
    ],
  },
  rounders_pitch: {
    file: 'rounders/field_kestrova',
    size: [750, 630],
    middle: [380, 315],
    scale: 15.4,
    length: 37,
    width: 27.5,
    surface: grass,
    ...rounders(),
  },
  tee_ball_pitch: {
    file: 'teeBall/field_kestrova',
    size: [600, 600],
    scale: 13,
    length: 44,
    width: 44,
    surface: grass,
    outline: '',
    ...teeBall(),
  },
  australian_football_pitch: {
    file: 'footy/field_kestrova',
    size: [520, 430],
    scale: 3,
    length: 165,
    width: 135,
    surface: grass,
    outline: ellipse(82.5, 67.5, 82.5, 67.5),
    marks: [
      area(box(57.5, 42.5, 107.5, 92.5), zone),
      box(57.5, 42.5, 107.5, 92.5),
      circle(82.5, 67.5, 10),
      circle(82.5, 67.5, 3),
      'M82.5 57.5V77.5',
    ],
    ...australian(),
  },
  lacrosse_field: {
    file: 'lacrosse/field_kestrova2',
    size: [535, 318],
    scale: 5,
    length: 100.6,
    width: 54.9,
    surface: grass,
    marks: ['M50.3 0V54.9M41.16 9.15H59.44M41.16 45.75H59.44', spot(50.3, 27.45, 0.6)],
    ends: [
      area(box(0, 9.15, 32, 45.75), zone),
      'M32 0V54.9M0 9.15H32M0 45.75H32',
      circle(13.7, 27.45, 2.74),
      'M13.7 26.54V28.36L12 27.45Z',
    ],
  },
  badminton_court: {
    file: 'badminton/field_courtKestrova',
    size: [800, 450],
    scale: 50,
    length: 13.4,
    width: 6.1,
    surface: blueHall,
    marks: tapeAcross(6.7, -0.1, 6.2, 0.08),
    ends: ['M0 .46H6.7M0 5.64H6.7M.76 0V6.1M4.72 0V6.1M0 3.05H4.72'],
  },
  ultimate_field: {
    file: 'ultimate/field_kestrova',
    size: [680, 430],
    scale: 5.7,
    length: 100,
    width: 37,
    surface: grass,
    ends: [area(box(0, 0, 18, 37), zone), 'M18 0V37', 'M35.2 17.7L36.8 19.3M36.8 17.7L35.2 19.3'],
  },
  korfball_court: {
    file: 'korfball/court_kestrova',
    size: [660, 370],
    scale: 14.3,
    length: 40,
    width: 20,
    surface: blueHall,
    marks: ['M20 0V20'],
    ends: [
      area(circle(9.17, 10, 2.5), zone),
      circle(9.17, 10, 2.5),
      'M6.67 10H9.17',
      spot(9.17, 10, 0.18),
      spot(6.67, 10, 0.34, '#FFFF00'),
      { line: circle(6.67, 10, 0.34), colour: dark },
    ],
  },
};

function draw(mark: Mark, placing: Placing, ink: string): string {
  if (typeof mark !== 'string' && 'area' in mark) {
    const { colour, opacity } = mark.paint;
    return element('path', {
      d: placePath(mark.area, placing),
      fill: colour,
      'fill-opacity': opacity === 1 ? undefined : opacity,
      'stroke-width': 0,
    });
  }
  const { line, colour = ink, dash } = typeof mark === 'string' ? { line: mark } : mark;
  return element('path', {
    d: placePath(line, placing),
    fill: 'none',
    stroke: colour,
    'stroke-width': weight,
    'stroke-linejoin': 'round',
    'stroke-dasharray': dash?.join(' '),
  });
}

/** Returns how to convert metres on the pitch into positions in the drawing. */
function placingOf({ size, scale, upright, middle, length, width }: Pitch): Placing {
  const turns = upright ? 1 : 0;
  const origin = middle ?? ([size[0] / 2, size[1] / 2] as const);
  return {
    scale,
    turns,
    origin: placePoint([-length / 2, -width / 2], { scale, turns, origin }),
  };
}

/** Returns two opposite corners of the pitch in its drawing. */
export function cornersOf(pitch: Pitch): [Point, Point] {
  const placing = placingOf(pitch);
  return [placing.origin, placePoint([pitch.length, pitch.width], placing)];
}

/** Returns a pitch as the SVG file that the canvas loads. */
export function drawPitch(pitch: Pitch): string {
  const { size, length, width, surface, stripes = 0 } = pitch;
  const ink = surface.mark;
  const placing = placingOf(pitch);
  const far = placePoint([length, 0], placing);
  const outline = pitch.outline ?? box(0, 0, length, width);
  const stripe = length / (stripes || 1);
  const mowing = Array.from({ length: stripes / 2 }, (_, index) =>
    box(stripe * (2 * index + 1), 0, stripe * (2 * index + 2), width),
  ).join('');
  const areas = (marks: Mark[] = []) =>
    marks.filter((mark) => typeof mark !== 'string' && 'area' in mark && mark.paint.opacity < 1);
  const lines = (marks: Mark[] = []) => marks.filter((mark) => !areas(marks).includes(mark));
  const all = [areas, lines].flatMap((part) => [
    ...(part === lines && outline ? [draw(outline, placing, ink)] : []),
    ...part(pitch.marks).map((mark) => draw(mark, placing, ink)),
    ...part(pitch.ends).flatMap((mark) => [
      draw(mark, placing, ink),
      draw(mark, { ...placing, mirrored: true, origin: far }, ink),
    ]),
  ]);
  return [
    // Code that places objects on the pitch reads its corner and the length of a metre here.
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${size.join(' ')}" width="${size[0]}" height="${size[1]}" data-corner="${placing.origin.map(round).join(' ')}" data-metre="${placing.scale}">`,
    // The background is larger than the drawing, because some canvases are larger, too.
    element('rect', {
      x: -50,
      y: -50,
      width: size[0] + 100,
      height: size[1] + 100,
      fill: surface.surround,
      'stroke-width': 0,
    }),
    outline && draw(area(outline, whole(surface.ground)), placing, ink),
    mowing && draw(area(mowing, mown), placing, ink),
    ...all,
    '</svg>',
  ].join('');
}
