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
import { drawBall, drawLadder, type Thing, things } from './equipment.ts';
import { beside, cut, distance, type Point, smooth, toPath, wave } from './paths.ts';
import { drawPitch, frame, type PitchName, surfaceOf } from './pitches.ts';
import { colour, element, middle, round, withLetters, drawText } from './svg.ts';

export type { Point, Thing };
export type Team = 'attack' | 'defend' | 'neutral' | 'keeper' | 'coach';
export type LineKind = 'run' | 'pass' | 'dribble' | 'shot';
export type Item =
  | { kind: 'player'; team: Team; at: Point; label?: string }
  | { kind: 'thing'; thing: Thing; at: Point; turn?: number; length?: number }
  | { kind: 'line'; line: LineKind; points: readonly Point[] }
  | { kind: 'zone'; at: Point; size: Point; round?: boolean; label?: string }
  | { kind: 'text'; at: Point; text: string };

export interface Diagram {
  pitch: PitchName;
  items: readonly Item[];
  /**
   * Whether it replaces a video's picture. Large pictures then have a video's shape, with nothing
   * cut off.
   */
  hasVideo?: boolean;
}

export function diagram(pitch: PitchName, ...items: (Item | readonly Item[])[]): Diagram {
  return { pitch, items: items.flat() as Item[] };
}

const player =
  (team: Team) =>
  (x: number, y: number, label?: string): Item => ({ kind: 'player', team, at: [x, y], label });
/** Players. A label of one or two characters is written on the shirt. */
export const attack = player('attack');
export const defend = player('defend');
export const neutral = player('neutral');
export const keeper = player('keeper');
export const coach = player('coach');

const thing =
  (name: Thing) =>
  (x: number, y: number, turn?: number): Item => ({ kind: 'thing', thing: name, at: [x, y], turn });
/** Equipment; `turn` is in degrees, clockwise. The ball looks like that of the sport. */
export const ball = thing('ball');
export const cone = thing('cone');
/** A flat marker. */
export const disc = thing('disc');
export const pole = thing('pole');
export const hurdle = thing('hurdle');
export const hoop = thing('hoop');
/** A small goal with its opening at the bottom. */
export const goal = thing('goal');
export const dummy = thing('dummy');
export const mat = thing('mat');
/** A tackle bag or shield. */
export const bag = thing('bag');
export const stumps = thing('stumps');
/** A ladder on the ground along the x axis, centred on the position. */
export const ladder = (x: number, y: number, turn?: number, length = 26): Item => ({
  kind: 'thing',
  thing: 'ladder',
  at: [x, y],
  turn,
  length,
});
/** Cones at the corners of an area. */
export const coneBox = (x: number, y: number, width: number, height: number): Item[] =>
  [
    [x, y],
    [x + width, y],
    [x, y + height],
    [x + width, y + height],
  ].map(([cx, cy]) => cone(cx, cy));
/** Places equal items in a row, from the first position to the last. */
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
/** A run without the ball: a dashed line. */
export const run = line('run');
/** The ball's path: a solid line. */
export const pass = line('pass');
/** A run with the ball: a wavy line. */
export const dribble = line('dribble');
/** A shot at the goal: a double line. */
export const shot = line('shot');

/** A marked area; the position is its top left corner. */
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
/** A round area; the position is its centre. */
export const ring = (x: number, y: number, radius: number, label?: string): Item => ({
  kind: 'zone',
  at: [x - radius, y - radius],
  size: [2 * radius, 2 * radius],
  round: true,
  label,
});
export const text = (x: number, y: number, text: string): Item => ({
  kind: 'text',
  at: [x, y],
  text,
});

export interface DrawOptions {
  /** Small pictures have thicker lines and larger players, but no text. */
  size?: 'small' | 'medium' | 'large';
  /** Position and width inside another drawing. */
  inside?: { x: number; y: number; width: number };
}

/** Returns an item's layer: areas are at the bottom, and the ball is above its player. */
export const layer = (item: Item): number =>
  item.kind === 'thing' && item.thing === 'ball'
    ? 5
    : ['zone', 'line', 'thing', 'player', '', 'text'].indexOf(item.kind);

const strength = { small: 1.5, medium: 1.25, large: 1 };

/** Draws a diagram as an SVG that scales to any width. */
export function drawDiagram(of: Diagram, { size = 'large', inside }: DrawOptions = {}): string {
  const pen = new Pen(of, strength[size], size !== 'small');
  const drawn = [...of.items].sort((a, b) => layer(a) - layer(b)).map((item) => pen.draw(item));
  const isWide = of.hasVideo && size === 'large' && !inside;
  const width = isWide ? (frame.height * 16) / 9 : frame.width;
  const left = (frame.width - width) / 2;
  const sides = { x: left, width, height: frame.height, fill: surfaceOf(of.pitch).surround };
  const whole = element(
    'svg',
    {
      xmlns: 'http://www.w3.org/2000/svg',
      viewBox: [left, 0, width, frame.height].map(round).join(' '),
      x: inside?.x,
      y: inside?.y,
      width: inside?.width ?? 600,
      height: round(((inside?.width ?? 600) * frame.height) / width),
    },
    (isWide ? element('rect', sides) : '') +
      drawPitch(of.pitch, 0.45 * strength[size]) +
      drawn.join(''),
  );
  return inside ? whole : withLetters(whole);
}

/** Returns a function that draws single items, for drawings that arrange them on their own. */
export function itemPen(of: Diagram): (item: Item) => string {
  const pen = new Pen(of, strength.large, true);
  return (item) => pen.draw(item);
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
  /** Whether lines are dark, because the pitch is too light for white ones. */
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
          ? this.drawText(item.text, item.at, 4, this.dark ? colour.ink : colour.white)
          : '';
    }
  }

  private drawText(text: string, [x, y]: Point, size: number, fill: string): string {
    return drawText(text, x, y + size * 0.35, size, middle(fill));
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
      (label && this.labels ? this.drawText(label, [x, y], label.length > 1 ? 3.1 : 3.8, text) : '')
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
    const transform = `translate(${round(x)} ${round(y)})${turn ? ` rotate(${round(turn)})` : ''}${grow > 1 && thing !== 'ladder' ? ` scale(${round(grow)})` : ''}`;
    return element('g', { transform }, drawn);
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
      }) + (label && this.labels ? this.drawText(label, [x + width / 2, y + 4], 3.6, tint) : '')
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

  /** Removes the parts of a line that would lie under players at its ends. */
  private trim(path: Point[]): Point[] {
    const room = this.radius + 1.2;
    const from = this.playerAt(path[0], 2) ?? this.tipAt(path[0]);
    const to = this.playerAt(path[path.length - 1], 2);
    const first = from ? path.findIndex((point) => distance(from, point) >= room) : 0;
    const last = to ? path.findLastIndex((point) => distance(to, point) >= room) : path.length - 1;
    return first < 0 ? [] : path.slice(first, last + 1);
  }

  /** Returns the tip of another line that ends here, so that this line can start beside it. */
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

  /** Moves a ball that was placed on a player to the player's feet. */
  private atFeet(at: Point): Point {
    const owner = this.playerAt(at, this.radius);
    if (!owner) return at;
    const away = distance(owner, at);
    const [x, y] = away < 0.5 ? [0.8, 0.6] : [(at[0] - owner[0]) / away, (at[1] - owner[1]) / away];
    return [owner[0] + x * (this.radius + 0.6), owner[1] + y * (this.radius + 0.6)];
  }
}
