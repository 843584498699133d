/**
 * Drill diagrams: a small record of what stands and moves where, drawn as one crisp SVG.
 *
 * Positions are units of a frame 120 wide and 80 high, (0, 0) at the upper left, whatever the pitch;
 * pitches.ts lists where goals, circles and lines lie in it. A player is 6 units wide, a cone 3.
 *
 *     const giveAndGo = diagram(
 *       'hockey-half',
 *       attack(40, 60, 'A'),
 *       attack(78, 52, 'B'),
 *       defend(58, 40),
 *       keeper(60, 10),
 *       ball(43, 62),
 *       pass([40, 60], [78, 52]),
 *       run([40, 60], [30, 45], [44, 28]),
 *       pass([78, 52], [44, 28]),
 *       shot([44, 28], [60, 8]),
 *       cone(30, 70),
 *       text(60, 74, 'Play starts on the whistle'),
 *     );
 *
 * Lines take two points, or more for a curve through them. They begin and end at the edge of the
 * player who stands there, so a line may simply be given the players' own positions.
 * The record is plain data and may be kept in the store.
 */
import { drawPitch, frame, type PitchName, surfaceOf } from './pitches.ts';
import { colour, element, escapeXml, fonts, round } from './svg.ts';

export type Point = readonly [x: number, y: number];
export type Team = 'attack' | 'defend' | 'neutral' | 'keeper' | 'coach';
export type LineKind = 'run' | 'pass' | 'dribble' | 'shot';
export type Thing =
  | 'ball'
  | 'cone'
  | 'disc'
  | 'pole'
  | 'hurdle'
  | 'ladder'
  | 'hoop'
  | 'goal'
  | 'dummy'
  | 'mat'
  | 'bag'
  | 'stumps';

export type Item =
  | { kind: 'player'; team: Team; at: Point; label?: string }
  | { kind: 'thing'; thing: Thing; at: Point; turn?: number; length?: number }
  | { kind: 'line'; line: LineKind; points: readonly Point[] }
  | { kind: 'zone'; at: Point; size: Point; round?: boolean; label?: string }
  | { kind: 'text'; at: Point; text: string };

export interface Diagram {
  pitch: PitchName;
  items: readonly Item[];
}

export function diagram(pitch: PitchName, ...items: (Item | readonly Item[])[]): Diagram {
  return { pitch, items: items.flat() as Item[] };
}

const player =
  (team: Team) =>
  (x: number, y: number, label?: string): Item => ({ kind: 'player', team, at: [x, y], label });
/** Players; a label of one or two signs stands on the shirt. */
export const attack = player('attack');
export const defend = player('defend');
export const neutral = player('neutral');
export const keeper = player('keeper');
export const coach = player('coach');

const thing =
  (name: Thing) =>
  (x: number, y: number, turn?: number): Item => ({ kind: 'thing', thing: name, at: [x, y], turn });
/** Equipment; `turn` is in degrees, clockwise. The ball takes the sport's own form. */
export const ball = thing('ball');
export const cone = thing('cone');
/** A flat marker. */
export const disc = thing('disc');
export const pole = thing('pole');
export const hurdle = thing('hurdle');
export const hoop = thing('hoop');
/** A small goal that opens downwards. */
export const goal = thing('goal');
export const dummy = thing('dummy');
export const mat = thing('mat');
/** A tackle bag or shield. */
export const bag = thing('bag');
export const stumps = thing('stumps');
/** A ladder on the ground that lies along x; its middle stands at the position. */
export const ladder = (x: number, y: number, turn?: number, length = 26): Item => ({
  kind: 'thing',
  thing: 'ladder',
  at: [x, y],
  turn,
  length,
});
/** Cones at the corners of an area. */
export const coneBox = (x: number, y: number, width: number, height: number): Item[] =>
  [[x, y], [x + width, y], [x, y + height], [x + width, y + height]].map(([cx, cy]) => cone(cx, cy)); // prettier-ignore
/** The same thing several times in a row, from the first position to the last. */
export const row = (
  make: (x: number, y: number) => Item,
  count: number,
  from: Point,
  to: Point,
): Item[] =>
  Array.from({ length: count }, (_, index) => {
    const share = count === 1 ? 0 : index / (count - 1);
    return make(from[0] + (to[0] - from[0]) * share, from[1] + (to[1] - from[1]) * share);
  });

const line =
  (kind: LineKind) =>
  (...points: readonly Point[]): Item => ({ kind: 'line', line: kind, points });
/** Without the ball: broken. */
export const run = line('run');
/** The ball's way: a full line. */
export const pass = line('pass');
/** With the ball: waves. */
export const dribble = line('dribble');
/** At the goal: a double line. */
export const shot = line('shot');

/** A marked area from its upper left corner. */
export const zone = (
  x: number,
  y: number,
  width: number,
  height: number,
  label?: string,
): Item => ({
  kind: 'zone',
  at: [x, y],
  size: [width, height],
  label,
});
/** A round area about its middle. */
export const ring = (x: number, y: number, radius: number, label?: string): Item => ({
  kind: 'zone',
  at: [x - radius, y - radius],
  size: [2 * radius, 2 * radius],
  round: true,
  label,
});
export const text = (x: number, y: number, words: string): Item => ({
  kind: 'text',
  at: [x, y],
  text: words,
});

export interface DrawOptions {
  /** Small pictures have stronger lines and larger players, and leave out what can't be read. */
  size?: 'small' | 'medium' | 'large';
  /** Inside another drawing: its upper left corner there, and its width. */
  inside?: { x: number; y: number; width: number };
}

/** What lies over what: areas lowest, the ball above the player who has it. */
const layer = (item: Item): number =>
  item.kind === 'thing' && item.thing === 'ball'
    ? 5
    : ['zone', 'line', 'thing', 'player', '', 'text'].indexOf(item.kind);

const strength = { small: 1.5, medium: 1.25, large: 1 };

/** The diagram as an SVG document that scales to any width. */
export function drawDiagram(of: Diagram, { size = 'large', inside }: DrawOptions = {}): string {
  const pen = new Pen(of, strength[size], size !== 'small');
  const drawn = [...of.items].sort((a, b) => layer(a) - layer(b)).map((item) => pen.draw(item));
  return element(
    'svg',
    {
      xmlns: 'http://www.w3.org/2000/svg',
      viewBox: `0 0 ${frame.width} ${frame.height}`,
      x: inside?.x,
      y: inside?.y,
      width: inside?.width ?? 600,
      height: ((inside?.width ?? 600) * frame.height) / frame.width,
    },
    drawPitch(of.pitch, 0.45 * strength[size]) + drawn.join(''),
  );
}

const shirts: Record<Team, { fill: string; text: string }> = {
  attack: { fill: colour.action, text: colour.ink },
  defend: { fill: colour.panel, text: colour.white },
  neutral: { fill: colour.white, text: colour.ink },
  keeper: { fill: '#c8e04a', text: colour.ink },
  coach: { fill: colour.bad, text: colour.white },
};

class Pen {
  private readonly of: Diagram;
  private readonly strength: number;
  private readonly labels: boolean;
  /** Dark lines, on ground too light for white ones. */
  private readonly dark: boolean;

  constructor(of: Diagram, strength: number, labels: boolean) {
    this.of = of;
    this.strength = strength;
    this.labels = labels;
    this.dark = surfaceOf(of.pitch).mark !== colour.white;
  }

  draw(item: Item): string {
    switch (item.kind) {
      case 'player':
        return this.player(item);
      case 'thing':
        return this.thing(item);
      case 'line':
        return this.line(item);
      case 'zone':
        return this.zone(item);
      case 'text':
        return this.labels
          ? this.words(item.text, item.at, 4, this.dark ? colour.ink : colour.white)
          : '';
    }
  }

  private words(text: string, [x, y]: Point, size: number, fill: string): string {
    return element(
      'text',
      {
        x,
        y: y + size * 0.35,
        fill,
        'font-family': fonts,
        'font-weight': 700,
        'font-size': size,
        'text-anchor': 'middle',
      },
      escapeXml(text),
    );
  }

  private get radius(): number {
    return 3.1 * (1 + (this.strength - 1) * 0.5);
  }

  private player({ team, at: [x, y], label }: Item & { kind: 'player' }): string {
    const { fill, text } = shirts[team];
    const r = this.radius;
    return (
      element('ellipse', {
        cx: x + 0.5,
        cy: y + 0.9,
        rx: r + 0.2,
        ry: r,
        fill: colour.bar,
        opacity: 0.28,
      }) +
      element('circle', {
        cx: x,
        cy: y,
        r,
        fill,
        stroke: colour.white,
        'stroke-width': 0.6 * this.strength,
      }) +
      (label && this.labels ? this.words(label, [x, y], label.length > 1 ? 3.1 : 3.8, text) : '')
    );
  }

  private thing({ thing, at, turn = 0, length = 26 }: Item & { kind: 'thing' }): string {
    const [x, y] = thing === 'ball' ? this.atFeet(at) : at;
    const drawn =
      thing === 'ladder'
        ? drawLadder(length)
        : thing === 'ball'
          ? drawBall(this.of.pitch)
          : things[thing];
    const grow = 1 + (this.strength - 1) * 0.6;
    const place = `translate(${round(x)} ${round(y)})${turn ? ` rotate(${round(turn)})` : ''}${grow > 1 && thing !== 'ladder' ? ` scale(${round(grow)})` : ''}`;
    return element('g', { transform: place }, drawn);
  }

  private zone({
    at: [x, y],
    size: [width, height],
    round: isRound,
    label,
  }: Item & { kind: 'zone' }): string {
    const tint = this.dark ? colour.brandDeep : colour.white;
    return (
      element('rect', {
        x,
        y,
        width,
        height,
        rx: isRound ? width / 2 : 1.2,
        fill: tint,
        'fill-opacity': 0.16,
        stroke: tint,
        'stroke-width': 0.5 * this.strength,
        'stroke-dasharray': '2 1.4',
      }) + (label && this.labels ? this.words(label, [x + width / 2, y + 4], 3.6, tint) : '')
    );
  }

  private line({ line: kind, points }: Item & { kind: 'line' }): string {
    const path = this.trim(smooth(points));
    if (path.length < 2) return '';
    const head = 2.6 * (1 + (this.strength - 1) * 0.6);
    const tip = path[path.length - 1];
    const body = cut(path, head * 0.8);
    const beforeTip = body[body.length - 1];
    const angle = Math.atan2(tip[1] - beforeTip[1], tip[0] - beforeTip[0]);
    const wing = (side: 1 | -1): Point => [
      tip[0] - head * Math.cos(angle + side * 0.5),
      tip[1] - head * Math.sin(angle + side * 0.5),
    ];
    const ink = this.dark ? colour.ink : colour.white;
    const fill = kind === 'shot' ? (this.dark ? colour.bad : '#ffd54a') : ink;
    const width = 0.75 * this.strength;
    const stroke = {
      fill: 'none',
      stroke: fill,
      'stroke-width': width,
      'stroke-linecap': 'round',
      'stroke-linejoin': 'round',
    };
    const arrow = element('path', {
      d: `${toPath([tip, wing(1), wing(-1)])}Z`,
      fill,
      stroke: fill,
      'stroke-width': 0.4,
      'stroke-linejoin': 'round',
    });
    if (kind === 'dribble') return element('path', { d: toPath(wave(body)), ...stroke }) + arrow;
    if (kind === 'shot') {
      return (
        [0.75, -0.75]
          .map((side) =>
            element('path', { d: toPath(beside(body, side * this.strength)), ...stroke }),
          )
          .join('') + arrow
      );
    }
    const dashes =
      kind === 'run' ? `${round(1.9 * this.strength)} ${round(1.9 * this.strength)}` : undefined;
    return element('path', { d: toPath(body), ...stroke, 'stroke-dasharray': dashes }) + arrow;
  }

  /** Takes off what would lie under the players at both ends. */
  private trim(path: Point[]): Point[] {
    const room = this.radius + 1.2;
    const from = this.playerAt(path[0], 2) ?? this.tipAt(path[0]);
    const to = this.playerAt(path[path.length - 1], 2);
    const first = from ? path.findIndex((point) => distance(from, point) >= room) : 0;
    const last = to ? path.findLastIndex((point) => distance(to, point) >= room) : path.length - 1;
    return first < 0 ? [] : path.slice(first, last + 1);
  }

  /** Where another line's arrow ends: the next one leaves room for it. */
  private tipAt(point: Point): Point | undefined {
    const lines = this.of.items.filter((item) => item.kind === 'line');
    return lines
      .map(({ points }) => points[points.length - 1])
      .find((tip) => distance(tip, point) < 1);
  }

  private playerAt(point: Point, reach: number): Point | undefined {
    const players = this.of.items.filter((item) => item.kind === 'player');
    return players.find(({ at }) => distance(at, point) < reach)?.at;
  }

  /** A ball given at a player's own position lies at the feet. */
  private atFeet(at: Point): Point {
    const owner = this.playerAt(at, this.radius);
    if (!owner) return at;
    const away = distance(owner, at);
    const [x, y] = away < 0.5 ? [0.8, 0.6] : [(at[0] - owner[0]) / away, (at[1] - owner[1]) / away];
    return [owner[0] + x * (this.radius + 0.6), owner[1] + y * (this.radius + 0.6)];
  }
}

const distance = (a: Point, b: Point): number => Math.hypot(a[0] - b[0], a[1] - b[1]);

const toPath = (points: readonly Point[]): string =>
  simplified(points)
    .map(([x, y], index) => `${index ? 'L' : 'M'}${round(x)} ${round(y)}`)
    .join('');

/** How far apart the points of a path are while it is worked on. */
const STEP = 0.2;

/** Without the points that lie on the way between their neighbours anyway. */
export function simplified(points: readonly Point[], tolerance = 0.05): readonly Point[] {
  const [a, b] = [points[0], points[points.length - 1]];
  const length = distance(a, b);
  const off = points.map(([x, y]) =>
    length
      ? Math.abs((b[0] - a[0]) * (a[1] - y) - (a[0] - x) * (b[1] - a[1])) / length
      : distance(a, [x, y]),
  );
  const farthest = off.indexOf(Math.max(...off));
  if (points.length < 3 || off[farthest] < tolerance) return [a, b];
  return [
    ...simplified(points.slice(0, farthest + 1), tolerance).slice(0, -1),
    ...simplified(points.slice(farthest), tolerance),
  ];
}

/** A curve through all points. */
function smooth(points: readonly Point[]): Point[] {
  const path: Point[] = [];
  for (let index = 0; index < points.length - 1; index++) {
    const [a, b] = [points[index], points[index + 1]];
    const before = points[index - 1] ?? a;
    const after = points[index + 2] ?? b;
    const steps = Math.max(2, Math.ceil(distance(a, b) * 2));
    for (let step = 0; step < steps; step++) path.push(between(before, a, b, after, step / steps));
  }
  path.push(points[points.length - 1]);
  return evenly(path);
}

/** The same path with its points evenly apart, so that waves keep their length in curves. */
function evenly(path: Point[]): Point[] {
  const even: Point[] = [path[0]];
  let carried = 0;
  for (let index = 1; index < path.length; index++) {
    const [a, b] = [path[index - 1], path[index]];
    const length = distance(a, b);
    for (let next = STEP - carried; next <= length; next += STEP) {
      const share = next / length;
      even.push([a[0] + (b[0] - a[0]) * share, a[1] + (b[1] - a[1]) * share]);
    }
    carried = (carried + length) % STEP;
  }
  return even;
}

/** A point between a and b; the roots of the distances keep uneven corners from swinging out. */
function between(before: Point, a: Point, b: Point, after: Point, t: number): Point {
  const [d0, d1, d2] = [distance(before, a), distance(a, b), distance(b, after)].map(Math.sqrt);
  const along = (axis: 0 | 1) => {
    const [p0, p1, p2, p3] = [before[axis], a[axis], b[axis], after[axis]];
    const leaving = d0 ? p2 - p1 + d1 * ((p1 - p0) / d0 - (p2 - p0) / (d0 + d1)) : p2 - p1;
    const arriving = d2 ? p2 - p1 + d1 * ((p3 - p2) / d2 - (p3 - p1) / (d1 + d2)) : p2 - p1;
    return (
      (2 * t ** 3 - 3 * t ** 2 + 1) * p1 +
      (t ** 3 - 2 * t ** 2 + t) * leaving +
      (3 * t ** 2 - 2 * t ** 3) * p2 +
      (t ** 3 - t ** 2) * arriving
    );
  };
  return [along(0), along(1)];
}

/** The path without its last piece of a length. */
function cut(path: Point[], length: number): Point[] {
  const tip = path[path.length - 1];
  const last = path.findLastIndex((point) => distance(point, tip) > length);
  return path.slice(0, Math.max(1, last + 1));
}

/** The path moved sideways. */
function beside(path: Point[], offset: number | ((travelled: number) => number)): Point[] {
  let travelled = 0;
  return path.map((point, index) => {
    const before = path[Math.max(0, index - 1)];
    const after = path[Math.min(path.length - 1, index + 1)];
    travelled += distance(before, point);
    const length = distance(before, after) || 1;
    const side = typeof offset === 'number' ? offset : offset(travelled);
    return [
      point[0] - ((after[1] - before[1]) / length) * side,
      point[1] + ((after[0] - before[0]) / length) * side,
    ];
  });
}

const wave = (path: Point[]): Point[] =>
  beside(path, (travelled) => Math.sin(travelled * 1.1) * 0.9);

const shadow = (d: string): string => element('path', { d, fill: colour.bar, opacity: 0.25 });

const things: Record<Exclude<Thing, 'ladder' | 'ball'>, string> = {
  cone:
    shadow('M-1.5 1.5a1.9 .8 0 1 0 4 0a1.9 .8 0 1 0 -4 0') +
    `<path d="M-1.7 1.5L-.35 -1.9H.35L1.7 1.5Z" fill="${colour.action}"/><path d="M-1.08 .05H1.08L.72 -.95H-.72Z" fill="#fff"/>`,
  disc: `<circle r="1.3" fill="#ffe14d" stroke="${colour.ink}" stroke-opacity=".35" stroke-width=".25"/><circle r=".45" fill="${colour.ink}" opacity=".45"/>`,
  pole:
    shadow('M-.2 .2L3.2 2.4L2.9 2.8L-.4 .6Z') +
    `<circle r="1.1" fill="${colour.bad}" stroke="#fff" stroke-width=".5"/>`,
  hurdle:
    shadow('M-2.6 .6H3.4V1.5H-2.6Z') +
    `<path d="M-3 0H3M-3 -1V1.1M3 -1V1.1" fill="none" stroke="#ffe14d" stroke-width=".9" stroke-linecap="round"/>`,
  hoop: `<circle r="2.4" fill="none" stroke="#ffe14d" stroke-width=".75"/>`,
  goal: `<path d="M-5 0V-3H5V0" fill="#fff" fill-opacity=".3" stroke="#fff" stroke-width=".8" stroke-linejoin="round"/><path d="M-3 0V-3M-1 0V-3M1 0V-3M3 0V-3M-5 -1.5H5" stroke="#fff" stroke-opacity=".6" stroke-width=".25"/>`,
  dummy:
    shadow('M-1.8 2.2a2.2 .8 0 1 0 4.6 0a2.2 .8 0 1 0 -4.6 0') +
    `<path d="M-1.5 2.2V-.6Q-1.5 -1.6 -.6 -1.7A1.2 1.2 0 1 1 .6 -1.7Q1.5 -1.6 1.5 -.6V2.2Z" fill="#ffe14d" stroke="${colour.ink}" stroke-opacity=".4" stroke-width=".25"/>`,
  mat: `<rect x="-6" y="-3" width="12" height="6" rx=".6" fill="${colour.brand}" stroke="#fff" stroke-width=".4"/>`,
  bag:
    shadow('M-1.4 -2.2H3V3.2H-1.4Z') +
    `<rect x="-2" y="-3" width="4" height="6" rx="1.4" fill="${colour.bad}" stroke="#fff" stroke-width=".4"/><path d="M-2 -1H2M-2 1H2" stroke="#fff" stroke-width=".4"/>`,
  stumps: `<path d="M-1.1 -1.9V1.9M0 -1.9V1.9M1.1 -1.9V1.9M-1.4 -1.9H1.4" stroke="#7a4a21" stroke-width=".6" stroke-linecap="round"/>`,
};

function drawLadder(length: number): string {
  const half = length / 2;
  const rungs = Math.max(2, Math.round(length / 3.25));
  const across = Array.from(
    { length: rungs + 1 },
    (_, index) => `M${round(-half + (length * index) / rungs)} -2.2V2.2`,
  );
  return `<path d="M${-half} -2.2H${half}M${-half} 2.2H${half}${across.join('')}" fill="none" stroke="#ffe14d" stroke-width=".6" stroke-linecap="round"/>`;
}

function drawBall(pitch: PitchName): string {
  const sport = pitch.split('-')[0];
  const under = shadow('M-.9 .6a1.4 1.2 0 1 0 2.8 0a1.4 1.2 0 1 0 -2.8 0');
  const plain = (fill: string, r: number, more = '') =>
    `${under}<circle r="${r}" fill="${fill}" stroke="${colour.ink}" stroke-width=".3"/>${more}`;
  switch (sport) {
    case 'rugby':
      return `${under}<ellipse rx="1.9" ry="1.25" fill="#fff" stroke="${colour.ink}" stroke-width=".3"/><path d="M-.8 0H.8" stroke="${colour.ink}" stroke-width=".3"/>`;
    case 'basketball':
      return plain(
        '#e8742c',
        1.5,
        `<path d="M-1.5 0H1.5M0 -1.5V1.5" stroke="${colour.ink}" stroke-width=".25"/>`,
      );
    case 'tennis':
      return plain('#d8ec4a', 1.1);
    case 'cricket':
      return plain('#b3261e', 1.1);
    case 'ice':
      return `<ellipse rx="1.5" ry="1.1" fill="${colour.bar}"/>`;
    case 'football':
      return plain(
        '#fff',
        1.5,
        `<path d="M0 -.75L.7 -.2L.45 .6H-.45L-.7 -.2Z" fill="${colour.ink}"/>`,
      );
    case 'hockey':
      return plain('#fff', 1.1);
    default:
      return plain(
        '#fff',
        1.4,
        `<path d="M-1.3 -.3Q0 .5 1.3 -.3" fill="none" stroke="${colour.ink}" stroke-width=".25"/>`,
      );
  }
}
