/*
 * A picture moves under a crop box that stands still in the middle of its stage. All lengths are
 * pixels of the screen unless they are said to be the picture's own.
 */

export interface Size {
  width: number;
  height: number;
}

export interface CropView {
  /** 1 is the size at which the picture first fitted its stage. */
  zoom: number;
  /** How far the picture's middle lies from the box's. */
  x: number;
  y: number;
  /** Quarter turns to the right. */
  turns: number;
  /** 1, or -1 when mirrored as seen on the screen. */
  scaleX: 1 | -1;
  scaleY: 1 | -1;
}

export interface CropScene {
  picture: Size;
  stage: Size;
  /** The wanted picture's width by its height. */
  aspectRatio: number;
  /** Whether the box may reach beyond the picture. */
  isFree: boolean;
}

export const START: CropView = { zoom: 1, x: 0, y: 0, turns: 0, scaleX: 1, scaleY: 1 };
const MAX_ZOOM = 10;
const MIN_FREE_ZOOM = 0.1;
/** The part of the picture that the box covers at first. */
const FIRST_AREA = 0.8;

/** Screen pixels for one of the picture's own, at zoom 1. */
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

/** The picture's size on the screen, turned as it is. */
function shownSize(scene: CropScene, { zoom, turns }: CropView): Size {
  const scale = fittedScale(scene) * zoom;
  const { width, height } = scene.picture;
  return turns % 2
    ? { width: height * scale, height: width * scale }
    : { width: width * scale, height: height * scale };
}

/** The nearest view in which the picture fills the box. */
export function constrain(view: CropView, scene: CropScene): CropView {
  if (scene.isFree) {
    return { ...view, zoom: Math.min(MAX_ZOOM, Math.max(MIN_FREE_ZOOM, view.zoom)) };
  }
  const box = cropBox(scene);
  const whole = shownSize(scene, { ...view, zoom: 1 });
  const least = Math.max(box.width / whole.width, box.height / whole.height);
  const zoom = Math.max(least, Math.min(MAX_ZOOM, view.zoom));
  const within = (offset: number, shown: number, needed: number) => {
    const play = Math.max(0, (shown - needed) / 2);
    return Math.max(-play, Math.min(play, offset));
  };
  return {
    ...view,
    zoom,
    x: within(view.x, whole.width * zoom, box.width),
    y: within(view.y, whole.height * zoom, box.height),
  };
}

/** Zooms so that what lies at a point, seen from the box's middle, stays there. */
export function zoomTo(view: CropView, zoom: number, at = { x: 0, y: 0 }): CropView {
  const growth = zoom / view.zoom;
  return {
    ...view,
    zoom,
    x: at.x - (at.x - view.x) * growth,
    y: at.y - (at.y - view.y) * growth,
  };
}

/** Turns the picture about the box's middle, by quarters to the right. */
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

/** From a picture drawn about the origin in its own size, as canvas and stylesheet take it. */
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

/** The picture's place on its stage, seen from the stage's middle. */
export function onStage(view: CropView, scene: CropScene): Matrix {
  return matrix(view, fittedScale(scene) * view.zoom, view.x, view.y);
}

export interface CropPlan extends Size {
  /** The picture's place on a surface of that size. */
  transform: Matrix;
}

/** `output` is the exact size wanted; otherwise the part keeps its own pixels, up to `limit`. */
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
