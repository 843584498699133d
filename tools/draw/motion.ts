import { drawFigure, type Kit, type Pose, poses } from '../../local-server/pictures/figure.ts';
import { round } from '../../local-server/pictures/svg.ts';
import { type Point3D, type Scene } from './scene.ts';

/** A position at a given time. Actors move in a straight line between two steps. */
export type Step = [second: number, x: number, y: number];

export interface Actor {
  kit: Kit;
  way: Step[];
  /** Poses that the actor takes for a moment. */
  acts?: [second: number, pose: keyof typeof poses][];
  stick?: boolean;
}

export type BallStep =
  /** From this time on, an actor has the ball, at the feet or in the hands. */
  | { second: number; with: number; height?: number }
  /**
   * From this time on, the ball flies to its position in the next step. It rises `up` metres in
   * between.
   */
  | { second: number; up: number };

const ACT = 0.45;

type Joint = [number, number];

/**
 * Returns the pose of a walking or running person. `phase` is an angle that makes a full turn in
 * two steps. `effort` goes from 0 (standing) to 1 (full speed).
 */
export function stride(phase: number, effort: number): Pose {
  const leg = (turn: number): Joint[] => {
    const thigh = effort * (0.1 + 0.72 * Math.sin(turn));
    const shin = thigh - effort * (0.12 + 0.62 * (1 + Math.cos(turn))) - 0.03;
    const knee: Joint = [0.25 * Math.sin(thigh), -0.5 + 0.25 * Math.cos(thigh)];
    return [[0, -0.5], knee, [knee[0] + 0.25 * Math.sin(shin), knee[1] + 0.25 * Math.cos(shin)]];
  };
  const lean = 0.12 * effort;
  const shoulder: Joint = [0.3 * lean, -0.79];
  const arm = (turn: number): Joint[] => {
    const upper = -0.08 - effort * 0.75 * Math.sin(turn);
    const lower = upper + 0.25 + 1.15 * effort;
    const elbow: Joint = [
      shoulder[0] + 0.16 * Math.sin(upper),
      shoulder[1] + 0.16 * Math.cos(upper),
    ];
    return [
      shoulder,
      elbow,
      [elbow[0] + 0.15 * Math.sin(lower), elbow[1] + 0.15 * Math.cos(lower)],
    ];
  };
  const pose: Pose = {
    trunk: [
      [0, -0.5],
      [0.32 * lean, -0.81],
      [0.5 * lean + 0.01, -0.92],
    ],
    arms: [arm(phase), arm(phase + Math.PI)],
    legs: [leg(phase + Math.PI), leg(phase)],
  };
  // Move the body so that the lower foot touches the ground.
  const lift = Math.max(...pose.legs.map(([, , foot]) => foot[1]));
  const lower = (joints: Joint[]) => joints.map(([x, y]): Joint => [x, y - lift]);
  return { trunk: lower(pose.trunk), arms: pose.arms.map(lower), legs: pose.legs.map(lower) };
}

/** Smooths the start and end of a movement. */
const ease = (share: number): number =>
  share + (0.35 * Math.sin(2 * Math.PI * share)) / (-2 * Math.PI);

export function placeAt(way: Step[], second: number): [number, number] {
  const next = way.findIndex(([at]) => at > second);
  if (next === 0) return [way[0][1], way[0][2]];
  if (next < 0) return [way[way.length - 1][1], way[way.length - 1][2]];
  const [from, to] = [way[next - 1], way[next]];
  const share = ease((second - from[0]) / (to[0] - from[0]));
  return [from[1] + (to[1] - from[1]) * share, from[2] + (to[2] - from[2]) * share];
}

/**
 * Returns an actor's speed, direction in the picture and distance covered. Standing actors keep
 * their last direction.
 */
function movement(
  actor: Actor,
  second: number,
): { speed: number; right: boolean; travelled: number } {
  const [x1, y1] = placeAt(actor.way, second - 0.04);
  const [x2, y2] = placeAt(actor.way, second + 0.04);
  let travelled = 0;
  let right = actor.way.length < 2 || actor.way[1][1] <= actor.way[0][1];
  for (let index = 1; index < actor.way.length; index++) {
    const [from, to] = [actor.way[index - 1], actor.way[index]];
    if (from[0] > second) break;
    const [x, y] = placeAt(actor.way, Math.min(second, to[0]));
    travelled += Math.hypot(x - from[1], y - from[2]);
    if (Math.abs(to[1] - from[1]) > 0.3) right = to[1] < from[1];
  }
  return { speed: Math.hypot(x2 - x1, y2 - y1) / 0.08, right, travelled };
}

/** Draws an actor as seen from the sideline, where a smaller x is further to the right. */
export function drawActor(scene: Scene, actor: Actor, second: number): string {
  const [px, py] = placeAt(actor.way, second);
  const [x, y] = scene.project([px, py, 0]);
  const height = y - scene.project([px, py, 1.8])[1];
  const { speed, right, travelled } = movement(actor, second);
  const acting = actor.acts?.find(([at]) => second >= at && second < at + ACT);
  const pose = acting ? poses[acting[1]] : stride(travelled * 2.3, Math.min(1, speed / 4));
  const facing = right ? 1 : -1;
  const shadow = `<ellipse cx="${round(x)}" cy="${round(y + height * 0.01)}" rx="${round(height * 0.26)}" ry="${round(height * 0.045)}" fill="#1c1d26" opacity=".3"/>`;
  if (!actor.stick) return shadow + drawFigure(pose, actor.kit, { x, y, height, facing });
  const hand: Joint = [0.2, -0.47];
  const held: Pose = {
    ...pose,
    arms: pose.arms.map(([shoulder]) => [shoulder, [shoulder[0] + 0.05, -0.62], hand]),
  };
  const at = ([dx, dy]: Joint) => `${round(x + dx * height * facing)} ${round(y + dy * height)}`;
  return (
    shadow +
    drawFigure(held, actor.kit, { x, y, height, facing }) +
    `<path d="M${at([0.17, -0.54])}L${at([0.37, -0.05])}L${at([0.42, -0.02])}L${at([0.46, -0.07])}" fill="none" stroke="#ffe14d" stroke-width="${round(height * 0.028)}" stroke-linecap="round" stroke-linejoin="round"/>`
  );
}

export function ballAt(steps: BallStep[], actors: Actor[], second: number): Point3D {
  const held = (step: BallStep, when: number): Point3D => {
    if (!('with' in step)) throw new Error('a flight ends with somebody or something');
    const actor = actors[step.with];
    const [x, y] = placeAt(actor.way, when);
    const height = step.height ?? 0.1;
    if (actor.way.length < 3) return [x, y, height];
    const before = height > 0.5 ? 0.36 : 0.62;
    return [movement(actor, when).right ? x - before : x + before, y - 0.05, height];
  };
  const index = steps.findLastIndex((step) => step.second <= second);
  const step = steps[Math.max(0, index)];
  if ('with' in step) return held(step, second);
  const [before, after] = [steps[index - 1], steps[index + 1]];
  const from = held(before, step.second);
  const to = held(after, after.second);
  const share = (second - step.second) / (after.second - step.second);
  const along = (axis: 0 | 1 | 2) => from[axis] + (to[axis] - from[axis]) * share;
  return [along(0), along(1), along(2) + 4 * step.up * share * (1 - share)];
}
