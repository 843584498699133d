import type { Diagram, Item, LineKind } from './diagram.ts';
import { distance, type Point, smooth } from './paths.ts';

/** Units of the diagram per second. They look natural but are faster than real players. */
const SPEED: Record<LineKind, number> = { run: 17, dribble: 15, pass: 48, shot: 75 };
/** Greatest distance between a player and the start of that player's line. */
const REACH = 9;
const FRAMES_PER_SECOND = 60;

export interface Way {
  from: number;
  to: number;
  path: readonly Point[];
}

/** A player or ball, and its movements in order; times in seconds. */
export interface Mover {
  item: Item & { kind: 'player' | 'thing' };
  ways: Way[];
}

/**
 * Returns who moves when. The ball's lines follow each other in order, and players run while the
 * ball is on its previous way. A pass waits until its receiver can be there.
 */
export function movement({ items }: Diagram): Mover[] {
  const movers = items.filter(isMover).map((item): Mover => ({ item, ways: [] }));
  const lines = items.filter((item) => item.kind === 'line');
  const players = movers.filter(({ item }) => item.kind === 'player');
  const balls = movers.filter(({ item }) => item.kind === 'thing');
  const done = new Set<Item>();
  let ballStart = 0;
  let ballEnd = 0;

  const go = (mover: Mover | undefined, path: readonly Point[], from: number, to: number) =>
    mover?.ways.push({ from, to, path: [placeOf(mover), ...path.slice(1)] });

  const run = (line: (typeof lines)[number], earliest: number): number => {
    done.add(line);
    const path = smooth(line.points);
    const runner = nearest(players, path[0]);
    // A player who has the ball takes it along.
    const carried = runner && nearest(balls, placeOf(runner), 4.5);
    const from = Math.max(earliest, freeFrom(runner), freeFrom(carried));
    const to = from + lengthOf(path) / SPEED[line.line];
    go(runner, path, from, to);
    if (carried) {
      go(carried, path, from, to);
      ballEnd = to;
    }
    return to;
  };

  lines.forEach((line, index) => {
    if (done.has(line)) return;
    if (line.line === 'run') {
      run(line, ballStart);
      return;
    }
    const path = smooth(line.points);
    const seconds = lengthOf(path) / SPEED[line.line];
    const target = path[path.length - 1];
    const carrier = nearest(players, path[0]);
    ballStart = Math.max(ballEnd, line.line === 'dribble' ? freeFrom(carrier) : 0);
    // The receiver's run may be listed after the pass.
    const next = lines.findIndex((one, at) => at > index && one.line !== 'run');
    const receiversRun = lines
      .slice(index + 1, next < 0 ? undefined : next)
      .find((one) => distance(one.points[one.points.length - 1], target) < 3);
    const met = receiversRun && run(receiversRun, ballStart);
    const receiver = nearest(players, target, 3);
    const from = Math.max(ballStart, (met ?? freeFrom(receiver)) - seconds);
    const ball = nearest(balls, path[0]);
    go(ball, path, from, from + seconds);
    if (line.line === 'dribble') go(carrier, path, from, from + seconds);
    ballStart = from;
    ballEnd = from + seconds + 0.15;
  });
  return movers.filter(({ ways }) => ways.length);
}

function isMover(item: Item): item is Mover['item'] {
  return item.kind === 'player' || (item.kind === 'thing' && item.thing === 'ball');
}

const placeOf = ({ item, ways }: Mover): Point => ways.at(-1)?.path.at(-1) ?? item.at;
const freeFrom = (mover: Mover | undefined): number => mover?.ways.at(-1)?.to ?? 0;

function nearest(movers: Mover[], point: Point, reach = REACH): Mover | undefined {
  const near = (mover: Mover) => distance(placeOf(mover), point);
  return movers.filter((mover) => near(mover) < reach).sort((a, b) => near(a) - near(b))[0];
}

function lengthOf(path: readonly Point[]): number {
  return path.reduce((sum, point, index) => sum + distance(path[Math.max(0, index - 1)], point), 0);
}

/** Returns the mover's position in each frame, up to its last movement. */
export function framesOf({ item, ways }: Mover): Point[] {
  const count = Math.ceil(FRAMES_PER_SECOND * (ways.at(-1)?.to ?? 0)) + 1;
  return Array.from({ length: count }, (_, frame) => {
    const second = frame / FRAMES_PER_SECOND;
    const way = ways.findLast(({ from }) => from <= second);
    if (!way) return item.at;
    const share = Math.min(1, (second - way.from) / (way.to - way.from || 1));
    return alongPath(way.path, share);
  });
}

/**
 * Returns the point at a share of the path. The points of a path are evenly spaced, except the
 * first.
 */
function alongPath(path: readonly Point[], share: number): Point {
  const position = share * (path.length - 1);
  const [a, b] = [path[Math.floor(position)], path[Math.ceil(position)]];
  const rest = position % 1;
  return [a[0] + (b[0] - a[0]) * rest, a[1] + (b[1] - a[1]) * rest];
}
