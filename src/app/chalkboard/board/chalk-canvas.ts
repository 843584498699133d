import {
  ActiveSelection,
  Canvas,
  type FabricObject,
  Point,
  type TPointerEvent,
  util,
} from 'fabric/es';
import type { CanvasTemplate } from '../catalogue/canvas-template';
import { type CropRect, isCropArea } from './areas';
import type { Sheet } from './crop-area';
import { LinePath } from './line-path';
import { paintedBox, pick } from './picking';
import { type Box, boxAround, contains, grown, type XY } from './points';

/** The sheet below and above the objects that are being moved or reshaped. */
interface Layers {
  moved: readonly FabricObject[];
  below: HTMLCanvasElement;
  above: HTMLCanvasElement;
  /** Where the moved objects were painted last. */
  painted: Box;
}

/** Of one canvas; there are up to four of them, and phones have little memory for them. */
const MOST_PIXELS = 8_000_000;

const LOOKS = {
  blue: { borderColor: 'rgba(44, 161, 210,0.75)', cornerColor: 'rgba(44, 161, 210,0.65)' },
  orange: { borderColor: 'rgba(251, 171, 27,0.75)', cornerColor: 'rgba(251, 171, 27,0.65)' },
};

/**
 * The sheet of the chalkboard. It keeps up with a finger however much is drawn: the objects are
 * painted only when one of them changed, and while some are dragged, the others stand still as
 * two bitmaps. Handles and what is being drawn have a canvas of their own above them.
 *
 * After changing objects in code, call `redraw()`.
 */
export class ChalkCanvas extends Canvas {
  /** Outline of the export area. */
  borderColour = 'rgba(0,153,255,0.6)';
  /** The zoom; stored with the drawing. */
  declare canvasScale?: number;
  declare canvasTemplate?: CanvasTemplate;
  /** The width of the screen that the sheet was fitted to; none for a zoom of the coach's own. */
  fittedTo: number | undefined;
  /** The pointer moves the view instead of selecting. */
  canPan = false;
  /** The next press begins a freehand stroke. */
  freeDrawing = false;
  /** Colours of borders and handles. */
  look: keyof typeof LOOKS = 'blue';
  /** Whether all but the export area is dimmed. */
  isMasked = false;
  /** Whether a text of the sheet is being typed: all of it is one step. */
  isTyping = false;

  /** What is being drawn at this moment, painted above the sheet until it is finished. */
  live: FabricObject | undefined;
  private isStale = true;
  private view = '';
  private layers: Layers | undefined;

  /** Paints the objects anew; while some are dragged, only those. */
  redraw(): void {
    if (!this._currentTransform) this.isStale = true;
    this.requestRenderAll();
  }

  override _onObjectAdded(object: FabricObject): void {
    object.objectCaching = false;
    this.isStale = true;
    super._onObjectAdded(object);
  }

  override _onObjectRemoved(object: FabricObject): void {
    this.isStale = true;
    super._onObjectRemoved(object);
  }

  override _onStackOrderChanged(): void {
    this.isStale = true;
    super._onStackOrderChanged();
  }

  override renderAll(): void {
    this.cancelRequestedRender();
    if (this.destroyed) return;
    const view = [...this.viewportTransform, this.width, this.height].join();
    if (view !== this.view) this.isStale = true;
    this.view = view;
    const moved = this._currentTransform?.actionPerformed ? this.getActiveObjects() : [];
    // Several objects are lifted above what lies between them: they go back to their places.
    if (!moved.length && this.layers && this.layers.moved.length > 1) this.isStale = true;
    if (this.isStale) this.layers = undefined;
    else if (moved.length) this.layers ??= this.separate(moved);
    if (this.layers) this.paintMoved(this.layers);
    else if (this.isStale) this.renderCanvas(this.getContext(), this._objects);
    this.isStale = false;
    if (!moved.length) this.layers = undefined;
    this.renderTop();
  }

  /** Paints what stands still, once for a whole movement. */
  private separate(moved: readonly FabricObject[]): Layers {
    const highest = Math.max(...moved.map((object) => this._objects.indexOf(object)));
    const below = this._objects.slice(0, highest).filter((object) => !moved.includes(object));
    return {
      moved,
      below: this.layer(below, true),
      above: this.layer(this._objects.slice(highest + 1), false),
      painted: { left: 0, top: 0, width: this.width, height: this.height },
    };
  }

  private layer(objects: FabricObject[], withBackground: boolean): HTMLCanvasElement {
    const canvas = document.createElement('canvas');
    const { width, height } = this.lowerCanvasEl;
    Object.assign(canvas, { width, height });
    const ctx = canvas.getContext('2d');
    if (!ctx) return canvas;
    const pixels = this.getRetinaScaling();
    ctx.scale(pixels, pixels);
    if (withBackground) this._renderBackground(ctx);
    ctx.transform(...this.viewportTransform);
    this._renderObjects(ctx, objects);
    return canvas;
  }

  /** Repaints only where the moved objects were and are. */
  private paintMoved(layers: Layers): void {
    const now = this.toPixels(boxAround(layers.moved.map(paintedBox)));
    const { left, top, width, height } = boxAround([layers.painted, now]);
    layers.painted = now;
    const ctx = this.getContext();
    ctx.save();
    const base = ctx.getTransform();
    ctx.resetTransform();
    ctx.beginPath();
    ctx.rect(left, top, width, height);
    ctx.clip();
    ctx.drawImage(layers.below, 0, 0);
    ctx.setTransform(base);
    ctx.transform(...this.viewportTransform);
    this._renderObjects(ctx, [...layers.moved]);
    ctx.resetTransform();
    ctx.drawImage(layers.above, 0, 0);
    ctx.restore();
  }

  /** A box of canvas units in whole device pixels: partly covered ones would leave seams. */
  private toPixels(box: Box): Box {
    const pixels = this.getRetinaScaling();
    const [a, , , d, e, f] = this.viewportTransform;
    const { left, top, width, height } = grown(box, 2);
    const x = Math.floor((left * a + e) * pixels);
    const y = Math.floor((top * d + f) * pixels);
    return {
      left: x,
      top: y,
      width: Math.ceil(((left + width) * a + e) * pixels) - x,
      height: Math.ceil(((top + height) * d + f) * pixels) - y,
    };
  }

  /** A mere press leaves no dot. */
  override _drawSelection(ctx: CanvasRenderingContext2D): void {
    const { deltaX = 0, deltaY = 0 } = this._groupSelector ?? {};
    if (deltaX || deltaY) super._drawSelection(ctx);
  }

  /** Browsers show nothing on canvases that are too large: one that is zoomed far in gets coarser. */
  override getRetinaScaling(): number {
    const finest = Math.sqrt(MOST_PIXELS / (this.width * this.height || 1));
    return Math.max(1, Math.min(super.getRetinaScaling(), finest));
  }

  /** In px of the screen. */
  resizeTo(size: Sheet): void {
    // The library asks for the sharpness before it notes the size.
    Object.assign(this, size);
    // Setting a size wipes the sheet, also where it is the same size again.
    this.isStale = true;
    this.setDimensions(size);
  }

  /** The handles go at once. */
  override discardActiveObject(event?: TPointerEvent): this is { _activeObject: undefined } {
    if (this._activeObject instanceof LinePath) this._activeObject.held = undefined;
    const isDiscarded = super.discardActiveObject(event);
    this.requestRenderAll();
    return isDiscarded;
  }

  /** The handles belong to the layer above. */
  override drawControls(): void {}

  override renderTopLayer(ctx: CanvasRenderingContext2D): void {
    super.renderTopLayer(ctx);
    if (this.live) {
      ctx.save();
      ctx.transform(...this.viewportTransform);
      this.live.render(ctx);
      ctx.restore();
    }
    if (this.isMasked) this.paintMask(ctx);
    this._activeObject?._renderControls(ctx, LOOKS[this.look]);
  }

  /** Dims all but the export area. */
  private paintMask(ctx: CanvasRenderingContext2D): void {
    const frame = this.cropArea;
    if (!frame) return;
    const { left, top, width, height } = frame.area;
    const [a, , , d, e, f] = this.viewportTransform;
    ctx.save();
    ctx.fillStyle = 'rgba(0,0,0,0.5)';
    ctx.beginPath();
    ctx.rect(0, 0, this.width, this.height);
    ctx.rect(left * a + e, top * d + f, width * a, height * d);
    ctx.fill('evenodd');
    ctx.restore();
  }

  override findTarget(event: TPointerEvent): ReturnType<Canvas['findTarget']> {
    const moved = this._currentTransform?.target;
    if (!moved) return super.findTarget(event);
    return { target: moved, subTargets: [], currentSubTargets: [] };
  }

  /** A tool in use keeps its pointer over objects too. */
  override _setCursorFromEvent(event: TPointerEvent, target?: FabricObject): void {
    const isHeld = !this._activeObject && !target?.selectable;
    super._setCursorFromEvent(event, isHeld ? undefined : target);
  }

  /** What the border of a selected object encloses. */
  private frameOf(object: FabricObject): Box {
    return grown(paintedBox(object), object.padding / this.getZoom());
  }

  /** Moves the handles of a small object apart, so that a finger still finds the object itself. */
  makeRoom(object: FabricObject): void {
    const { cornerSize, hasBorders } = object;
    const { width, height } = object.getBoundingRect();
    const side = Math.min(width, height) * this.getZoom();
    const room = object.isControlVisible('tl') ? 3 * cornerSize : 1.5 * cornerSize;
    object.padding = hasBorders ? Math.max(0, (room - side) / 2) : 0;
    object.setCoords();
  }

  override searchPossibleTargets(objects: FabricObject[], point: XY) {
    const chosen = this._activeObject;
    const isInFrame = !!chosen && contains(this.frameOf(chosen), point);
    const picked = pick(objects, point, this.targetFindTolerance / this.getZoom());
    const target = picked ?? (isInFrame ? chosen : undefined);
    return { target, container: target, subTargets: [] };
  }

  /** Something is being drawn, moved or reshaped at this moment. */
  get isBusy(): boolean {
    return !!this.live || !!this._currentTransform;
  }

  /** Reads an object as it lies on the sheet; one of several selected ones counts from their middle. */
  onSheet<T>(object: FabricObject, read: () => T): T {
    const { group } = object;
    if (!group) return read();
    const { left, top } = object;
    const place = new Point(left, top).transform(group.calcTransformMatrix());
    object.set({ left: place.x, top: place.y });
    const answer = read();
    object.set({ left, top });
    return answer;
  }

  /** Forgets a press that turned out to be something else; what it moved goes back. */
  dropPress(): void {
    this._groupSelector = null;
    const transform = this._currentTransform;
    if (transform) {
      const { left, top, angle, scaleX, scaleY } = transform.original;
      transform.target.set({ left, top, angle, scaleX, scaleY });
      transform.target.setCoords();
      this.endCurrentTransform();
    }
    this.redraw();
  }

  /** Where a pointer is, in canvas units. */
  toSheet(event: { clientX: number; clientY: number }): Point {
    const { left, top } = this.upperCanvasEl.getBoundingClientRect();
    const at = new Point(event.clientX - left, event.clientY - top);
    return at.transform(util.invertTransform(this.viewportTransform));
  }

  /** Of the sheet in canvas units, whatever the zoom. */
  get sheetSize(): Sheet {
    const zoom = this.canvasScale || 1;
    return { width: this.width / zoom, height: this.height / zoom };
  }

  get cropArea(): CropRect | undefined {
    return this._objects.filter(isCropArea).at(-1);
  }
}

/** Several objects selected together. */
export function isSelectionOfSeveral(object: FabricObject | undefined): object is ActiveSelection {
  return object instanceof ActiveSelection && object.size() > 1;
}
