/*
 * Describes five evening sports scenes as data and turns one of them at a time into an SVG string.
 * drawEvening builds a Scene from the entry's camera, then paints from back to front: sky, hills,
 * ground, pitch, floodlights, and finally the players and equipment. The entry's own callback
 * receives that same Scene, so figures, balls and posts given in field coordinates land on the
 * pitch in the right perspective and size. Sky, hills and lights skip the projection and use
 * picture units, tied to the field only by the shared horizon.
 */
import { drawFigure, type Kit, poses } from '../../local-server/pictures/figure.ts';
import { fieldOf, type PitchName } from '../../local-server/pictures/pitches.ts';
import { colour, element, round } from '../../local-server/pictures/svg.ts';
import { type Renderer, type Size } from './browser.ts';
import { type Camera, type Point3D, Scene } from './scene.ts';
import { cone, goalFrame, hoop, kit } from './things.ts';

/**
 * Full-screen backgrounds: sports pitches under floodlights in the evening. Phones and wide windows
 * crop them, so important things are within the middle 700 of 1600 units and a little above the
 * centre. Texts and buttons are below that, so no line of the pitch may be there.
 */
export const sceneSize: Size = { width: 1600, height: 1600 };
/**
 * The y in the picture where ground meets sky. The camera, sky, hills, floodlights and ground all
 * use it, so they move together when it changes. The clouds have fixed heights between 380 and 560
 * and would stay behind.
 */
const horizon = 640;
/** Colour of things in front of the sky. */
const unlit = '#0c1222';

interface Evening {
  pitch: PitchName;
  /**
   * Only the viewpoint is required. Whatever else is given here replaces the defaults in
   * drawEvening.
   */
  camera: Partial<Camera> & Pick<Camera, 'from'>;
  /** Colours of the sky from top to bottom. */
  sky: [string, string, string, string];
  /** Position of the floodlights in the picture, and their height. */
  lights: [x: number, height: number][];
  /** Draws the things on the field, the most distant first. */
  things: (scene: Scene) => string[];
}

/** Draws a player with the shadow from the floodlights behind. */
function player(
  scene: Scene,
  at: Point3D,
  pose: keyof typeof poses,
  wears: Kit,
  facing: 1 | -1 = 1,
): string {
  const [x, y] = scene.project(at);
  // Projects a point 1.8 above the feet to learn how tall the figure is at this distance. Picture
  // y grows downwards, so the difference is positive for a point above the ground.
  const height = y - scene.project([at[0], at[1], 1.8])[1];
  // The shadow comes first so that the figure covers it. It scales with the figure: at a height of
  // 100 it is 84 wide and 14 high, centred 10 to the left of the feet and 5 below them.
  return (
    element('ellipse', {
      cx: x - height * 0.1,
      cy: y + height * 0.05,
      rx: height * 0.42,
      ry: height * 0.07,
      fill: colour.bar,
      opacity: 0.35,
    }) + drawFigure(poses[pose], wears, { x, y, height, facing })
  );
}

function ball(scene: Scene, at: Point3D, radius: number, fill: string): string {
  const [x, y] = scene.project(at);
  // The size shrinks with distance: a radius of 0.06 at zoom 1250 and depth 10 gives 7.5 picture
  // units.
  const r = (radius * scene.camera.zoom) / scene.depth(at);
  // The circle's centre is 0.9 r above the point, so the ball dips slightly into its shadow and
  // seems to rest on the ground. The path darkens a crescent along the lower side: its arc runs
  // through the bottom, and the curve back sags below the middle. The ellipse must remain the
  // first element, because inAir removes it only at the start of the string.
  return (
    element('ellipse', {
      cx: x,
      cy: y + r * 0.1,
      rx: r * 1.25,
      ry: r * 0.35,
      fill: colour.bar,
      opacity: 0.45,
    }) +
    element('circle', { cx: x, cy: y - r * 0.9, r, fill }) +
    element('path', {
      d: `M${round(x - r)} ${round(y - r * 0.9)}a${round(r)} ${round(r)} 0 0 0 ${round(2 * r)} 0Q${round(x)} ${round(y - r * 0.3)} ${round(x - r)} ${round(y - r * 0.9)}Z`,
      fill: colour.bar,
      opacity: 0.22,
    })
  );
}

/** Removes the shadow on the ground. */
const inAir = (drawn: string): string => drawn.replace(/^<ellipse[^>]*>/, '');

/**
 * Each of these four kits is worn in three of the five scenes, so a new colour here changes
 * several pictures.
 */
const orange = kit(colour.action, colour.panel, 'mid');
const blue = kit(colour.brand, '#ffffff', 'light', '#80492a');
const white = kit('#f4f4f4', colour.panel, 'dark');
const red = kit(colour.bad, '#ffffff', 'light', '#dcb05e');

/**
 * Positions are [along the pitch, across it, height]. Each camera has a smaller first coordinate
 * than the things in its scene, so a larger one means further away. SVG paints later elements over
 * earlier ones, which is why the order of a list decides who covers whom.
 */
export const evenings: Record<string, Evening> = {
  // Hockey: two players against the goalkeeper at the edge of the circle.
  bg1: {
    pitch: 'hockey-full',
    camera: { from: [66, 27.5, 2.6] },
    sky: ['#101a33', '#26406b', '#8c5f78', '#f0a45c'],
    lights: [[330, 400], [560, 300], [1060, 300], [1290, 400]],
    // The stick has the same position as the striking player and is drawn after him. Move both
    // together, and the ball with them.
    things: (scene) => [
      goalFrame(scene, [91.4, 27.5, 0], 3.66, 2.14, 1.2),
      player(scene, [90, 27.2, 0], 'stand', kit('#c8e04a', colour.panel, 'light')),
      player(scene, [82, 23.2, 0], 'run', white, 1),
      player(scene, [80, 31.8, 0], 'run', orange, -1),
      player(scene, [76.5, 25.6, 0], 'strike', orange, 1),
      stick(scene, [76.5, 25.6, 0]),
      ball(scene, [76.3, 26.5, 0], 0.06, '#ffffff'),
      cone(scene, [74.3, 29.6, 0]),
    ],
  },
  // Football: a run from the centre circle.
  bg2: {
    pitch: 'football-full',
    camera: { from: [74, 34, 3.2] },
    sky: ['#0f2230', '#1f5163', '#6c8f86', '#f4c56a'],
    lights: [[300, 380], [590, 280], [1010, 280], [1300, 380]],
    things: (scene) => [
      goalFrame(scene, [105, 34, 0], 7.32, 2.44, 1.8),
      player(scene, [103, 34.4, 0], 'stand', kit('#c8e04a', colour.panel, 'dark')),
      player(scene, [94, 29.4, 0], 'run', blue, 1),
      player(scene, [92, 38.6, 0], 'stand', blue, -1),
      player(scene, [86, 32.2, 0], 'run', red, 1),
      ball(scene, [85.6, 33.2, 0], 0.15, '#ffffff'),
      cone(scene, [84.4, 36.5, 0]),
    ],
  },
  // Netball: a shot at sunset.
  bg3: {
    pitch: 'netball-full',
    camera: { from: [20.4, 7.625, 2.1], zoom: 700 },
    sky: ['#1a1636', '#473a78', '#a9638c', '#f6a96c'],
    lights: [[320, 420], [1280, 420]],
    // The ball is held at a height of 2.25 beside the throwing player. Its shadow would be drawn
    // at that height too, not on the ground below, so inAir takes it away.
    things: (scene) => [
      scene.bar([30.4, 7.625, 0], [30.4, 7.625, 3.05], 0.1, '#f4f4f4'),
      hoop(scene, [30.2, 7.625, 3.05]),
      player(scene, [28.8, 8.9, 0], 'stand', white, -1),
      player(scene, [27.9, 6.4, 0], 'throw', orange, 1),
      inAir(ball(scene, [27.9, 6.68, 2.25], 0.12, '#ffffff')),
      player(scene, [26.3, 9.3, 0], 'run', white, -1),
      cone(scene, [24.3, 6.1, 0]),
    ],
  },
  // Rugby: the posts against the sky.
  bg4: {
    pitch: 'rugby-full',
    camera: { from: [88.2, 35, 2.6], zoom: 973 },
    sky: ['#14182b', '#34466f', '#b0695f', '#f7b45e'],
    lights: [[270, 360], [1330, 360]],
    // The coloured pads follow the posts in the list, because they have to cover the lowest part
    // of them.
    things: (scene) => [
      // Dark, because white posts would cross the white logo.
      scene.bar([110, 32.2, 0], [110, 32.2, 11], 0.17, unlit),
      scene.bar([110, 37.8, 0], [110, 37.8, 11], 0.17, unlit),
      scene.bar([110, 32.2, 3], [110, 37.8, 3], 0.15, '#ffffff'),
      scene.bar([110, 32.2, 0.2], [110, 32.2, 1.8], 0.45, colour.bad),
      scene.bar([110, 37.8, 0.2], [110, 37.8, 1.8], 0.45, colour.bad),
      player(scene, [104.6, 30.4, 0], 'run', blue, 1),
      player(scene, [103, 39.6, 0], 'stand', blue, -1),
      player(scene, [99.1, 33, 0], 'run', red, 1),
      inAir(ball(scene, [99.1, 33.52, 1.12], 0.13, '#f4f4f4')),
      player(scene, [97.5, 37.4, 0], 'run', kit(colour.bad, '#ffffff', 'dark'), 1),
      cone(scene, [94.7, 32.9, 0]),
    ],
  },
  // A coach and a circle of players; background of the video library.
  masterClassBG: {
    pitch: 'handball-full',
    camera: { from: [22, 10, 2.3], zoom: 1150 },
    sky: ['#14182b', '#2f3f63', '#7b5f7d', '#f0a45c'],
    lights: [[210, 300], [1390, 300]],
    // The camera looks along the line y = 10, and the pairs at 7 and 13, 6.2 and 13.8, and the
    // cones at 8.4 and 11.6 mirror each other around it. This keeps the group in the middle, where
    // narrow screens don't crop it.
    things: (scene) => [
      goalFrame(scene, [40, 10, 0], 3, 2, 1),
      player(scene, [33.5, 8.2, 0], 'stand', white, 1),
      player(scene, [33.8, 11.6, 0], 'stand', orange, -1),
      player(scene, [32.8, 10, 0], 'throw', red, 1),
      player(scene, [31.8, 7, 0], 'stand', orange, 1),
      player(scene, [31.8, 13, 0], 'stand', white, -1),
      player(scene, [30, 6.2, 0], 'stand', blue, 1),
      player(scene, [30, 13.8, 0], 'run', blue, -1),
      inAir(ball(scene, [32.8, 10.24, 1.95], 0.1, '#ffffff')),
      cone(scene, [28.6, 8.4, 0]),
      cone(scene, [28.6, 11.6, 0]),
    ],
  },
}; // prettier-ignore

function stick(scene: Scene, at: Point3D): string {
  // Gives a point beside the player, `dy` across the field and `z` above the ground. The four
  // points run from the hands at 0.78 down almost to the ground and up again at 0.14, which makes
  // the hook. The line's width is in picture units, so it doesn't shrink with distance.
  const point = (dy: number, z: number): string => scene.project([at[0], at[1] + dy, z]).join(' ');
  return `<path d="M${point(0.5, 0.78)}L${point(0.95, 0.1)}L${point(1.05, 0.06)}L${point(1.12, 0.14)}" fill="none" stroke="#ffe14d" stroke-width="5" stroke-linecap="round" stroke-linejoin="round"/>`;
}

/**
 * Returns the complete SVG. Sky and ground overlap by a few units at the horizon so that no gap
 * shows between them, and the ground hides the foot of the hills. The "pool" light comes last,
 * because its soft-light blending has to brighten and darken the pitch and the things on it. The
 * gradients have fixed ids, so two of these drawings inside one HTML page would share them.
 */
export async function drawEvening(evening: Evening, renderer: Renderer): Promise<string> {
  // The entry's camera is spread last, so it wins: the rugby scene gets its zoom of 973, while the
  // hockey scene, which names only `from`, keeps 1250.
  const scene = new Scene({ heading: 0, zoom: 1250, middle: [800, horizon], ...evening.camera });
  const field = fieldOf(evening.pitch);
  const [top, high, low, glow] = evening.sky;
  const { width, height } = sceneSize;
  const stops = [[0, top], [0.5, high], [0.84, low], [1, glow]]
    .map(([at, tone]) => `<stop offset="${at}" stop-color="${tone}"/>`)
    .join(''); // prettier-ignore
  const defs = `<defs>
    <linearGradient id="sky" x2="0" y2="1">${stops}</linearGradient>
    <radialGradient id="lamp"><stop offset="0" stop-color="#fffbe8"/><stop offset=".07" stop-color="#fff4cf" stop-opacity=".7"/><stop offset=".16" stop-color="#ffeab8" stop-opacity=".32"/><stop offset=".35" stop-color="#ffe6a8" stop-opacity=".13"/><stop offset=".65" stop-color="#ffe6a8" stop-opacity=".04"/><stop offset="1" stop-color="#ffe6a8" stop-opacity="0"/></radialGradient>
    <radialGradient id="pool" cx=".5" cy=".1" r=".85"><stop offset="0" stop-color="#fff6d8" stop-opacity=".55"/><stop offset=".45" stop-color="#fff6d8" stop-opacity=".05"/><stop offset=".8" stop-color="#0a1020" stop-opacity=".6"/><stop offset="1" stop-color="#0a1020" stop-opacity=".8"/></radialGradient>
    <linearGradient id="far" x2="0" y2="1"><stop offset="0" stop-color="${glow}" stop-opacity=".5"/><stop offset="1" stop-color="${glow}" stop-opacity="0"/></linearGradient>
    <filter id="soft" x="-50%" y="-300%" width="200%" height="700%"><feGaussianBlur stdDeviation="26 7"/></filter>
  </defs>`;
  // Each cloud is x, y and half its width. They are flat ellipses, only 26 high, so the blur
  // filter has a much enlarged region; the usual margin of a tenth would cut the soft edges off.
  const clouds = [[300, 430, 330], [1180, 380, 380], [780, 520, 420], [1420, 540, 260], [90, 560, 300]]
    .map(([x, y, rx]) => `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="13" fill="${glow}" opacity=".3" filter="url(#soft)"/>`)
    .join(''); // prettier-ignore
  return [
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${defs}`,
    `<rect width="${width}" height="${horizon + 4}" fill="url(#sky)"/>`,
    clouds,
    hills(evening.sky[0]),
    `<rect y="${horizon - 2}" width="${width}" height="${height - horizon + 2}" fill="${field.surface.surround}"/>`,
    await scene.field(field, renderer),
    `<rect y="${horizon - 2}" width="${width}" height="120" fill="url(#far)"/>`,
    evening.lights.map(([x, tall]) => floodlight(x, tall)).join(''),
    evening.things(scene).join(''),
    `<rect y="${horizon - 2}" width="${width}" height="${height - horizon + 2}" fill="url(#pool)" style="mix-blend-mode:soft-light"/>`,
    `</svg>`,
  ].join('');
}

/** Draws hills with trees and a clubhouse with lit windows. */
function hills(tone: string): string {
  let line = `M0 ${horizon}`;
  for (let x = 0; x <= 1600; x += 20) {
    // Three waves of unrelated lengths give an outline without a visible repeat, and the same one
    // on every run. Heights stay between -3 and 71; at x = 0 it is about 45, so the line starts
    // near y = 595. The ground begins 2 above the horizon and covers the low spots.
    const height = 34 + 18 * Math.sin(x / 97) + 12 * Math.sin(x / 31 + 2) + 7 * Math.sin(x / 11);
    line += `L${x} ${round(horizon - height)}`;
  }
  // Six windows, 22 apart, span x from 1128 to 1251 and so fit between the clubhouse walls at 1110
  // and 1270.
  const windows = [0, 1, 2, 3, 4, 5]
    .map(
      (index) =>
        `<rect x="${1128 + index * 22}" y="${horizon - 34}" width="13" height="15" fill="#ffdf94"/>`,
    )
    .join('');
  return `<path d="${line}L1600 ${horizon}Z" fill="${tone}"/><path d="M1110 ${horizon}V${horizon - 44}L1190 ${horizon - 74}L1270 ${horizon - 44}V${horizon}Z" fill="${unlit}"/>${windows}`;
}

/**
 * Draws a mast, its lamp box and the glow around it. Everything is a fraction of `tall`, so a
 * lower mast looks further away.
 */
function floodlight(x: number, tall: number): string {
  const y = horizon - tall;
  const w = tall * 0.2;
  const lamps = Array.from({ length: 8 }, (_, index) => {
    // Spreads four lamps evenly over the box in each of two rows. With a height of 400 the box is
    // 80 wide, and the lamps are 30 and 10 to the left and right of `x`.
    const cx = x - w / 2 + (w * (index % 4) + w / 2) / 4;
    return `<circle cx="${round(cx)}" cy="${round(y + (index < 4 ? 0.27 : 0.73) * w * 0.55)}" r="${round(w * 0.1)}" fill="#fffdf2"/>`;
  }).join('');
  // The mast narrows towards the top and ends 6 below the horizon, so that it stands on the
  // ground. The glow uses screen blending, which can only lighten what is behind it.
  return (
    `<path d="M${x - tall * 0.012} ${horizon + 6}L${x - tall * 0.006} ${y}H${x + tall * 0.006}L${x + tall * 0.012} ${horizon + 6}Z" fill="${unlit}"/>` +
    `<rect x="${round(x - w / 2)}" y="${round(y)}" width="${round(w)}" height="${round(w * 0.55)}" rx="3" fill="${unlit}"/>${lamps}` +
    `<circle cx="${x}" cy="${round(y + w * 0.28)}" r="${round(tall * 0.85)}" fill="url(#lamp)" style="mix-blend-mode:screen"/>`
  );
}
