/*
 * Draws a person from a pose and a set of colours, as thick round-ended strokes between joints.
 * Poses are shares of the body's height, so one pose serves any size; `drawFigure` computes in
 * these shares and converts to picture units only when a point is written. Clothes are shorter,
 * wider strokes laid over the skin, so the order of drawing decides what is seen.
 */
import { round } from './svg.ts';

/**
 * A player seen from the side. Joints are given as shares of the body's height, with the feet on
 * the ground.
 */
export interface Pose {
  /** Hip, neck and head. */
  trunk: [number, number][];
  /** Shoulder, elbow, hand. */
  arms: [number, number][][];
  /** Hip, knee, foot. */
  legs: [number, number][][];
}

/**
 * Figures face right, and y is negative above the ground. Both legs start at the trunk's hip, and
 * at least one foot stands at y = 0. `satisfies` checks the shapes but keeps the names of the
 * poses known to callers.
 */
export const poses = {
  run: {
    trunk: [[0, -0.5], [0.06, -0.8], [0.1, -0.91]],
    arms: [
      [[0.05, -0.78], [-0.12, -0.68], [-0.15, -0.53]],
      [[0.05, -0.78], [0.16, -0.64], [0.29, -0.71]],
    ],
    legs: [
      [[0, -0.5], [-0.13, -0.27], [-0.37, -0.25]],
      [[0, -0.5], [0.17, -0.34], [0.13, 0]],
    ],
  },
  stand: {
    trunk: [[0, -0.5], [0, -0.81], [0.01, -0.92]],
    arms: [
      [[0, -0.79], [-0.1, -0.64], [-0.07, -0.5]],
      [[0, -0.79], [0.1, -0.64], [0.08, -0.49]],
    ],
    legs: [
      [[0, -0.5], [-0.05, -0.26], [-0.08, 0]],
      [[0, -0.5], [0.06, -0.26], [0.08, 0]],
    ],
  },
  strike: {
    trunk: [[0, -0.46], [0.12, -0.73], [0.2, -0.83]],
    arms: [
      [[0.11, -0.71], [0.17, -0.53], [0.28, -0.42]],
      [[0.11, -0.71], [0.24, -0.57], [0.3, -0.44]],
    ],
    legs: [
      [[0, -0.46], [-0.16, -0.26], [-0.3, 0]],
      [[0, -0.46], [0.18, -0.28], [0.17, 0]],
    ],
  },
  throw: {
    trunk: [[0, -0.5], [0.01, -0.81], [0.03, -0.92]],
    arms: [
      [[0.01, -0.79], [0.13, -0.9], [0.15, -1.04]],
      [[0.01, -0.79], [0.1, -0.87], [0.12, -1.02]],
    ],
    legs: [
      [[0, -0.5], [-0.09, -0.26], [-0.15, 0]],
      [[0, -0.5], [0.1, -0.28], [0.1, 0]],
    ],
  },
} satisfies Record<string, Pose>; // prettier-ignore

export interface Kit {
  shirt: string;
  shorts: string;
  socks: string;
  /**
   * Drawn along the whole of each limb, so it shows wherever the clothes end.
   */
  skin: string;
  hair: string;
}

/** Draws a person of that height (always positive) with the feet at a point. */
export function drawFigure(
  pose: Pose,
  { shirt, shorts, socks, skin, hair }: Kit,
  at: { x: number; y: number; height: number; facing?: 1 | -1 },
): string {
  // Facing left mirrors x around the feet. With height 100 at (50, 200) and facing -1, the neck of
  // `run` at (0.06, -0.8) lands on (44, 120).
  const place = ([x, y]: readonly [number, number]): [number, number] => [
    round(at.x + x * at.height * (at.facing ?? 1)),
    round(at.y + y * at.height),
  ];
  // The width is a share of the height too, so that proportions hold at any size.
  const limb = (joints: readonly (readonly [number, number])[], width: number, stroke: string) =>
    `<path d="M${joints.map((joint) => place(joint).join(' ')).join('L')}" fill="none" stroke="${stroke}" stroke-width="${round(width * at.height)}" stroke-linecap="round" stroke-linejoin="round"/>`;
  // Finds the point at that share of the way from a to b, for clothes that end between two joints.
  const part = (
    a: readonly [number, number],
    b: readonly [number, number],
    share: number,
  ): [number, number] => [a[0] + (b[0] - a[0]) * share, a[1] + (b[1] - a[1]) * share];
  /** Returns the tip of the shoe, at a right angle to the shin. */
  const toe = (knee: [number, number], foot: [number, number]): [number, number] => {
    // Knee and foot must differ, because this length is a divisor below.
    const shin = Math.hypot(foot[0] - knee[0], foot[1] - knee[1]);
    // Turns the shin's direction by a quarter and makes it 0.055 long. Under an upright shin the
    // shoe points forward; under the raised rear leg of `run` it points down.
    return [
      foot[0] + ((foot[1] - knee[1]) / shin) * 0.055,
      foot[1] - ((foot[0] - knee[0]) / shin) * 0.055,
    ];
  };
  // The sock starts 35% down the shin, and the shorts cover 62% of the thigh. They come last to
  // hide the top of the leg.
  const leg = ([hip, knee, foot]: [number, number][]) =>
    limb([hip, knee, foot], 0.062, skin) +
    limb([part(knee, foot, 0.35), foot], 0.07, socks) +
    limb([foot, toe(knee, foot)], 0.05, '#1c1d26') +
    limb([hip, part(hip, knee, 0.62)], 0.105, shorts);
  // The translucent dark stroke repeats the sleeve, so that the arm stands out from a trunk of the
  // same colour.
  const arm = ([shoulder, elbow, hand]: [number, number][]) =>
    limb([shoulder, elbow, hand], 0.05, skin) +
    limb([shoulder, part(shoulder, elbow, 0.8)], 0.07, shirt) +
    limb([shoulder, part(shoulder, elbow, 0.8)], 0.07, 'rgb(28 29 38 / 16%)');
  const [hip, neck, head] = pose.trunk;
  const [hx, hy] = place(head);
  const r = round(0.062 * at.height);
  // Goes from back to front: the first arm ends up behind the trunk, the second before it. The
  // hair's arc changes its sweep with the facing, because a mirrored arc runs the other way round.
  return [
    arm(pose.arms[0]),
    leg(pose.legs[0]),
    leg(pose.legs[1]),
    limb([neck, head], 0.05, skin),
    limb([hip, part(hip, neck, 0.9)], 0.145, shirt),
    `<circle cx="${hx}" cy="${hy}" r="${r}" fill="${skin}"/>`,
    `<path d="M${round(hx + r * 0.75 * (at.facing ?? 1))} ${round(hy - r * 0.55)}A${r} ${r} 0 1 ${at.facing === -1 ? 1 : 0} ${round(hx - r * 0.8 * (at.facing ?? 1))} ${round(hy + r * 0.5)}Z" fill="${hair}"/>`,
    arm(pose.arms[1]),
  ].join('');
}
