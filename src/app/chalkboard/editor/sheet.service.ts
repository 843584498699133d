import { inject, Injectable, signal } from '@angular/core';
import {
  type BasicTransformEvent,
  type FabricObject,
  type Point,
  type TPointerEvent,
} from 'fabric/es';
import { ToastService } from '../../core/toast.service';
import { isNarrow } from '../../ui/screen-width';
import { isArea, resizeArea } from '../board/areas';
import { ChalkCanvas, MOST_PIXELS } from '../board/chalk-canvas';
import { ChalkPicture, isPitch } from '../board/chalk-picture';
import { ChalkShapeService } from '../board/chalk-shape.service';
import type { Sheet } from '../board/crop-area';
import { type DrawingDocument, objectsOf } from '../board/drawing-document';
import type { XY } from '../board/points';
import { convertToRgbA } from '../board/surround-colour';
import type { CanvasTemplate } from '../catalogue/canvas-template';
import { CanvasTemplateService } from '../catalogue/canvas-template.service';
import { sportKey } from '../catalogue/sport-key';
import { ChalkCanvasService } from './chalk-canvas.service';
import { ExportArea } from './export-area';
import { addFieldToCanvas, changeCanvasBackground, keepPitchLowest } from './ground';
import { restoreOrRemove } from './object-edits.service';

/** The drawing and its sport. */
export interface SheetPlan {
  document: DrawingDocument;
  sportCodeId: number;
  sportName: string;
}

const ZOOM_STEP = 1.1;
/** Largest zoom at which a large screen shows a sheet automatically. */
const MOST_ENLARGED = 2;
/** Size of the sheet on phones, relative to the template. */
const PHONE_SHARE = 0.8;

/** Sets up the sheet of the open drawing, passes its pointer events to the tools, and zooms. */
@Injectable()
export class SheetService {
  private readonly controller = inject(ChalkCanvasService);
  private readonly shapes = inject(ChalkShapeService);
  private readonly templates = inject(CanvasTemplateService);
  private readonly toasts = inject(ToastService);

  readonly isTouchDevice = navigator.maxTouchPoints > 0 || 'ontouchstart' in window;
  readonly madeChanges = signal(false);
  /** Colour around the sheet. */
  readonly surround = signal('#ebebef');
  readonly exportArea = signal<ExportArea | undefined>(undefined);

  canvas!: ChalkCanvas;
  /** The element in which the sheet scrolls. */
  private view!: HTMLElement;
  /** The last press, counted from the start of the scrolled area. */
  private pressed: XY = { x: 0, y: 0 };
  template: CanvasTemplate | undefined;
  /** The zoom that the user had chosen when the drawing was saved. */
  private chosenZoom: number | undefined;
  /** Size of the sheet at zoom 1. */
  private ownSize: Sheet = { width: 0, height: 0 };

  async layOut(element: HTMLCanvasElement, view: HTMLElement, plan: SheetPlan): Promise<void> {
    this.view = view;
    const { document, sportCodeId, sportName } = plan;
    const colour = this.templates.getBGColourFromSportCodeId(sportCodeId);
    const canvas = this.newCanvas(element, sportCodeId);
    canvas.scroller = view;
    this.canvas = this.controller.canvas = canvas;
    this.template = this.findTemplate(sportName, document.template?.name);
    if (this.template) {
      this.controller.initialSetup(this.isTouchDevice, this.template, sportName);
      this.setSize(document, this.template);
    } else {
      void this.toasts.presentToast('Error matching template');
    }
    this.exportArea.set(new ExportArea(canvas, this.pitchZone()));
    changeCanvasBackground(canvas, colour);
    if (this.template && !document.objects) await this.layPitch(this.template);
    await this.drawFromJSON(document);
    // The user may have closed the editor meanwhile.
    if (this.template && !canvas.disposed) this.listen(canvas);
  }

  private newCanvas(element: HTMLCanvasElement, sportCodeId: number): ChalkCanvas {
    const canvas = new ChalkCanvas(element, {
      selectionColor: sportCodeId === 1002 ? 'rgba(251, 171, 27,0.75)' : 'rgba(44, 161, 210,0.75)',
      preserveObjectStacking: true,
      enablePointerEvents: true,
      // With touch scrolling allowed, fast strokes would begin a little late.
      allowTouchScrolling: false,
      fireRightClick: false,
      fireMiddleClick: false,
    });
    // Otherwise the browser takes a quick stroke for a scroll gesture and ignores the next tap.
    canvas.upperCanvasEl.addEventListener('touchmove', (event) => event.preventDefault(), {
      passive: false,
    });
    return canvas;
  }

  private findTemplate(sportName: string, name?: string): CanvasTemplate | undefined {
    const key = sportKey(sportName);
    const found = this.templates.getCanvasTemplates(key, name, this.isTouchDevice);
    if (Array.isArray(found)) return undefined;
    if (isNarrow()) {
      found.canvasHeight *= PHONE_SHARE;
      found.canvasWidth *= PHONE_SHARE;
      found.pitchScale *= PHONE_SHARE;
      found.left *= PHONE_SHARE;
      found.top *= PHONE_SHARE;
    }
    return found;
  }

  /** Sets size and zoom: those of a stored drawing, or the template's. */
  private setSize({ template: stored }: DrawingDocument, template: CanvasTemplate): void {
    const { canvas } = this;
    canvas.canvasTemplate = template;
    canvas.canvasScale = (stored?.actualWidth && stored.canvasScale) || 1;
    const width = stored?.actualWidth ?? template.canvasWidth;
    const height = stored?.actualHeight ?? template.canvasHeight;
    this.ownSize = { width: width / canvas.canvasScale, height: height / canvas.canvasScale };
    this.chosenZoom = canvas.canvasScale === 1 ? undefined : canvas.canvasScale;
    this.zoomTo(canvas.canvasScale);
  }

  private async layPitch(template: CanvasTemplate): Promise<void> {
    const lay = () => addFieldToCanvas(this.canvas, template);
    try {
      await lay().catch(lay);
    } catch (error) {
      console.warn('The pitch did not load', error);
      void this.toasts.presentToast('The pitch could not be loaded.');
    }
  }

  private pitchZone() {
    if (!this.template?.backgroundId) return undefined;
    const { canvasWidth, canvasHeight, drawingScale } = this.template;
    const minWidth = canvasWidth / drawingScale;
    return { aspectRatio: canvasWidth / canvasHeight, exportWidth: minWidth * 2, minWidth };
  }

  /** Adds the objects of a stored drawing to the sheet. */
  async drawFromJSON(document: DrawingDocument): Promise<void> {
    const { canvas } = this;
    const objects = await objectsOf(document, this.shapes);
    canvas.add(...objects);
    keepPitchLowest(canvas);
    this.exportArea()?.startEditing();
    if (document.background) changeCanvasBackground(canvas, document.background);
    this.surround.set(convertToRgbA(String(canvas.backgroundColor), 0.9));
    // Equipment is drawn with the current catalogue pictures, so the saved preview may be outdated.
    // Offer to save.
    this.madeChanges.set(objects.some((item) => item instanceof ChalkPicture && !isPitch(item)));
  }

  changeColour(colour: string): void {
    changeCanvasBackground(this.canvas, colour);
    this.surround.set(convertToRgbA(colour, 0.5));
    this.madeChanges.set(true);
  }

  private listen(canvas: ChalkCanvas): void {
    const { controller } = this;
    const changed = () => this.madeChanges.set(true);
    const selected = ({ e }: { e?: TPointerEvent }) => {
      controller.objectSelected(canvas.getActiveObject(), e);
      changed();
    };
    // Must run before the canvas looks for the pressed object, because the tolerance differs for
    // fingers.
    const usePointer = (event: PointerEvent) => controller.usePointer(event.pointerType);
    canvas.wrapperEl.addEventListener('pointerdown', usePointer, { capture: true });
    let textBefore = '';
    canvas.on({
      'mouse:down': ({ e, scenePoint }) => {
        this.rememberPress(e as PointerEvent);
        controller.mouseDown(scenePoint);
        e.stopPropagation();
      },
      'mouse:dblclick': () => controller.mouseDoubleClick(),
      'before:transform': ({ transform }) => controller.beforeTransform(transform),
      'mouse:move': ({ e }) => {
        if (controller.isPanning) this.scrollWith(e as PointerEvent);
        else controller.mouseMove(this.pointsOf(e));
      },
      'mouse:up': () => controller.mouseUp(),
      'selection:created': selected,
      'selection:updated': selected,
      'selection:cleared': () => controller.clearSelection(),
      'object:moving': ({ target }) => {
        controller.objectMoving(target);
        changed();
      },
      'object:rotating': ({ target }) => controller.objectTurned(target),
      'object:added': () => {
        controller.objectAdded();
        changed();
      },
      'object:scaling': (event) => {
        this.onObjectScaling(event);
        changed();
      },
      'object:modified': changed,
      'text:editing:entered': ({ target }) => {
        textBefore = target.text;
        canvas.isTyping = true;
      },
      'text:changed': ({ target }) => {
        controller.textTyped(target);
        changed();
        canvas.redraw();
      },
      'text:editing:exited': ({ target }) => {
        canvas.isTyping = false;
        restoreOrRemove(target, textBefore);
        canvas.redraw();
      },
    });
  }

  private rememberPress({ clientX, clientY }: PointerEvent): void {
    const { scrollLeft, scrollTop } = this.view;
    this.pressed = { x: scrollLeft + clientX, y: scrollTop + clientY };
  }

  /** Scrolls the view so that the pressed point stays under the pointer. */
  private scrollWith({ clientX, clientY }: PointerEvent): void {
    const [left, top] = [this.pressed.x - clientX, this.pressed.y - clientY];
    this.view.scrollTo({ left, top, behavior: 'instant' });
  }

  /** Returns all pointer positions since the last event, so that fast strokes stay smooth. */
  private pointsOf(event: TPointerEvent): Point[] {
    const passed = (event as PointerEvent).getCoalescedEvents?.() ?? [];
    return (passed.length ? passed : [event as PointerEvent]).map((each) =>
      this.canvas.toSheet(each),
    );
  }

  private onObjectScaling({ target, transform }: BasicTransformEvent & { target: FabricObject }) {
    if (isArea(target)) resizeArea(target, transform);
    else this.controller.objectMoving(target);
  }

  zoomIn(): void {
    this.zoomBy(ZOOM_STEP);
  }

  zoomOut(): void {
    this.zoomBy(1 / ZOOM_STEP);
  }

  private get isPhone(): boolean {
    return isNarrow() || innerHeight < 500;
  }

  /**
   * Zooms so that the whole sheet is visible. Large screens keep a smaller zoom that the user chose.
   */
  fit(): void {
    const { canvas, ownSize, view } = this;
    if (!canvas || !view.clientWidth) return;
    const { paddingTop, paddingBottom } = getComputedStyle(view);
    const padding = this.isPhone ? 0 : parseFloat(paddingTop) + parseFloat(paddingBottom);
    const height = view.clientHeight - padding;
    const room = Math.min(view.clientWidth / ownSize.width, height / ownSize.height);
    if (this.chosenZoom && !this.isPhone && this.chosenZoom <= room) {
      this.zoomTo(this.chosenZoom);
      return;
    }
    this.zoomTo(Math.min(this.isPhone ? 1 : MOST_ENLARGED, room));
    canvas.fittedTo = { width: view.clientWidth, height: view.clientHeight };
  }

  /**
   * Whether the sheet must be fitted again, as when a phone is rotated. Its keyboard makes the view
   * lower for a while, which is ignored; but it may still have been open when the sheet was fitted.
   */
  get isOutgrown(): boolean {
    const fittedTo = this.canvas?.fittedTo;
    if (!fittedTo) return false;
    const { clientWidth, clientHeight } = this.view;
    return clientWidth !== fittedTo.width || clientHeight > fittedTo.height;
  }

  /** Zooms around a point of the window, or around the middle of the visible area. */
  zoomBy(growth: number, about?: { clientX: number; clientY: number }): void {
    const { canvas, view } = this;
    const { left, top, width, height } = view.getBoundingClientRect();
    const fixed = about ?? { clientX: left + width / 2, clientY: top + height / 2 };
    const point = canvas.toSheet(fixed);
    this.zoomTo((canvas.canvasScale || 1) * growth);
    const moved = canvas.toSheet(fixed).subtract(point).scalarMultiply(canvas.getZoom());
    view.scrollBy({ left: -moved.x, top: -moved.y, behavior: 'instant' });
  }

  /** Resets the zoom to 1; on phones, fits the whole sheet. */
  zoomFix(): void {
    this.canvas.setViewportTransform([1, 0, 0, 1, 0, 0]);
    this.zoomTo(1);
    if (this.isPhone) this.fit();
  }

  private zoomTo(wanted: number): void {
    const { canvas, ownSize } = this;
    const largest = Math.sqrt(MOST_PIXELS / (ownSize.width * ownSize.height));
    const scale = Math.min(wanted, largest);
    canvas.canvasScale = scale;
    canvas.fittedTo = undefined;
    canvas.resizeTo({ width: ownSize.width * scale, height: ownSize.height * scale });
    canvas.setZoom(scale);
  }
}
