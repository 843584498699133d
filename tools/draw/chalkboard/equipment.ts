/*
 * Defines the chalkboard's objects as small lists of SVG shapes and wraps one of them in an `svg`
 * element on request. Helpers for filled shapes, plain areas and lines return markup; builders
 * such as those for discs, players, cones and balls combine it into a Drawing with its width and
 * height. The `equipment` table calls these builders once, while the module loads, and its keys
 * become file names. A separate lookup translates such a key into the names used for the toolbar
 * icon and the mouse pointer.
 */
import { write } from '../../../local-server/pictures/letters.ts';
import { box, circle, ellipse, type Point } from '../../../local-server/pictures/place.ts';
import { element } from '../../../local-server/pictures/svg.ts';

/**
 * The objects for the chalkboard. They are shown 10 to 20 pixels wide, so they have few, bold
 * shapes and an edge that is visible on any background. Objects that can be rotated face right,
 * which is their initial direction.
 */

interface Tone {
  fill: string;
  edge: string;
}

const white = '#FFFFFF';
const ink = '#333333';
/**
 * The keys end up in file names through `each`, so renaming a colour renames files, and a new one
 * adds a drawing to every set made that way. Any string is accepted as a key by the type, so a
 * misspelled colour only shows when a builder reads the missing tone and throws.
 */
const tones: Record<string, Tone> = {
  black: { fill: '#000000', edge: white },
  blue: { fill: '#0000FF', edge: white },
  green: { fill: '#006600', edge: white },
  red: { fill: '#FF0000', edge: white },
  orange: { fill: '#FF6600', edge: white },
  white: { fill: white, edge: ink },
  yellow: { fill: '#FFFF00', edge: ink },
};
/**
 * Usual line width in units of the drawing. Half of it lies outside the path, so a disc of radius
 * 14 reaches exactly 15, the edge of its 30 unit square. Thicker lines need smaller shapes, or
 * they are cut off.
 */
const weight = 2;

/** Width, height and shapes of a drawing. */
export type Drawing = [width: number, height: number, ...shapes: string[]];

const shape = (d: string, { fill, edge }: Tone, width = weight): string =>
  element('path', { d, fill, stroke: edge, 'stroke-width': width, 'stroke-linejoin': 'round' });
/**
 * Has no outline, for details that lie within another shape.
 */
const area = (d: string, fill: string, opacity?: number): string =>
  element('path', { d, fill, 'fill-opacity': opacity, 'stroke-width': 0 });
/**
 * The fill has to be "none", because SVG otherwise fills even open paths with black.
 */
const line = (d: string, stroke: string, width = weight, opacity?: number): string =>
  element('path', {
    d,
    fill: 'none',
    stroke,
    'stroke-width': width,
    'stroke-opacity': opacity,
    'stroke-linecap': 'round',
    'stroke-linejoin': 'round',
  });
/** Draws lines that are visible on light and dark backgrounds. */
const bright = (d: string, colour = white, width = weight): string =>
  line(d, ink, width + 1.6, 0.55) + line(d, colour, width);
/**
 * Chooses the colour for marks on top of a tone: dark on white and yellow, white on the rest. It
 * compares the exact text of the fill, so another light tone has to be added here, in the same
 * capitals.
 */
const inEdge = ({ fill }: Tone): string => (fill === white || fill === '#FFFF00' ? ink : white);

/** A disc with a point that shows the direction of the player. */
const nosed = 'M29 15L19.6 5.2A12 12 0 1 0 19.6 24.8Z';
/**
 * Letters are drawn as lines and not as SVG text, so the files look the same without any font.
 */
const letter = (word: string, at: Point, height: number, tone: Tone, width = 2.6): string =>
  line(write(word, at, height), inEdge(tone), width);
/**
 * Names of two letters have to be smaller and thinner to fit the circle: "GK" is 9.4 high, a
 * single "A" 13.5.
 */
const disc = (word: string, tone: Tone): Drawing => [
  30,
  30,
  shape(circle(15, 15, 14), tone),
  word.length > 1 ? letter(word, [15, 15], 9.4, tone, 2.2) : letter(word, [15, 15], 13.5, tone),
];

const skin = '#FFCC63';
/**
 * Takes just the edge from the tone. The fill is the same for all teams, so the head stands out
 * from the shirt.
 */
const head = (x: number, y: number, r: number, { edge }: Tone): string =>
  shape(circle(x, y, r), { fill: skin, edge }, 1.4);

/** A player from above: the shoulders, and the head in front of them. */
const above = (tone: Tone): Drawing => [
  15,
  30,
  shape('M7 1C11.5 1 12.5 9 12.5 15S11.5 29 7 29S1 21 1 15S2.5 1 7 1Z', tone),
  head(9, 15, 4.6, tone),
];

/** A player from above with both arms stretched out. */
const reaching = (tone: Tone, x = 0): string =>
  shape(
    `M${x + 6} 3C${x + 9} 1 ${x + 15} 1.6 ${x + 17} 3.6C${x + 17.4} 6 ${x + 14} 7.4 ${x + 11.4} 7.6C${x + 12.6} 12 ${x + 12.6} 18 ${x + 11.4} 22.4C${x + 14} 22.6 ${x + 17.4} 24 ${x + 17} 26.4C${x + 15} 28.4 ${x + 9} 29 ${x + 6} 27C${x + 2.4} 24 ${x + 1} 20 ${x + 1} 15S${x + 2.4} 6 ${x + 6} 3Z`,
    tone,
  ) + head(x + 8, 15, 4.6, tone);

/** A rugby player on the ground who presents the ball to the team. */
const presenting = (tone: Tone): Drawing => [
  30,
  20,
  line('M10 8L2.4 4.4M10 12L2 14.6', ink, 4.6) + line('M10 8L2.4 4.4M10 12L2 14.6', skin, 2.6),
  line('M17 7L23.6 9.4M17 13L23.6 11.4', ink, 4.2) +
    line('M17 7L23.6 9.4M17 13L23.6 11.4', skin, 2.2),
  shape(
    'M8 5.6C11 4.4 15 4.4 18 5.4C19.4 8 19.4 12 18 14.6C15 15.6 11 15.6 8 14.4C7 12 7 8 8 5.6Z',
    tone,
    1.4,
  ),
  head(20, 4.6, 2.9, tone),
  shape(ellipse(26, 10.4, 3.2, 2.3), { fill: white, edge: ink }, 1.2),
];

/**
 * The shield is drawn after the player and starts at x = 17, so it covers the ends of the
 * stretched arms. With its outline it reaches 22.7, hence the width of 23 where the player alone
 * needs 18.
 */
const shield = (tone: Tone): Drawing => [
  23,
  30,
  reaching(tone),
  shape('M17 3.4H20.4Q22 3.4 22 5V25Q22 26.6 20.4 26.6H17Z', { fill: '#FF0000', edge: white }, 1.4),
];

/**
 * The band's slanted ends follow the sides of the cone about half a unit further in, so the
 * outline stays visible. If the cone's slope changes, these points have to change too.
 */
const cone = (tone: Tone): Drawing => [
  30,
  30,
  shape('M2 24.4H6.4L12.6 3.4Q13.2 1.4 15 1.4T17.4 3.4L23.6 24.4H28V28.6H2Z', tone),
  area('M10.1 13.4H19.9L21.4 18.6H8.6Z', inEdge(tone)),
];

const ballEdge = 2.4;
/**
 * Without seams the second shape is an empty string, which vanishes when the shapes are joined.
 * The football reuses this drawing inside its own list and therefore cuts off the first two items,
 * the width and height.
 */
const ball = (fill: string, seams = '', seamColour = ink): Drawing => [
  30,
  30,
  shape(circle(15, 15, 13.8), { fill, edge: fill === '#000000' ? white : ink }, ballEdge),
  seams && line(seams, seamColour, 2),
];

const stumpSet = 'M8 5V28M15 5V28M22 5V28';
const wood = '#FFCC63';

/**
 * Draws a square with `cells` rows and columns. The inner lines come first so that the thicker
 * border covers their ends.
 */
const grid = (cells: number): Drawing => {
  const inner = Array.from({ length: cells - 1 }, (_, index) => {
    // Divides the 57 units between the borders at 1.5 and 58.5. Two cells give one line at 30,
    // four give lines at 15.75, 30 and 44.25. For one cell the list is empty, and no inner path is
    // drawn.
    const at = 1.5 + ((index + 1) * 57) / cells;
    return `M${at} 1.5V58.5M1.5 ${at}H58.5`;
  }).join('');
  return [
    60,
    60,
    inner && bright(inner, white, 0.9),
    bright(box(1.5, 1.5, 58.5, 58.5), white, 1.4),
  ];
};

/**
 * A bar with a short foot at each end, centred on `x`. It starts with its own M command, so
 * several hurdles can be joined into one path.
 */
const hurdle = (x: number): string => `M${x} 4V26M${x - 2.6} 4H${x + 2.6}M${x - 2.6} 26H${x + 2.6}`;

/**
 * Alternates between outer and inner corners, so a star with 9 points has 18 corners, 20 degrees
 * apart.
 */
const starOf = (points: number, outer: number, inner: number): string =>
  Array.from({ length: points * 2 }, (_, index) => {
    const radius = index % 2 ? inner : outer;
    // A quarter turn is subtracted so that the first point is at the top. For 9 points with the
    // radii 14 and 7.4, the path begins M15.0 1.0L17.5 8.0.
    const angle = (Math.PI * index) / points - Math.PI / 2;
    const [x, y] = [15 + radius * Math.cos(angle), 15 + radius * Math.sin(angle)];
    return `${index ? 'L' : 'M'}${x.toFixed(1)} ${y.toFixed(1)}`;
  }).join('') + 'Z';

/**
 * Each key is the stem of the SVG file, and otherNames derives two more names from it, so a
 * renamed key affects three files. The table is filled while the module loads. Constants that it
 * uses must therefore be defined above it, whereas `each` and `capital` may follow, because
 * function declarations are hoisted.
 */
export const equipment: Record<string, Drawing> = {
  ...each('dot_', (tone) => [30, 30, shape(nosed, tone)]),
  ...each('g_', (tone) => [
    30,
    30,
    shape(
      'M29 15L22.6 8V4.4Q22.6 2 20.2 2H4Q1.4 2 1.4 4.6V25.4Q1.4 28 4 28H20.2Q22.6 28 22.6 25.6V22Z',
      tone,
    ),
    letter('G', [12, 15], 12, tone),
  ]),
  ...each('marker_', cone),
  ...each('p_', above),
  ...Object.fromEntries(
    ['blue', 'red'].flatMap((colour) =>
      ['A', 'D', 'F'].map((role) => [`letter${role}_${colour}`, disc(role, tones[colour])]),
    ),
  ),
  ...Object.fromEntries(
    ['black', 'white'].flatMap((colour) =>
      ['C', 'GD', 'GA', 'GK', 'GS', 'WA', 'WD'].map((position) => [
        `dot_${colour}${position}`,
        disc(position, tones[colour]),
      ]),
    ),
  ),
  ...Object.fromEntries(
    ['blue', 'red', 'white', 'yellow'].flatMap((colour): [string, Drawing][] => [
      [`rugby${capital(colour)}`, [18, 30, reaching(tones[colour])]],
      [`presentingBall_${colour}`, presenting(tones[colour])],
    ]),
  ),
  rugbyBlueShield: shield(tones['blue']),
  rugbyWhiteShield: shield(tones['white']),

  h_ball: ball(white),
  rounders_ball: ball(white, 'M6 5.4Q12 15 6 24.6M24 5.4Q18 15 24 24.6', '#FF0000'),
  cricket_ball: ball('#990000', 'M11 3Q14 15 11 27M19 3Q16 15 19 27', white),
  tennisBall: ball('#FFFF00', 'M5 6Q14 15 5 24M25 6Q16 15 25 24'),
  b_ball: ball('#FF6600', 'M1.6 15H28.4M15 1.6V28.4M5 6Q13 15 5 24M25 6Q17 15 25 24'),
  n_ball: ball(white, 'M2.6 11Q15 17 27.4 11M15 14V28M5 6Q15 10 25 6'),
  s_ball: [
    30,
    30,
    ...(ball(
      white,
      'M15 9V2M20.7 13L27.4 11M18.5 19.8L22.6 26M11.5 19.8L7.4 26M9.3 13L2.6 11',
    ).slice(2) as string[]),
    area('M15 8L21.7 12.8L19.1 20.7H10.9L8.3 12.8Z', ink),
  ],
  r_ball: [
    30,
    20,
    shape(
      'M1.2 10C6 3.4 10 1.2 15 1.2S24 3.4 28.8 10C24 16.6 20 18.8 15 18.8S6 16.6 1.2 10Z',
      { fill: white, edge: ink },
      ballEdge,
    ),
    line('M10.4 10H19.6M12.6 7.6V12.4M17.4 7.6V12.4', ink, 1.8),
  ],
  ih_puck: [
    30,
    24,
    shape(
      'M1.2 8.4C1.2 4.4 7.4 1.2 15 1.2S28.8 4.4 28.8 8.4V15.6C28.8 19.6 22.6 22.8 15 22.8S1.2 19.6 1.2 15.6Z',
      { fill: '#000000', edge: white },
    ),
    line('M4 11.4C6.4 14 10.4 15.4 15 15.4S23.6 14 26 11.4', white, 1.6),
  ],
  pileBalls: [
    30,
    30,
    ...[
      [8.6, 21.4],
      [21.4, 21.4],
      [15, 9.6],
    ].map(([x, y]) => shape(circle(x, y, 7.2), { fill: white, edge: ink })),
  ],
  tennisBallBasket: [
    30,
    30,
    ...[
      [8.4, 8],
      [15, 6],
      [21.6, 8],
    ].map(([x, y]) => shape(circle(x, y, 4.6), { fill: '#FFFF00', edge: ink }, 1.6)),
    shape('M2 10.4H28L25 28.6H5Z', { fill: '#999999', edge: ink }),
    line('M10 11L11 28M20 11L19 28M3.4 19H26.6', white, 1.6),
  ],

  stumps: [
    30,
    30,
    line(stumpSet, ink, 4.6) + line(stumpSet, wood, 2.4),
    line('M8 3H22', ink, 4.2) + line('M8 3H22', white, 2),
  ],
  stumpsAbove: [
    14,
    30,
    ...[5, 15, 25].map((y) => shape(circle(7, y, 4), { fill: wood, edge: ink })),
  ],
  stump: [10, 30, line('M5 3V27', ink, 6) + line('M5 3V27', wood, 3.2)],
  cricketBat: [
    9,
    30,
    line('M4.5 2V9', ink, 3.4) + line('M4.5 2V9', '#990000', 1.8),
    shape(
      'M1 10.4Q1 9 2.4 9H6.6Q8 9 8 10.4V26.6Q8 29 4.5 29T1 26.6Z',
      { fill: wood, edge: ink },
      1.4,
    ),
  ],
  cricketBolaMachine: [
    30,
    30,
    line('M9 18L4 28.4M13 18L18 28.4', ink, 2.6),
    shape(box(2, 6, 18, 19), { fill: '#0000FF', edge: white }),
    shape(box(18, 9, 28.8, 16), { fill: '#999999', edge: ink }),
    shape(circle(10, 12.5, 3.6), { fill: '#990000', edge: white }, 1.4),
  ],

  goal: [
    16,
    30,
    area('M14 2H4Q2 2 2 4V26Q2 28 4 28H14Z', white, 0.4),
    line('M6 2V28M10 2V28M2 8.5H14M2 15H14M2 21.5H14', ink, 0.7, 0.6),
    bright('M14 2H4Q2 2 2 4V26Q2 28 4 28H14', white, 2.2),
  ],
  ladder: [
    12,
    48,
    bright(
      `M2.2 2V46M9.8 2V46${[5, 12.6, 20.2, 27.8, 35.4, 43].map((y) => `M2.2 ${y}H9.8`).join('')}`,
      '#FFFF00',
      1.6,
    ),
  ],
  hurdles: [30, 30, bright([4.4, 11.5, 18.5, 25.6].map(hurdle).join(''), '#FFFF00', 1.8)],
  hurdleSingle: [9, 30, bright(hurdle(4.5), '#FFFF00', 2)],
  strike: [30, 30, shape(starOf(9, 14, 7.4), { fill: '#FFFF00', edge: '#FF0000' })],
  speechBubble: [
    60,
    44,
    shape(
      'M6 1.4H54Q58.6 1.4 58.6 6V28Q58.6 32.6 54 32.6H25L13 42.4V32.6H6Q1.4 32.6 1.4 28V6Q1.4 1.4 6 1.4Z',
      { fill: white, edge: ink },
      1.6,
    ),
  ],
  grid1: grid(1),
  grid2: grid(2),
  grid4: grid(4),
};

/**
 * Makes one drawing for each tone, named after the stem and the colour: "dot_" gives dot_black,
 * dot_blue and so on.
 */
function each(stem: string, draw: (tone: Tone) => Drawing): Record<string, Drawing> {
  return Object.fromEntries(
    Object.entries(tones).map(([colour, tone]) => [stem + colour, draw(tone)]),
  );
}

/**
 * Needs at least one letter; an empty word would throw. It turns "blue" into the "Blue" of
 * rugbyBlue.
 */
function capital(word: string): string {
  return word[0].toUpperCase() + word.slice(1);
}

/**
 * The viewBox repeats the size, so the drawing scales when a caller replaces width and height. In
 * a square of 60 pixels the ladder of 12 by 48 becomes 15 by 60 and is centred, not stretched.
 */
export function drawEquipment([width, height, ...shapes]: Drawing): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}">${shapes.join('')}</svg>`;
}

/**
 * Returns the file names of the toolbar icon and the mouse pointer, which don't always match the
 * drawing's name.
 */
export function otherNames(stem: string): { icon: string; cursor: string } {
  // Exceptions to the rule below. Where the second name is left out, the pointer has the same name
  // as the icon.
  const named: Record<string, [icon: string, cursor?: string]> = {
    r_ball: ['tb_r_ball', 'r_ball'],
    n_ball: ['tb_n_ball'],
    s_ball: ['tb_s_ball'],
    goal: ['hockGoal'],
    hurdleSingle: ['hurdleSingle', 'hurdle'],
    marker_red: ['marker_red', 'redCone'],
  };
  // Rugby players get the prefix "tb_". Discs with a position end in a capital, so dot_blackGK
  // becomes tb_p_dot_blackGK, while the plain dot_black keeps its name.
  const usual = /^rugby/.test(stem)
    ? `tb_${stem}`
    : /^dot_.*[A-Z]$/.test(stem)
      ? `tb_p_${stem}`
      : stem;
  // An exception replaces the usual name completely: marker_red has the pointer redCone, and goal
  // uses hockGoal for both.
  const [icon, cursor = icon] = named[stem] ?? [usual];
  return { icon, cursor };
}
