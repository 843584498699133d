/*
 * Checks the timing that `movement` derives from a diagram's lines, and the positions that
 * `framesOf` makes of it.
 */
import { expect, it } from 'vitest';
import { attack, ball, diagram, dribble, pass, run } from './diagram.ts';
import { framesOf, movement } from './motion.ts';
import type { Point } from './paths.ts';

const rounded = (point: Point = [0, 0]) => point.map(Math.round);

it('lets the ball reach the runner in time, whether the run is drawn before or after the pass', () => {
  const players = [attack(20, 60), attack(80, 60), ball(20, 60)];
  const ahead = pass([20, 60], [80, 20]);
  for (const lines of [
    [run([80, 60], [80, 20]), ahead],
    [ahead, run([80, 60], [80, 20])],
  ]) {
    // The passer never moves and is left out, so the runner comes first. The run takes 40 / 17 =
    // 2.35 s and the pass 72.1 / 48 = 1.5 s, so the ball waits about 0.85 s.
    const [runner, moved] = movement(diagram('grass', ...players, ...lines));
    expect(runner.ways[0].to).toBeCloseTo(moved.ways[0].to, 1);
    expect(rounded(framesOf(moved).at(-1))).toEqual([80, 20]);
  }
});

it('moves the ball only with the player who has it', () => {
  const story = diagram(
    'grass',
    attack(20, 40),
    attack(60, 40),
    attack(100, 70),
    ball(20, 40),
    pass([20, 40], [60, 40]),
    run([60, 40], [60, 10]),
    run([100, 70], [100, 40]),
    dribble([60, 10], [90, 10]),
  );
  const moved = movement(story).find(({ item }) => item.kind === 'thing');
  // The third player's run adds no way here, as the ball is far from it.
  expect(moved?.ways.map(({ path }) => rounded(path.at(-1)))).toEqual([
    [60, 40],
    [60, 10],
    [90, 10],
  ]);
  // Overlapping ways would make the ball jump, since `framesOf` takes the latest one begun.
  expect(moved?.ways.every(({ from }, index, ways) => !index || from >= ways[index - 1].to)).toBe(
    true,
  );
});
