import {
  type CanvasLayout,
  canvasTemplates,
} from '../../src/app/chalkboard/catalogue/canvas-layouts.ts';
import { chalkFields } from '../../src/app/chalkboard/catalogue/chalk-fields.ts';
import { type Diagram, type Item, layer, type LineKind, type Point } from '../pictures/diagram.ts';
import { distance } from '../pictures/paths.ts';
import { frame, metresAt, type PitchName } from '../pictures/pitches.ts';
import {
  type Piece,
  readPicture,
  type Stored,
  storedPiece,
  storedPitch,
} from './stored-objects.ts';

/** Turns the diagram of a sample into a drawing that can be opened and edited on the chalkboard. */

/** The canvas that matches a diagram's pitch best. All other diagrams go on a blank sheet. */
const canvases: Partial<Record<PitchName, [sport: string, name: string]>> = {
  'hockey-full': ['Hockey', 'fullPitchV16'],
  'hockey-half': ['Hockey', 'halfPitch'],
  'hockey-circle': ['Hockey', 'dZone'],
  'netball-full': ['Netball', 'fullCourtV16'],
  'netball-third': ['Netball', 'halfCourt'],
  'football-full': ['Football', 'fullPitchV16'],
  'football-half': ['Football', 'halfPitch'],
  'football-box': ['Football', 'halfPitch'],
};
const BLANK = 'basic300x30016';

const shirts = {
  attack: 'dot_orange',
  defend: 'dot_black',
  neutral: 'dot_white',
  keeper: 'dot_yellow',
  coach: 'dot_red',
};
const balls: Record<string, Piece> = {
  football: ['s_ball', 'ball', 50],
  netball: ['n_ball', 'ball', 50],
};
const things: Record<string, Piece> = {
  cone: ['marker_orange', 'marker', 60],
  goal: ['goal', 'goal', 90, 90],
  ladder: ['ladder', 'ladder', 40, 90],
  hurdle: ['hurdleSingle', 'hurdles', 40, 90],
};
const strokes: Record<LineKind, Stored> = {
  pass: { strokeType: 'solid', strokeWidth: 2 },
  run: { strokeType: 'dashed', strokeWidth: 2 },
  dribble: { strokeType: 'squiggle', strokeWidth: 2 },
  shot: { strokeType: 'solid', strokeWidth: 4, stroke: '#FFFF00' },
};

export function diagramDocument(diagram: Diagram) {
  const [sport, name] = canvases[diagram.pitch] ?? [null, BLANK];
  const template = canvasTemplates.find((layout) => layout.sport === sport && layout.name === name);
  if (!template) throw new Error(`No canvas ${name}`);
  const sheet = new Sheet(diagram, template);
  const items = [...diagram.items].sort((a, b) => layer(a) - layer(b));
  const { canvasWidth: actualWidth, canvasHeight: actualHeight } = template;
  return {
    version: '',
    objects: [...sheet.pitch(), ...items.flatMap(sheet.draw)],
    // Without a size, phones would choose a smaller sheet and cut off the drawing.
    template: { ...template, actualWidth, actualHeight, canvasScale: 1 },
  };
}

class Sheet {
  private readonly diagram: Diagram;
  private readonly template: CanvasLayout;
  private readonly toCanvas: (point: Point) => Point;

  constructor(diagram: Diagram, template: CanvasLayout) {
    this.diagram = diagram;
    this.template = template;
    const field = chalkFields.find(({ id }) => id === template.backgroundId);
    if (!field) {
      const scale = template.canvasWidth / frame.width;
      const top = (template.canvasHeight - frame.height * scale) / 2;
      this.toCanvas = ([x, y]) => [x * scale, top + y * scale];
      return;
    }
    const { svg, width, height } = readPicture(field.svg);
    const numbers = (name: string) =>
      (new RegExp(`${name}="([^"]*)"`).exec(svg)?.[1] ?? '').split(' ').map(Number);
    const [cornerX, cornerY] = numbers('data-corner');
    const [metre] = numbers('data-metre');
    const { pitchScale, pitchScaleDirection } = template;
    const scale = pitchScale / (pitchScaleDirection === 'width' ? width : height);
    // These canvases all show the pitch upright, so x and y are swapped.
    this.toCanvas = (point) => {
      const [along, across] = metresAt(diagram.pitch, point);
      return [
        template.left - scale * (cornerY + metre * across),
        template.top + scale * (cornerX + metre * along),
      ];
    };
  }

  pitch(): Stored[] {
    return storedPitch(this.template);
  }

  readonly draw = (item: Item): Stored[] => {
    switch (item.kind) {
      case 'player':
        return [this.picture([shirts[item.team], 'player', 80], item.at)];
      case 'thing':
        return [this.picture(this.pieceFor(item.thing), this.clearOfFeet(item), item.turn)];
      case 'line':
        return this.line(item.line, item.points);
      case 'zone':
        return [this.area(item.at, item.size, !!item.round)];
      case 'text':
        return [this.textAt(item.text, item.at)];
    }
  };

  /** Moves a ball that was placed on a player to the player's feet. */
  private clearOfFeet({ thing, at: [x, y] }: Item & { kind: 'thing' }): Point {
    return thing === 'ball' && this.isPlayerAt([x, y]) ? [x + 3.4, y + 2.6] : [x, y];
  }

  private isPlayerAt(point: Point): boolean {
    return this.diagram.items.some(
      (item) => item.kind === 'player' && distance(item.at, point) < 2,
    );
  }

  private pieceFor(thing: string): Piece {
    if (thing === 'ball') return balls[this.diagram.pitch.split('-')[0]] ?? ['h_ball', 'ball', 50];
    return things[thing] ?? ['marker_yellow', 'marker', 60];
  }

  private picture([stem, classCat, size, start = 0]: Piece, at: Point, turn = 0): Stored {
    return storedPiece(this.template, [stem, classCat, size, start + turn], this.toCanvas(at));
  }

  private line(kind: LineKind, points: readonly Point[]): Stored[] {
    const curves = curvesThrough(this.clearOfPlayers(points).map(this.toCanvas));
    return curves.map((curve, index) => {
      const [xs, ys] = [0, 1].map((axis) => curve.map((point) => point[axis]));
      const middle = (of: number[]) => (Math.min(...of) + Math.max(...of)) / 2;
      return {
        type: 'path',
        lineType: 'curved',
        originX: 'center',
        originY: 'center',
        left: middle(xs),
        top: middle(ys),
        stroke: '#FFFFFF',
        fill: null,
        ...strokes[kind],
        path: [
          ['M', ...curve[0]],
          ['L', ...curve[3]],
        ],
        controlPoints: curve.map(([x, y]) => ({ x, y })),
        endCap: { startType: '', endType: index === curves.length - 1 ? 'arrow' : '' },
      };
    });
  }

  /** Shortens lines that start or end on a player, so that they don't cover the player. */
  private clearOfPlayers(points: readonly Point[]): Point[] {
    const beside = (end: Point, next: Point): Point => {
      if (!this.isPlayerAt(end)) return end;
      const share = Math.min(0.4, 4 / (distance(end, next) || 1));
      return [end[0] + (next[0] - end[0]) * share, end[1] + (next[1] - end[1]) * share];
    };
    const last = points.length - 1;
    return points.map((point, index) => {
      if (index === 0) return beside(point, points[1]);
      return index === last ? beside(point, points[last - 1]) : point;
    });
  }

  private area(at: Point, [width, height]: Point, isRound: boolean): Stored {
    const corners = [at, [at[0] + width, at[1] + height] as const].map(this.toCanvas);
    const [[x1, x2], [y1, y2]] = [0, 1].map((axis) =>
      corners.map((corner) => corner[axis]).sort((a, b) => a - b),
    );
    const size = { width: x2 - x1, height: y2 - y1 };
    const look = { fill: '#FFFFFF', stroke: '#FFFFFF', strokeWidth: 1, opacity: 0.3 };
    const position = { originX: 'left', originY: 'top', left: x1, top: y1, ...size };
    return isRound
      ? { type: 'ellipse', ...position, rx: size.width / 2, ry: size.height / 2, ...look }
      : { type: 'rect', ...position, ...look };
  }

  private textAt(text: string, at: Point): Stored {
    const [left, top] = this.toCanvas(at);
    const position = { originX: 'center', originY: 'center', left, top };
    return {
      type: 'i-text',
      ...position,
      text,
      fontSize: 14,
      fontFamily: 'sans-serif',
      fill: '#FFFFFF',
    };
  }
}

/** Returns one cubic Bézier curve for up to four points, or several that join for more. */
function curvesThrough(points: readonly Point[]): Point[][] {
  if (points.length > 4) {
    return [...curvesThrough(points.slice(0, 4)), ...curvesThrough(points.slice(3))];
  }
  const [a, b] = [points[0], points[points.length - 1]];
  const mix = (...parts: [Point, number][]): Point => [
    parts.reduce((sum, [[x], share]) => sum + x * share, 0),
    parts.reduce((sum, [[, y], share]) => sum + y * share, 0),
  ];
  if (points.length === 2)
    return [[a, mix([a, 2 / 3], [b, 1 / 3]), mix([a, 1 / 3], [b, 2 / 3]), b]];
  if (points.length === 3) {
    const bend = mix([points[1], 2], [a, -0.5], [b, -0.5]);
    return [[a, mix([a, 1 / 3], [bend, 2 / 3]), mix([b, 1 / 3], [bend, 2 / 3]), b]];
  }
  const [, p, q] = points;
  return [
    [
      a,
      mix([a, -5 / 6], [p, 3], [q, -1.5], [b, 1 / 3]),
      mix([a, 1 / 3], [p, -1.5], [q, 3], [b, -5 / 6]),
      b,
    ],
  ];
}
