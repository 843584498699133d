import {
  type CanvasLayout,
  canvasTemplates,
} from '../../src/app/chalkboard/catalogue/canvas-layouts.ts';
import type { Point } from '../pictures/paths.ts';
import { type Piece, type Stored, storedPiece, storedPitch } from './stored-objects.ts';

/** Sample drawings in the formats that the chalkboard has stored over the years. */

export interface StoredDrawing {
  version: string;
  objects: Stored[];
  background?: string;
  template?: Stored;
}

function templateOf(sport: string | null, name: string): CanvasLayout {
  const found = canvasTemplates.find((layout) => layout.sport === sport && layout.name === name);
  if (!found) throw new Error(`No canvas ${name}`);
  return found;
}

const caps = { startType: '', endType: 'arrow' };

/**
 * Returns a straight line: its path is horizontal, then rotated and placed between the two points.
 */
function straight(strokeType: string, [x1, y1]: Point, [x2, y2]: Point, look: Stored): Stored {
  const [length, angle] = [Math.hypot(x2 - x1, y2 - y1), Math.atan2(y2 - y1, x2 - x1)];
  const height = 12;
  const [tip, back] = [{ x: length, y: 0 }, length - 6];
  const [upperArm, lowerArm] = [-2, 2].map((y) => ({ x: back, y }));
  const waves = Array.from({ length: Math.floor(length / 7) - 1 }, (_, index) => {
    const x = index * 7;
    return ['C', x + 2.3, -4.6, x + 4.6, 4.6, x + 7, 0];
  });
  return {
    type: 'path',
    lineType: 'straight',
    strokeType,
    originX: 'center',
    originY: 'center',
    // The path runs along the top edge of its box, not through the middle.
    left: (x1 + x2) / 2 - (Math.sin(angle) * height) / 2,
    top: (y1 + y2) / 2 + (Math.cos(angle) * height) / 2,
    width: length,
    height,
    angle: (angle * 180) / Math.PI,
    pathOffset: { x: length / 2, y: height / 2 },
    path: [['M', 0, 0], ...(strokeType === 'squiggle' ? waves : []), ['L', length, 0]],
    endCap: {
      ...caps,
      endPath: { arrowPoint: tip, upperArm, lowerArm, midPoint: { x: back, y: 0 } },
    },
    fill: null,
    ...look,
  };
}

function curved(strokeType: string, points: Point[], look: Stored): Stored {
  const controlPoints = points.map(([x, y]) => ({ x, y }));
  const [xs, ys] = [0, 1].map((axis) => points.map((point) => point[axis]));
  const middle = (of: number[]) => (Math.min(...of) + Math.max(...of)) / 2;
  return {
    type: 'path',
    lineType: 'curved',
    strokeType,
    originX: 'center',
    originY: 'center',
    left: middle(xs),
    top: middle(ys),
    path: [
      ['M', ...points[0]],
      ['L', ...points[3]],
    ],
    controlPoints,
    endCap: caps,
    fill: null,
    ...look,
  };
}

const textbox = (text: string, left: number, top: number, look: Stored): Stored => ({
  type: 'textbox',
  originX: 'left',
  originY: 'top',
  left,
  top,
  text,
  width: Math.min(200, 15 * text.length),
  fontSize: 20,
  fontFamily: 'sans-serif',
  textAlign: 'center',
  ...look,
});

const black = { stroke: '#000000', strokeWidth: 2 };
const white = { stroke: '#FFFFFF', strokeWidth: 2 };

/** Contains every kind of line, an area, a text, and an enlarged grid under a player. */
function everything(): StoredDrawing {
  const template = templateOf('Football', 'fullPitchV16');
  const piece = (of: Piece, at: Point) => storedPiece(template, of, at);
  const grid = piece(['grid2', 'grid', 140], [240, 350]);
  const size = 120 / Number(grid['width']);
  const players: [string, Point][] = [
    ['dot_red', [100, 560]],
    ['dot_red', [240, 560]],
    ['dot_red', [380, 560]],
    ['dot_blue', [240, 350]],
    ['dot_blue', [140, 200]],
    ['dot_yellow', [240, 60]],
  ];
  return {
    version: '3.6.3',
    objects: [
      ...storedPitch(template),
      {
        ...grid,
        scaleX: size,
        scaleY: size,
        svgOptions: { ...(grid['svgOptions'] as Stored), scalable: true },
      },
      {
        type: 'rect',
        originX: 'left',
        originY: 'top',
        left: 300,
        top: 420,
        width: 110,
        height: 90,
        fill: '#FFFF00',
        stroke: '#000000',
        strokeWidth: 1,
        opacity: 0.4,
      },
      straight('solid', [108, 560], [230, 560], black),
      straight('dashed', [240, 548], [240, 420], black),
      straight('squiggle', [380, 548], [360, 400], black),
      straight('shot', [250, 340], [244, 80], { stroke: '#FF0000', strokeWidth: 3 }),
      curved(
        'solid',
        [
          [100, 548],
          [40, 460],
          [60, 300],
          [134, 210],
        ],
        white,
      ),
      curved(
        'dashed',
        [
          [150, 196],
          [220, 150],
          [300, 150],
          [330, 210],
        ],
        white,
      ),
      curved(
        'squiggle',
        [
          [370, 390],
          [420, 300],
          [380, 200],
          [290, 110],
        ],
        white,
      ),
      ...players.map(([stem, at]) => piece([stem, 'player', 80], at)),
      piece(['s_ball', 'ball', 50], [252, 566]),
      textbox('Overlap', 300, 440, { fill: '#000000' }),
    ],
    background: '#a0d038',
    template: { ...template, isNew: true, actualWidth: 480, actualHeight: 700, canvasScale: 1 },
  };
}

const blank = {
  sport: null,
  name: 'basic300x30016',
  isNew: true,
  actualWidth: 500,
  actualHeight: 500,
  canvasScale: 1,
};

const coloured = (): StoredDrawing => ({
  version: '3.6.3',
  objects: [
    {
      type: 'ellipse',
      originX: 'left',
      originY: 'top',
      left: 130,
      top: 130,
      rx: 120,
      ry: 90,
      width: 240,
      height: 180,
      fill: null,
      ...white,
    },
    straight('dashed', [90, 220], [400, 220], white),
    textbox('Circle of trust', 150, 60, { fill: '#FFFF00' }),
  ],
  background: '#000099',
  template: blank,
});

/** Templates are smaller on phones: 384 by 560 px in place of 480 by 700 px. */
function fromPhone(): StoredDrawing {
  const layout = templateOf('Football', 'fullPitchV16');
  const share = 0.8;
  const template = {
    ...layout,
    canvasWidth: layout.canvasWidth * share,
    canvasHeight: layout.canvasHeight * share,
    pitchScale: layout.pitchScale * share,
    left: layout.left * share,
    top: layout.top * share,
  };
  return {
    version: '3.6.3',
    objects: [
      ...storedPitch(template),
      storedPiece(template, ['dot_red', 'player', 80], [192, 300]),
      storedPiece(template, ['dot_red', 'player', 80], [360, 540]),
      straight('solid', [200, 306], [350, 530], black),
    ],
    template: { ...template, isNew: true, actualWidth: 384, actualHeight: 560, canvasScale: 1 },
  };
}

/** Contains objects in the formats of the first editors. */
function oldForms(): StoredDrawing {
  const template = templateOf('Hockey', 'fullPitchV');
  const { endCap: _caps, ...curve } = curved(
    'solid',
    [
      [120, 480],
      [90, 380],
      [230, 330],
      [240, 220],
    ],
    white,
  );
  const arrowHead = {
    arrowPoint: { x: 162, y: 12 },
    upperArm: { x: 157, y: 26 },
    lowerArm: { x: 167, y: 26 },
  };
  return {
    version: '1.7.22',
    objects: [
      ...storedPitch(template),
      {
        type: 'circle',
        left: 60,
        top: 80,
        radius: 20,
        scaleX: 2,
        scaleY: 1.5,
        fill: '#66C2FF',
        ...black,
        opacity: 0.6,
      },
      {
        type: 'rect',
        left: 220,
        top: 90,
        width: 50,
        height: 60,
        scaleX: 2,
        scaleY: 1,
        fill: null,
        ...black,
      },
      { ...curve, arrowHead },
      // Early drawings name the picture of their equipment only by its address on the old website.
      {
        ...storedPiece(template, ['dot_blue', 'player', 80], [120, 490]),
        paths: '/drills/i/v5/assets/gfx/chalkBoard/objectSVG/dot_blue.svg',
      },
      { type: 'activeSelection', left: 0, top: 0, width: 10, height: 10, objects: [] },
    ],
    template: {
      ...template,
      isNew: false,
      actualWidth: template.canvasWidth,
      actualHeight: template.canvasHeight,
    },
  };
}

const withoutTemplate = (): StoredDrawing => ({
  version: '2.4.6',
  background: '#ffcc63',
  objects: [
    {
      type: 'rect',
      originX: 'left',
      originY: 'top',
      left: 90,
      top: 90,
      width: 300,
      height: 300,
      fill: null,
      ...black,
    },
    straight('solid', [120, 360], [350, 130], black),
    textbox('Centre pass', 160, 40, { fill: '#000000' }),
  ],
});

const drawings = { everything, coloured, fromPhone, oldForms, withoutTemplate };

export type DrawingName = keyof typeof drawings;

export const storedDrawing = (name: DrawingName): StoredDrawing => drawings[name]();

export const CROWDED_SIZE = { actualWidth: 480, actualHeight: 700 };

/**
 * Returns a drawing with `count` players and lines in rows, for measuring the chalkboard's speed.
 */
export function crowdedDrawing(count: number): StoredDrawing {
  const template = templateOf('Football', 'fullPitchV16');
  const objects = Array.from({ length: count }, (_, index) => {
    const [x, y] = [10 + 20 * (index % 23), 10 + 20 * Math.floor(index / 23)];
    return index % 3
      ? storedPiece(template, [index % 2 ? 'dot_red' : 'dot_blue', 'player', 80], [x, y])
      : straight(index % 2 ? 'solid' : 'dashed', [x - 8, y], [x + 8, y], black);
  });
  return {
    version: '3.6.3',
    objects: [...storedPitch(template), ...objects],
    template: { ...template, isNew: true, ...CROWDED_SIZE, canvasScale: 1 },
  };
}
