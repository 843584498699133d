/*
 * Draws single frames of a swimming video, seen from above, as SVG content. A frame depends only
 * on the clip and the time, and nothing is kept between calls, so frames can be drawn in any
 * order. Time becomes distance and strokes in `progress`, strokes become a phase for each arm in
 * `turns`, and `handAt` and `arm` turn a phase into a hand and an elbow. `swimmer` works in metres
 * around its own shoulders, and `drawPool` then places two swimmers in the pool and converts
 * metres to pixels.
 */
import { colour, round } from '../../local-server/pictures/svg.ts';
import type { Size } from './browser.ts';

type Point = [x: number, y: number];

/** A video of a swimmer. All values are in metres and seconds. */
export interface PoolClip {
  size: Size;
  /** Pixels for one metre. In portrait format the swimmer moves upwards. */
  zoom: number;
  strokeSeconds: number;
  style: 'crawl' | 'catch-up' | 'fingertip' | 'one-arm';
  speed: number;
  /** Whether the swimmer gets faster and finally touches the wall. */
  building?: boolean;
  /**
   * In the clips below these times fall on every half stroke, such as every 1.4 seconds for a
   * stroke of 2.8. A change of `strokeSeconds` needs new times too.
   */
  sounds?: number[];
}

const LANE = 2.5;
/**
 * Length of the upper arm and also of the forearm, so a hand can be at most 0.76 from its shoulder
 * before the arm is simply drawn straight.
 */
const ARM = 0.38;
/** Position of the wall, and the time at which such a swimmer touches it. */
const WALL = { x: 15.4, second: 10.6 };

export const poolClips: Record<string, PoolClip> = {
  'swimming-catch-up': {
    size: { width: 640, height: 360 },
    zoom: 92,
    strokeSeconds: 2.8,
    style: 'catch-up',
    speed: 1.1,
    sounds: [1.4, 2.8, 4.2, 5.6, 7, 8.4, 9.8, 11.2],
  },
  'swimming-fingertip-drag': {
    size: { width: 360, height: 640 },
    zoom: 100,
    strokeSeconds: 2.2,
    style: 'fingertip',
    speed: 1,
    sounds: [1.1, 2.2, 3.3, 4.4, 5.5, 6.6, 7.7, 8.8, 9.9, 11],
  },
  'swimming-one-arm': {
    size: { width: 640, height: 360 },
    zoom: 92,
    strokeSeconds: 1.8,
    style: 'one-arm',
    speed: 0.9,
  },
  'swimming-build-to-the-wall': {
    size: { width: 640, height: 360 },
    zoom: 80,
    strokeSeconds: 2,
    style: 'crawl',
    speed: 0.9,
    building: true,
  },
};

/** Returns the distance and the number of strokes at a given time. */
function progress(clip: PoolClip, second: number): { x: number; strokes: number } {
  if (!clip.building) return { x: clip.speed * second, strokes: second / clip.strokeSeconds };
  const share = Math.min(second, WALL.second) / WALL.second;
  // The weights 0.6 and 0.4 add up to 1, so the swimmer is exactly at the wall when `share` is 1.
  // Speed rises from about 0.87 to 2.03 metres a second. The strokes add up to 8, a whole number,
  // so the first arm is stretched forward at the touch. After that `share` stays at 1.
  return { x: WALL.x * (0.6 * share + 0.4 * share ** 2), strokes: 3.5 * share + 4.5 * share ** 2 };
}

/**
 * Returns the position of a hand, seen from above. In the first half of a stroke it pulls under
 * water, in the second half it swings forward above it.
 */
function handAt(turn: number, style: PoolClip['style']): { at: Point; above: boolean } {
  // Each half of the stroke runs from 0 to 1. The pull goes from x 0.72 to -0.43 and the swing
  // starts there and returns to 0.72, both with y 0.2 at their ends, so the hand never jumps.
  const share = turn < 0.5 ? turn * 2 : turn * 2 - 1;
  if (turn < 0.5) {
    return { at: [0.72 - 1.15 * share, 0.2 - 0.12 * Math.sin(Math.PI * share)], above: false };
  }
  const wide = style === 'fingertip' ? 0.12 : 0.26;
  return { at: [-0.43 + 1.15 * share, 0.2 + wide * Math.sin(Math.PI * share)], above: true };
}

/** Returns the phase of each arm's stroke, from 0 to 1. An arm that waits is stretched forward. */
function turns({ style }: PoolClip, strokes: number): [number, number] {
  const turn = strokes % 1;
  // Each arm makes its full cycle in one half of the stroke while the other waits at 0: 0.25 gives
  // [0.5, 0] and 0.75 gives [0, 0.5]. In the other styles the arms are half a stroke apart.
  if (style === 'catch-up') return turn < 0.5 ? [turn * 2, 0] : [0, turn * 2 - 1];
  return [turn, (turn + 0.5) % 1];
}

function arm(shoulder: Point, hand: Point, side: number): string {
  const [dx, dy] = [hand[0] - shoulder[0], hand[1] - shoulder[1]];
  const reach = Math.hypot(dx, dy) || 0.01;
  // The elbow lies beside the middle of the line from shoulder to hand, at the distance given by
  // Pythagoras. The limit of 0 avoids the root of a negative number when the hand is too far away.
  const bend = Math.sqrt(Math.max(0, ARM ** 2 - (reach / 2) ** 2));
  // The signs keep the elbow on the outer side of the body, whether the hand is in front of the
  // shoulder or behind it.
  const elbow = [
    shoulder[0] + dx / 2 - (dy / reach) * bend * side * Math.sign(dx || 1),
    shoulder[1] + dy / 2 + (Math.abs(dx) / reach) * bend * side,
  ];
  return `M${shoulder.map(round)}L${elbow.map(round)}L${hand.map(round)}`;
}

interface Look {
  skin: string;
  suit: string;
  cap: string;
}

/** Draws a swimmer who moves to the right, with the shoulders at the origin. */
function swimmer(clip: PoolClip, second: number, { skin, suit, cap }: Look): string {
  const { strokes } = progress(clip, second);
  const resting = clip.building && second >= WALL.second;
  const limb = `fill="none" stroke="${skin}" stroke-linecap="round" stroke-linejoin="round"`;
  // Arms under water are painted before the body and raised arms after it, so they are collected
  // separately.
  const below: string[] = [];
  const above: string[] = [];
  turns(clip, strokes).forEach((turn, index) => {
    const side = index ? 1 : -1;
    const idle = clip.style === 'one-arm' && index === 1;
    const hand = idle
      ? { at: [-0.5, 0.24] as Point, above: false }
      : handAt(resting ? 0 : turn, clip.style);
    // `handAt` gives positive y values. Multiplying by `side` mirrors them for the first arm.
    const at: Point = [hand.at[0], hand.at[1] * side];
    const drawn = `<path d="${arm([0.02, 0.19 * side], at, side)}" ${limb} stroke-width=".095"${hand.above ? '' : ' opacity=".55"'}/>`;
    (hand.above ? above : below).push(drawn);
    if (clip.style === 'fingertip' && hand.above) {
      below.push(
        `<path d="M${round(at[0])} ${round(at[1])}l-.5 ${round(0.1 * side)}" stroke="#fff" stroke-width=".03" opacity=".7"/>`,
      );
    }
    // The splash of a hand that has just entered the water.
    if (!idle && !resting && turn > 0 && turn < 0.12) {
      // The ring grows from 0.08 to 0.2 while it fades from 0.9 to nearly nothing. An arm that
      // waits has phase 0 and so makes no splash.
      below.push(
        `<circle cx=".76" cy="${0.2 * side}" r="${round(0.08 + turn)}" fill="none" stroke="#fff" stroke-width=".035" opacity="${round(0.9 - turn * 7)}"/>`,
      );
    }
  });
  const kick = resting ? 0 : Math.sin(second * 19);
  const foam = Array.from({ length: resting ? 0 : 9 }, (_, index) => {
    const x = -1.35 - 0.09 * index - 0.05 * Math.sin(second * 13 + index * 2);
    const y = 0.16 * Math.sin(second * 17 + index * 2.4);
    return `<circle cx="${round(x)}" cy="${round(y)}" r="${round(0.1 - 0.007 * index)}" fill="#fff" opacity="${round(0.62 - 0.06 * index)}"/>`;
  }).join('');
  const roll = round(0.035 * Math.sin(strokes * 2 * Math.PI));
  return [
    `<ellipse cx="-.4" cy=".42" rx="1" ry=".2" fill="#17506f" opacity=".28"/>`,
    foam,
    ...below,
    `<path d="M-.5 -.08L-.95 ${round(-0.09 - 0.02 * kick)}L-1.35 -.07M-.5 .08L-.95 ${round(0.09 - 0.02 * kick)}L-1.35 .07" ${limb} stroke-width=".11" opacity=".8"/>`,
    `<path d="M.1 ${-0.2 + roll}Q.16 ${roll} .1 ${0.2 + roll}Q-.3 .19 -.62 .13V-.13Q-.3 -.19 .1 ${-0.2 + roll}Z" fill="${skin}"/>`,
    `<path d="M-.05 ${-0.13 + roll}L-.2 -.17L-.62 -.135V.135L-.2 .17L-.05 ${0.13 + roll}Q-.16 ${roll} -.05 ${-0.13 + roll}Z" fill="${suit}"/>`,
    `<circle cx=".24" cy="${roll}" r=".125" fill="${cap}"/><path d="M.13 ${roll}H.36" stroke="#fff" stroke-width=".02" opacity=".6"/>`,
    ...above,
  ].join('');
}

const looks: Look[] = [
  { skin: '#e3a982', suit: colour.bar, cap: colour.action },
  { skin: '#8a5a3c', suit: colour.bad, cap: colour.white },
];

/** Draws the pool from above at a given time. The camera follows the swimmer. */
export function drawPool(clip: PoolClip, second: number): string {
  const { size, zoom } = clip;
  const upright = size.height > size.width;
  const [along, across] = (upright ? [size.height, size.width] : [size.width, size.height]).map(
    (pixels) => pixels / zoom,
  );
  const own = progress(clip, second).x;
  // The swimmer stays at 45% of the view. In the building clip the view is 8 metres long and stops
  // at 9.1, so from x 12.7 onwards the swimmer moves towards the wall in a still picture.
  const left = clip.building
    ? Math.min(own - along * 0.45, WALL.x + 1.7 - along)
    : own - along * 0.45;
  // A whole number of metres, because the dashes of the ropes repeat every metre. They would slide
  // along with the camera if the lines started at `left`.
  const start = Math.floor(left) - 1;
  const end = left + along + 1;
  const light = Array.from({ length: 7 }, (_, index) => {
    const y = (index - 3) * 0.85 + 0.12 * Math.sin(second + index);
    const waves = Array.from({ length: Math.ceil((end - start) / 0.7) }, (__, wave) => {
      const up = 0.16 * Math.sin(wave * 1.7 + index * 2 + second * 1.3 + start * 2.4);
      return `q.35 ${round(up)} .7 0`;
    });
    return `<path d="M${start} ${round(y)}${waves.join('')}" fill="none" stroke="#fff" stroke-width=".05" opacity=".16"/>`;
  });
  const ropes = [-0.5, 0.5, -1.5, 1.5].map((lane) => {
    const y = lane * LANE;
    return `<path d="M${start} ${y}H${end}" stroke="#fff" stroke-width=".12"/><path d="M${start} ${y}H${end}" stroke="${colour.action}" stroke-width=".12" stroke-dasharray=".5 .5"/>`;
  });
  const floor = [-1, 0, 1].map(
    (lane) =>
      `<rect x="${start}" y="${lane * LANE - 0.13}" width="${end - start}" height=".26" fill="#216e9b" opacity=".4"/>`,
  );
  // The stretched hand is 0.72 ahead of the shoulders. Half the thickness of the arm brings it to
  // about 0.77, just at the wall.
  const wall = WALL.x + 0.78;
  const edge = clip.building
    ? `<rect x="${wall}" y="-9" width="9" height="18" fill="#d8dde2"/><rect x="${wall}" y="-9" width=".18" height="18" fill="#8fa3b0"/>`
    : '';
  // The neighbour is shown half a second earlier and 0.4 metres further back. The limit of 0 keeps
  // the time from being negative at the start.
  const neighbour = progress(clip, Math.max(0, second - 0.5)).x - 0.4;
  const swimmers = [
    `<g transform="translate(${round(neighbour)} ${-LANE})">${swimmer(clip, Math.max(0, second - 0.5), looks[1])}</g>`,
    `<g transform="translate(${round(own)} 0)">${swimmer(clip, second, looks[0])}</g>`,
  ];
  // Transforms apply from right to left. In portrait the turn makes x point upwards, and the shift
  // by the height brings the result back into the picture. In landscape the extra 0.55 moves the
  // swimmer below the middle, so that part of the neighbour's lane is visible.
  const view = upright
    ? `translate(0 ${size.height}) rotate(-90) scale(${zoom}) translate(${round(-left)} ${round(across / 2)})`
    : `scale(${zoom}) translate(${round(-left)} ${round(across / 2 + 0.55)})`;
  return `<rect width="100%" height="100%" fill="#3fa9cd"/><g transform="${view}">${[...floor, ...light, ...ropes, edge, ...swimmers].join('')}</g>`;
}
