import {
  ActiveSelection,
  Canvas,
  config,
  type FabricObject,
  Point,
  type TPointerEvent,
  type Transform,
  util,
} from 'fabric/es';
import type { CanvasTemplate } from '../catalogue/canvas-template';
import { type CropRect, isCropArea } from './areas';
import type { Sheet } from './crop-area';
import { LinePath } from './line-path';
import { paintedBox, pick } from './picking';
import { forgetBitmaps } from './pictures';
import { arcLength, type Box, boxAround, contains, grown, type XY } from './points';

/** Bitmaps of the objects below and above those that are being moved or reshaped. */
interface Layers {
  moved: readonly FabricObject[];
  below: HTMLCanvasElement;
  above: HTMLCanvasElement;
  /** Where the moved objects were last painted, in device pixels. */
  painted: Box;
}

/** Limit for one canvas. Up to four exist at a time, and phones have little memory for them. */
export const MOST_PIXELS = 8_000_000;

const LOOKS = {
  blue: {
    borderColor: 'rgba(44, 161, 210,0.75)',
    cornerColor: 'rgba(44, 161, 210,0.65)',
    cornerStrokeColor: '#fff',
  },
  orange: {
    borderColor: 'rgba(251, 171, 27,0.75)',
    cornerColor: 'rgba(251, 171, 27,0.65)',
    cornerStrokeColor: '#fff',
  },
};

/**
 * The chalkboard's canvas. To stay fast with many objects, it repaints them only when one has
 * changed. While some are dragged, all others are shown as two bitmaps. Handles and the stroke in
 * progress are painted on a separate canvas on top.
 *
 * After changing objects in code, call `redraw()`.
 */
export class ChalkCanvas extends Canvas {
  /** Outline of the export area. */
  borderColour = 'rgba(0,153,255,0.6)';
  /** The zoom; stored with the drawing. */
  declare canvasScale?: number;
  declare canvasTemplate?: CanvasTemplate;
  /** Size of the view that the zoom was fitted to, in px; undefined if the user chose the zoom. */
  fittedTo: Sheet | undefined;
  /** Whether dragging scrolls the view instead of selecting objects. */
  canPan = false;
  /** Whether the next press begins a freehand stroke. */
  freeDrawing = false;
  /** Colours of borders and handles. */
  look: keyof typeof LOOKS = 'blue';
  /** Whether the export area is edited: it alone can be selected, and everything else is dimmed. */
  isMasked = false;
  /** Whether a text is being typed on the sheet. Undo treats all of the typing as one step. */
  isTyping = false;

  /** A pressed pointer that moves less than this (px) has tapped, because hands shake. */
  tapReach = 3;
  /** The element in which the sheet scrolls. */
  scroller: HTMLElement | undefined;

  /** The object being drawn, painted on the top canvas until it is finished. */
  live: FabricObject | undefined;
  private isStale = true;
  private view = '';
  private layers: Layers | undefined;

  /** Repaints all objects; during a drag, only the dragged ones. */
  redraw(): void {
    if (!this._currentTransform) this.isStale = true;
    this.requestRenderAll();
  }

  /** Repaints everything at once, even if nothing has changed. */
  repaint(): void {
    forgetBitmaps();
    this.isStale = true;
    this.renderAll();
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
    const { width, height } = this;
    // The page was zoomed, or its window has moved to another screen.
    if (config.devicePixelRatio !== devicePixelRatio) this.resizeTo({ width, height });
    const view = [...this.viewportTransform, width, height].join();
    if (view !== this.view) this.isStale = true;
    this.view = view;
    const moved = this._currentTransform?.actionPerformed ? this.getActiveObjects() : [];
    // Several moved objects are painted on top of the others during the drag. Repaint everything
    // afterwards to restore the stacking order.
    if (!moved.length && this.layers && this.layers.moved.length > 1) this.isStale = true;
    if (this.isStale) this.layers = undefined;
    else if (moved.length) this.layers ??= this.paintLayers(moved);
    if (this.layers) this.paintMoved(this.layers);
    else if (this.isStale) this.renderCanvas(this.getContext(), this._objects);
    this.isStale = false;
    if (!moved.length) this.layers = undefined;
    this.renderTop();
  }

  /** Paints the objects that don't move into two bitmaps, once for each drag. */
  private paintLayers(moved: readonly FabricObject[]): Layers {
    const { width, height } = this.lowerCanvasEl;
    const highest = Math.max(...moved.map((object) => this._objects.indexOf(object)));
    const below = this._objects.slice(0, highest).filter((object) => !moved.includes(object));
    return {
      moved,
      below: this.layer(below, true),
      above: this.layer(this._objects.slice(highest + 1), false),
      painted: { left: 0, top: 0, width, height },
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

  /** Repaints only where the moved objects were and are now. */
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

  /**
   * Converts a box from canvas units to whole device pixels, because partly covered pixels would
   * leave seams.
   */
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

  /** Skips the selection rectangle of a press without a drag, which would leave a dot. */
  override _drawSelection(ctx: CanvasRenderingContext2D): void {
    const { deltaX = 0, deltaY = 0 } = this._groupSelector ?? {};
    if ((deltaX || deltaY) && !this.isMasked) super._drawSelection(ctx);
  }

  /** Selects nothing by a rectangle while the export area is edited. */
  override handleSelection(event: TPointerEvent): boolean {
    return !this.isMasked && super.handleSelection(event);
  }

  /**
   * Lowers the resolution when zoomed far in, because browsers show nothing on a canvas that is too
   * large.
   */
  override getRetinaScaling(): number {
    const finest = Math.sqrt(MOST_PIXELS / (this.width * this.height || 1));
    return Math.max(1, Math.min(super.getRetinaScaling(), finest));
  }

  /** Sets the size in screen px. */
  resizeTo(size: Sheet): void {
    config.devicePixelRatio = devicePixelRatio;
    // `setDimensions` reads the resolution, which depends on the size, before it stores the size.
    Object.assign(this, size);
    // Setting the size clears the canvas, even if the size is the same.
    this.isStale = true;
    this.setDimensions(size);
  }

  /** Repaints at once, so that the handles disappear. */
  override discardActiveObject(event?: TPointerEvent): this is { _activeObject: undefined } {
    if (this._activeObject instanceof LinePath) this._activeObject.activeGrip = undefined;
    const isDiscarded = super.discardActiveObject(event);
    this.requestRenderAll();
    return isDiscarded;
  }

  /** Does nothing: handles are painted by `renderTopLayer`. */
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

  /** Dims everything outside the export area. */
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

  /** Keeps the tool's cursor while the pointer is over an object that can't be selected. */
  override _setCursorFromEvent(event: TPointerEvent, target?: FabricObject): void {
    const keepsToolCursor = !this._activeObject && !target?.selectable;
    super._setCursorFromEvent(event, keepsToolCursor ? undefined : target);
  }

  /** Returns the box inside the border of a selected object. */
  private frameOf(object: FabricObject): Box {
    return grown(paintedBox(object), object.padding / this.getZoom());
  }

  /**
   * Moves the handles of a small object apart, so that a finger can still touch the object itself.
   */
  makeRoom(object: FabricObject): void {
    const { cornerSize, hasBorders } = object;
    const { width, height } = object.getBoundingRect();
    const side = Math.min(width, height) * this.getZoom();
    const room = object.isControlVisible('tl') ? 3 * cornerSize : 1.5 * cornerSize;
    object.padding = hasBorders ? Math.max(0, (room - side) / 2) : 0;
    object.setCoords();
  }

  override searchPossibleTargets(all: FabricObject[], point: XY) {
    const objects = this.isMasked ? all.filter(isCropArea) : all;
    const chosen = this._activeObject;
    const isInFrame = !!chosen && contains(this.frameOf(chosen), point);
    const picked = pick(objects, point, this.targetFindTolerance / this.getZoom());
    const target = picked ?? (isInFrame ? chosen : undefined);
    return { target, container: target, subTargets: [] };
  }

  /** Whether a pointer that was pressed and released at these points has only tapped. */
  isTap(press: XY, end: XY): boolean {
    return arcLength(press, end) * this.getZoom() < this.tapReach;
  }

  /** Ignores the small movements of a shaking finger before it moves or reshapes an object. */
  override _performTransformAction(
    event: TPointerEvent,
    transform: Transform,
    pointer: Point,
  ): void {
    const { actionPerformed, ex: x, ey: y } = transform;
    if (actionPerformed || !this.isTap({ x, y }, pointer))
      super._performTransformAction(event, transform, pointer);
  }

  /** Whether an object is being drawn, moved or reshaped. */
  get isBusy(): boolean {
    return !!this.live || !!this._currentTransform;
  }

  /**
   * Calls `read` while the object has its position on the sheet. Objects selected together
   * otherwise count their position from the middle of the selection.
   */
  onSheet<T>(object: FabricObject, read: () => T): T {
    const { group } = object;
    if (!group) return read();
    const { left, top } = object;
    const point = new Point(left, top).transform(group.calcTransformMatrix());
    object.set({ left: point.x, top: point.y });
    const answer = read();
    object.set({ left, top });
    return answer;
  }

  /** Cancels the current press, and moves the pressed object back. */
  cancelPress(): void {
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

  /** Converts a pointer position to canvas units. */
  toSheet(event: { clientX: number; clientY: number }): Point {
    const { left, top } = this.upperCanvasEl.getBoundingClientRect();
    const at = new Point(event.clientX - left, event.clientY - top);
    return at.transform(util.invertTransform(this.viewportTransform));
  }

  /** The middle of the part of the sheet that is scrolled into view, in canvas units. */
  get middleInView(): XY {
    const sheet = this.upperCanvasEl.getBoundingClientRect();
    const view = this.scroller?.getBoundingClientRect() ?? sheet;
    const left = Math.max(sheet.left, view.left);
    const top = Math.max(sheet.top, view.top);
    const right = Math.min(sheet.right, view.right);
    const bottom = Math.min(sheet.bottom, view.bottom);
    return this.toSheet({ clientX: (left + right) / 2, clientY: (top + bottom) / 2 });
  }

  /** Size of the sheet in canvas units, independent of the zoom. */
  get sheetSize(): Sheet {
    const zoom = this.canvasScale || 1;
    return { width: this.width / zoom, height: this.height / zoom };
  }

  get cropArea(): CropRect | undefined {
    return this._objects.filter(isCropArea).at(-1);
  }
}

export function isSelectionOfSeveral(object: FabricObject | undefined): object is ActiveSelection {
  return object instanceof ActiveSelection && object.size() > 1;
}
