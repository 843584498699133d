/*
 * A picture moves under a crop box that stays in the middle of the stage. Lengths are screen pixels
 * unless they are said to be the picture's own.
 */

export interface Size {
  width: number;
  height: number;
}

export type Orientation = 'landscape' | 'portrait';

export interface CropView {
  /** At 1, the picture just fits the stage. */
  zoom: number;
  /** Distance of the picture's middle from the box's middle. */
  x: number;
  y: number;
  /** Quarter turns clockwise. */
  turns: number;
  /** -1 when mirrored, as seen on the screen; otherwise 1. */
  scaleX: 1 | -1;
  scaleY: 1 | -1;
}

export interface CropScene {
  picture: Size;
  stage: Size;
  /** Width divided by height of the wanted picture. */
  aspectRatio: number;
  /** Whether the box may reach beyond the picture. */
  isFree: boolean;
}

export const START: CropView = { zoom: 1, x: 0, y: 0, turns: 0, scaleX: 1, scaleY: 1 };
const MAX_ZOOM = 10;
const MIN_FREE_ZOOM = 0.1;
/** Size of the box at zoom 1, as a share of the picture's. */
const FIRST_AREA = 0.8;

/** Returns how many screen pixels show one pixel of the picture at zoom 1. */
export function fittedScale({ picture, stage }: CropScene): number {
  return Math.min(stage.width / picture.width, stage.height / picture.height);
}

export function cropBox(scene: CropScene): Size {
  const scale = FIRST_AREA * fittedScale(scene);
  const width = Math.min(
    scene.picture.width * scale,
    scene.picture.height * scale * scene.aspectRatio,
  );
  return { width, height: width / scene.aspectRatio };
}

/** Returns the picture's size on the screen after its turns. */
function shownSize(scene: CropScene, { zoom, turns }: CropView): Size {
  const scale = fittedScale(scene) * zoom;
  const { width, height } = scene.picture;
  return turns % 2
    ? { width: height * scale, height: width * scale }
    : { width: width * scale, height: height * scale };
}

/**
 * Returns the nearest offset at which a picture of the size `shown` still covers the size `needed`;
 * 0 if it is too small.
 */
export function within(offset: number, shown: number, needed: number): number {
  const play = Math.max(0, (shown - needed) / 2);
  return Math.max(-play, Math.min(play, offset));
}

/** Returns the nearest allowed view: the picture has to fill the box, unless `isFree` is set. */
export function constrain(view: CropView, scene: CropScene): CropView {
  if (scene.isFree) {
    return { ...view, zoom: Math.min(MAX_ZOOM, Math.max(MIN_FREE_ZOOM, view.zoom)) };
  }
  const box = cropBox(scene);
  const whole = shownSize(scene, { ...view, zoom: 1 });
  const least = Math.max(box.width / whole.width, box.height / whole.height);
  const zoom = Math.max(least, Math.min(MAX_ZOOM, view.zoom));
  return {
    ...view,
    zoom,
    x: within(view.x, whole.width * zoom, box.width),
    y: within(view.y, whole.height * zoom, box.height),
  };
}

/** Zooms while the point `at` stays in place; it is measured from the box's middle. */
export function zoomTo(view: CropView, zoom: number, at = { x: 0, y: 0 }): CropView {
  const growth = zoom / view.zoom;
  return {
    ...view,
    zoom,
    x: at.x - (at.x - view.x) * growth,
    y: at.y - (at.y - view.y) * growth,
  };
}

/** Turns the picture by a quarter around the box's middle; 1 is clockwise. */
export function turn(view: CropView, quarters: 1 | -1): CropView {
  return {
    ...view,
    turns: (view.turns + quarters + 4) % 4,
    x: -view.y * quarters,
    y: view.x * quarters,
    scaleX: view.scaleY,
    scaleY: view.scaleX,
  };
}

export function mirror(view: CropView, axis: 'x' | 'y'): CropView {
  return axis === 'x'
    ? { ...view, x: -view.x, scaleX: -view.scaleX as 1 | -1 }
    : { ...view, y: -view.y, scaleY: -view.scaleY as 1 | -1 };
}

/** Transform of a picture whose middle is at the origin, as canvas and CSS take it. */
export type Matrix = [a: number, b: number, c: number, d: number, e: number, f: number];

function matrix(view: CropView, scale: number, x: number, y: number): Matrix {
  const [cos, sin] = [
    [1, 0],
    [0, 1],
    [-1, 0],
    [0, -1],
  ][view.turns];
  return [
    scale * cos * view.scaleX,
    scale * sin * view.scaleY,
    -scale * sin * view.scaleX,
    scale * cos * view.scaleY,
    x,
    y,
  ];
}

/** Returns the picture's transform on the stage, from the stage's middle. */
export function onStage(view: CropView, scene: CropScene): Matrix {
  return matrix(view, fittedScale(scene) * view.zoom, view.x, view.y);
}

export interface CropPlan extends Size {
  /** Transform that draws the picture on a canvas of this size. */
  transform: Matrix;
}

/**
 * Plans how to draw the part in the box. `output` is an exact size; without it the part keeps its
 * own pixels, up to `limit` on each side.
 */
export function planCrop(
  view: CropView,
  scene: CropScene,
  { output, limit = Infinity }: { output?: Size; limit?: number },
): CropPlan {
  const box = cropBox(scene);
  const shownScale = fittedScale(scene) * view.zoom;
  const own = { width: box.width / shownScale, height: box.height / shownScale };
  const shrink = Math.min(1, limit / own.width, limit / own.height);
  const width = Math.max(1, Math.round(output?.width ?? own.width * shrink));
  const height = Math.max(1, Math.round(output?.height ?? own.height * shrink));
  const growth = width / box.width;
  const [x, y] = [width / 2 + view.x * growth, height / 2 + view.y * growth];
  return { width, height, transform: matrix(view, shownScale * growth, x, y) };
}
