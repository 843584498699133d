import { inject, Service, signal } from '@angular/core';
import {
  ActiveSelection,
  type FabricObject,
  FabricText,
  IText,
  type TPointerEvent,
  type Transform,
} from 'fabric/es';
import { BehaviorSubject } from 'rxjs';
import { ToastService } from '../../core/toast.service';
import { newUuid } from '../../core/uuid';
import { isArea, isCropArea, keepOnSheet } from '../board/areas';
import { ChalkCanvas, isSelectionOfSeveral } from '../board/chalk-canvas';
import { isPitch } from '../board/chalk-picture';
import { ChalkShapeService } from '../board/chalk-shape.service';
import { LinePath } from '../board/line-path';
import { offsetToSheet } from '../board/picking';
import { arcLength, type XY } from '../board/points';
import type { CanvasTemplate } from '../catalogue/canvas-template';
import type { ChalkTool, ToolInUse, ToolSettings } from '../catalogue/chalk-tool';
import { strokeKindOf } from '../catalogue/line-tools';
import { groupTool } from '../catalogue/tool-sets';
import type { ToolContext, Stroke } from '../tools/drawing-tool';
import { equipment } from '../tools/equipment';
import { drawingToolOf } from '../tools/tool-list';
import { hasNoOutline, lastingSettings, readySettings } from './ready-tool';
import { toolOfObject } from './tool-of-object';

/** An object on the sheet, with the chalkboard's own properties. */
export type ChalkObject = FabricObject & {
  id?: string;
  svgOptions?: ChalkTool;
  wasSelectable?: boolean;
};

const TOLERANCE = { mouse: 2, touch: 8 };
/**
 * People tap again while a picture is still loading. A tap this close to the first (px) places no
 * second picture.
 */
const REPEATED_TAP_PX = 15;
const FREEHAND_CURSOR = 'url(assets/gfx/freeHand.png) 20 22, default';

/**
 * Translates pointer events on the sheet into drawing, placing and selecting. It exists once in the
 * app, so that colours and tool settings are kept between drawings.
 */
@Service()
export class ChalkCanvasService {
  private readonly shapes = inject(ChalkShapeService);
  private readonly toasts = inject(ToastService);

  private sheet: ChalkCanvas | undefined;
  private savedCursor = 'default';
  private readonly toolInUse = signal<ToolInUse | undefined>(undefined);
  /** The last settings of each tool. */
  private readonly lastSettings = new Map<ChalkTool, ToolSettings>();
  private stroke: Stroke | undefined;
  private isMouseDown = false;
  private mouseDownPointer: XY = { x: 0, y: 0 };
  private transforming = false;
  /** Presses whose pictures are still loading. */
  private readonly loadingPresses = new Set<ToolContext>();

  toolSet = '';
  /** The tool that the next press selects if none is chosen. */
  probableTool: ChalkTool | undefined;
  selectedObject: ChalkObject | undefined;
  selectedThickness = 1;
  /** Colour of the next line; never "no colour", because the line would be invisible. */
  strokeColor = '#000000';
  fillColor: string | null | undefined;
  textColor: string | null | undefined;
  sportName = '';

  readonly canPan = signal(false);
  readonly inUse = this.toolInUse.asReadonly();

  private readonly toolChanges = new BehaviorSubject<ToolInUse | undefined>(undefined);
  private readonly presses = new BehaviorSubject<number | undefined>(undefined);
  private readonly doublePresses = new BehaviorSubject<number | undefined>(undefined);
  private readonly additions = new BehaviorSubject<number | undefined>(undefined);
  private readonly selections = new BehaviorSubject<ChalkObject | undefined>(undefined);
  /** Emits the active tool whenever it changes; undefined if there is none. */
  readonly selectedToolSubject = this.toolChanges.asObservable();
  readonly mouseDownSubject = this.presses.asObservable();
  readonly mouseDoubleClickSubject = this.doublePresses.asObservable();
  readonly objectAddedSubject = this.additions.asObservable();
  readonly selectedObjectSubject = this.selections.asObservable();

  get canvas(): ChalkCanvas | undefined {
    return this.sheet;
  }

  set canvas(canvas: ChalkCanvas) {
    if (!(canvas instanceof ChalkCanvas)) return;
    this.sheet = this.shapes.canvas = canvas;
    this.savedCursor = canvas.defaultCursor;
    this.stroke = undefined;
    this.isMouseDown = false;
    this.canPan.set(false);
  }

  /** Releases the sheet when the editor closes. */
  leaveCanvas(): void {
    this.selectedTool = undefined;
    this.selectedObject = undefined;
    this.selectedThickness = 1;
    this.sheet = this.shapes.canvas = undefined;
  }

  initialSetup(isTouchDevice: boolean, template: CanvasTemplate, sportName: string): void {
    this.sportName = sportName;
    this.shapes.isTouchDevice = isTouchDevice;
    this.shapes.canvasTemplate = template;
    const { sheet } = this;
    if (!sheet) return;
    sheet.uniformScaling = true;
    sheet.uniScaleKey = undefined;
    this.setReach();
  }

  /** Adapts to mouse or touch at each press, because a laptop may have both. */
  usePointer(type: string): void {
    const isFinger = type === 'touch';
    if (isFinger === this.shapes.isTouchDevice) return;
    this.shapes.isTouchDevice = isFinger;
    this.setReach();
  }

  private setReach(): void {
    if (!this.sheet) return;
    const inUse = this.toolInUse();
    this.sheet.tapReach = this.tolerance + 1;
    // While placing pictures, a press close to an object must place a new picture instead of
    // selecting.
    const isPlacing = inUse?.origin === 'chosen' && equipment.serves(inUse.tool);
    this.sheet.setTargetFindTolerance(isPlacing ? 0 : this.tolerance);
  }

  private get tolerance(): number {
    return TOLERANCE[this.shapes.isTouchDevice ? 'touch' : 'mouse'];
  }

  get selectedTool(): ChalkTool | undefined {
    return this.toolInUse()?.tool;
  }

  set selectedTool(tool: ChalkTool | undefined) {
    this.transforming = false;
    if (tool && tool.id === this.selectedTool?.id) return;
    this.probableTool = undefined;
    if (this.selectedTool) {
      this.sheet?.discardActiveObject();
      this.discardStroke();
    }
    this.useTool(tool && { tool, settings: {}, origin: 'chosen' });
  }

  /** Activates a tool, whatever is selected. Settings that are not given keep their last value. */
  useTool(inUse: ToolInUse | undefined): void {
    this.toolInUse.set(inUse);
    const { sheet } = this;
    if (sheet) {
      sheet.selection = !inUse;
      sheet.freeDrawing = false;
      this.setCursor(this.savedCursor);
      if (inUse) this.lockObjects();
      else this.makeObjectSelectable();
      this.setReach();
    }
    if (inUse) {
      const given = { ...this.lastSettings.get(inUse.tool), ...inUse.settings };
      this.changeTool(readySettings(inUse.tool, given, this));
      this.prepare(inUse);
    }
    this.toolChanges.next(this.toolInUse());
  }

  /** Changes settings of the active tool and remembers them for its next use. */
  changeTool(settings: ToolSettings): void {
    const inUse = this.toolInUse();
    if (!inUse) return;
    const all = { ...inUse.settings, ...settings };
    this.lastSettings.set(inUse.tool, lastingSettings(all));
    this.toolInUse.set({ ...inUse, settings: all });
  }

  /** Sets the cursor and the drawing mode for a tool. */
  private prepare({ tool, origin }: ToolInUse): void {
    if (tool.svg === undefined && this.toolSet === 'equipment') this.toolSet = '';
    if (tool.classCat === 'freeHand' && !this.selectedObject) {
      if (this.sheet) this.sheet.freeDrawing = true;
      this.setCursor(FREEHAND_CURSOR);
    } else if (tool.cursor && origin === 'chosen') {
      this.setCursor(`url(${tool.cursor}) 10 10, default`);
    }
  }

  private setCursor(cursor: string): void {
    if (!this.sheet || this.sheet.disposed) return;
    this.sheet.defaultCursor = cursor;
    this.sheet.setCursor(cursor);
  }

  /** Makes objects unselectable while a tool is active, so that a press on them draws. */
  private lockObjects(): void {
    for (const object of this.objects) {
      if (!object.selectable) continue;
      object.wasSelectable = true;
      object.selectable = false;
    }
  }

  /** Does the same for an object that undo or redo puts back on the sheet. */
  lockObject(object: ChalkObject): void {
    if (isPitch(object)) return;
    object.wasSelectable = true;
    object.selectable = !this.selectedTool;
  }

  makeObjectSelectable(): void {
    for (const object of this.objects) if (object.wasSelectable) object.selectable = true;
  }

  private get objects(): ChalkObject[] {
    return this.sheet?.getObjects() ?? [];
  }

  mouseDown(point: XY): void {
    this.mouseDownPointer = point;
    this.isMouseDown = true;
    this.presses.next(1);
    if (this.selectedObject || this.sheet?.isMasked) return;
    if (!this.selectedTool && this.probableTool) this.selectedTool = this.probableTool;
    const { context } = this;
    if (!context) return;
    const { tool } = context.inUse;
    if (tool.classCat === 'freeHand' && !context.canvas.freeDrawing) return;
    this.stroke = drawingToolOf(tool)?.begin?.(context);
    context.canvas.live = this.stroke?.live;
  }

  private get context(): ToolContext | undefined {
    const { sheet: canvas, shapes, mouseDownPointer: press } = this;
    const inUse = this.toolInUse();
    if (!canvas || !inUse) return undefined;
    const { tool, settings } = inUse;
    const look = {
      stroke: hasNoOutline(tool, settings) ? null : this.strokeColor,
      strokeWidth: settings.strokeWidth ?? this.selectedThickness,
      opacity: settings.opacity,
      fill: this.fillColor,
      strokeType: strokeKindOf(tool.id),
      endCap: settings.endCap,
    };
    return { canvas, shapes, inUse, look, press };
  }

  mouseMove(points: readonly XY[]): void {
    if (!this.isMouseDown || !this.stroke) return;
    for (const point of points) this.stroke.move(point);
    this.sheet?.renderTop();
  }

  /** Whether the current press scrolls the view. */
  get isPanning(): boolean {
    return this.isMouseDown && this.canPan();
  }

  /** Cancels a press that turned out to be the first finger of a pinch. */
  cancelPress(): void {
    this.isMouseDown = this.transforming = false;
    this.discardStroke();
    this.sheet?.cancelPress();
  }

  mouseUp(): void {
    if (!this.isMouseDown) return;
    this.isMouseDown = false;
    const { stroke, context } = this;
    if (stroke) {
      this.discardStroke();
      const drawn = stroke.finish();
      if (drawn) this.addDrawn(drawn);
      return;
    }
    if (!context || context.inUse.origin === 'selected' || this.selectedObject) return;
    if (this.transforming) this.transforming = false;
    else this.place(context);
  }

  /** Adds a drawn object and selects it; its tool stays active. */
  private addDrawn(object: FabricObject): void {
    this.sheet?.add(object);
    this.sheet?.setActiveObject(object);
  }

  private place(context: ToolContext): void {
    const { canvas, inUse, press } = context;
    const isAwaited = [...this.loadingPresses].some(
      (other) =>
        other.canvas === canvas &&
        other.inUse.tool === inUse.tool &&
        arcLength(other.press, press) * canvas.getZoom() < REPEATED_TAP_PX,
    );
    const placing = isAwaited ? undefined : drawingToolOf(inUse.tool)?.place?.(context);
    if (!placing) return;
    this.loadingPresses.add(context);
    placing
      .then((object) => {
        if (canvas.disposed) return;
        // Beside a finger at the edge, it would be out of view.
        this.objectMoving(object);
        canvas.add(object);
      })
      .catch((error) => {
        console.warn('The picture could not be placed', error);
        if (!canvas.disposed) void this.toasts.presentToast('The picture could not be loaded.');
      })
      .finally(() => this.loadingPresses.delete(context));
  }

  /** Discards the stroke in progress. */
  discardStroke(): void {
    this.stroke = undefined;
    if (!this.sheet?.live) return;
    this.sheet.live = undefined;
    this.sheet.renderTop();
  }

  mouseDoubleClick(): void {
    this.doublePresses.next(1);
  }

  beforeTransform({ target }: Transform): void {
    if (!this.selectedObject || !(target instanceof LinePath)) this.transforming = true;
  }

  /** Copies a text typed on the sheet to the toolbar. */
  textTyped({ text }: FabricText): void {
    this.changeTool({ text });
  }

  /** Shows the angle of an object that is rotated by hand in the toolbar. */
  objectTurned(object: FabricObject): void {
    if (object === this.selectedObject) this.changeTool({ angle: object.angle });
  }

  objectAdded(): void {
    this.additions.next(1);
  }

  /** Keeps the whole export area, and at least a part of any other object, on the sheet. */
  objectMoving(target: FabricObject): void {
    if (!this.sheet) return;
    const { sheetSize } = this.sheet;
    if (isCropArea(target)) {
      keepOnSheet(target, sheetSize);
      return;
    }
    target.setCoords();
    const members = isSelectionOfSeveral(target) ? target.getObjects() : [target];
    const { x, y } = offsetToSheet(members, sheetSize);
    if (!x && !y) return;
    target.set({ left: target.left + x, top: target.top + y });
    target.setCoords();
  }

  objectSelected(object: ChalkObject | undefined, event?: TPointerEvent): void {
    if (this.sheet) this.sheet.freeDrawing = false;
    if (object && !isCropArea(object)) {
      object.cornerSize = this.shapes.cornerSize;
      this.sheet?.makeRoom(object);
      if (object instanceof IText) {
        // On touch devices, text is typed in the toolbar, because the keyboard would cover it on
        // the sheet.
        object.editable = !this.shapes.isTouchDevice;
        // Place Fabric's hidden text field inside the dialog, which would otherwise take back
        // the focus.
        object.hiddenTextareaContainer = this.sheet?.wrapperEl.closest('ion-modal');
      }
    }
    this.setCursor(this.savedCursor);
    this.showSelectedObject(object, !!event);
  }

  showSelectedObject(object: ChalkObject | undefined, fromUser = false, force = false): void {
    if (!object) {
      this.publishSelection(undefined);
      return;
    }
    object.id ??= newUuid();
    const isSelected = this.selectedObject?.id === object.id;
    this.selectedObject = isSelected && !force ? undefined : object;
    // The export area's outline colour must not become the colour of the next line.
    if (this.selectedObject && !isCropArea(object)) this.adoptSettings(object, fromUser);
    this.publishSelection(this.selectedObject);
  }

  /** Adopts an object's colours and activates the tool that draws such objects. */
  private adoptSettings(object: ChalkObject, fromUser: boolean): void {
    if (isSelectionOfSeveral(object)) {
      object.set({ lockScalingX: true, lockScalingY: true, hasControls: false });
      this.useTool({ tool: groupTool, settings: {}, origin: 'chosen' });
      return;
    }
    const { stroke, fill } = object;
    if (typeof stroke === 'string' && stroke) this.strokeColor = stroke;
    const colour = typeof fill === 'string' && fill ? fill : null;
    if (isArea(object)) this.fillColor = colour;
    else if (object instanceof FabricText) this.textColor = colour ?? this.textColor;
    const found = toolOfObject(object, this.sportName);
    if (found) this.useTool({ ...found, origin: fromUser ? 'selected' : 'chosen' });
  }

  private publishSelection(object: ChalkObject | undefined): void {
    this.selectedObject = object;
    this.selections.next(object);
  }

  /** Clears the selection and the active tool, and notifies the subscribers. */
  forgetSelection(): void {
    this.publishSelection(undefined);
    this.selectedTool = undefined;
  }

  /** Selects objects again, with the tool and settings that were active then. */
  selectAgain(objects: readonly FabricObject[], inUse: ToolInUse | undefined): void {
    const { sheet } = this;
    if (!sheet) return;
    const [object, ...others] = objects.filter((each) => sheet.contains(each));
    const canvas = sheet;
    if (others.length) sheet.setActiveObject(new ActiveSelection([object, ...others], { canvas }));
    else if (object) sheet.setActiveObject(object);
    if (inUse !== this.inUse()) this.useTool(inUse);
  }

  /** Clears the selection on the sheet and the active tool. */
  clearSelection(): void {
    this.sheet?.discardActiveObject();
    this.selectedTool = undefined;
    this.selectedObject = undefined;
  }

  /** Switches between drawing and panning. */
  changeMouse(): void {
    const { sheet } = this;
    if (!sheet) return;
    sheet.canPan = !sheet.canPan;
    this.canPan.set(sheet.canPan);
    sheet.selection = !sheet.canPan;
    if (sheet.canPan) sheet.discardActiveObject();
    for (const object of this.objects) {
      object.selectable = !sheet.canPan && !isPitch(object) && !isCropArea(object);
    }
    this.setCursor(sheet.canPan ? 'pointer' : this.savedCursor);
  }
}
