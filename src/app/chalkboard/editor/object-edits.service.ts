import { inject, Service } from '@angular/core';
import { type ActiveSelection, type FabricObject, FabricText, Point, Textbox } from 'fabric/es';
import { newUuid } from '../../core/uuid';
import { announce } from '../../ui/announce';
import { isCropArea } from '../board/areas';
import { type ChalkCanvas, isSelectionOfSeveral } from '../board/chalk-canvas';
import { ChalkShapeService } from '../board/chalk-shape.service';
import { endCapOf } from '../board/end-caps';
import { LinePath } from '../board/line-path';
import type { StrokeKind } from '../board/lines';
import type { XY } from '../board/points';
import { ChalkCanvasService, type ChalkObject } from './chalk-canvas.service';
import { isDrawn } from './export-area';
import { keepPitchLowest } from './ground';
import { nameOfObject } from './object-name';
import { toolOfObject } from './tool-of-object';

export type Order = 'bringToFront' | 'bringForward' | 'sendBackward' | 'sendToBack';

export interface Ordering {
  canGoForward: boolean;
  canGoBack: boolean;
}

/** Changes the selected object. Colours and thickness also apply to the next one drawn. */
@Service()
export class ObjectEditsService {
  private readonly controller = inject(ChalkCanvasService);
  private readonly shapes = inject(ChalkShapeService);
  private typed: FabricText | undefined;
  /** The text being typed, if it is new. */
  private newText: FabricText | undefined;

  setLineType(kind: StrokeKind): void {
    const line = this.controller.selectedObject;
    if (!(line instanceof LinePath)) return;
    line.strokeType = kind;
    this.rebuild(line);
    const found = toolOfObject(line, this.controller.sportName);
    if (found) this.controller.useTool({ ...found, origin: 'selected' });
  }

  setEndCap(choice: string): void {
    const line = this.controller.selectedObject;
    if (!(line instanceof LinePath)) return;
    line.endCap = endCapOf(choice);
    this.rebuild(line);
  }

  private rebuild(line: LinePath): void {
    this.shapes.redrawLine(line);
    this.controller.canvas?.redraw();
  }

  setColor(colour: string | null, isStroke: boolean): void {
    const { controller } = this;
    const isText =
      controller.selectedObject instanceof FabricText ||
      controller.selectedTool?.classCat === 'text';
    if (isStroke) controller.strokeColor = colour ?? controller.strokeColor;
    else if (isText) controller.textColor = colour;
    else controller.fillColor = colour;
    this.change(isStroke ? { stroke: colour } : { fill: colour });
  }

  setBrushWidth(width: number | undefined): void {
    this.controller.selectedThickness = width || 1;
    this.change({ strokeWidth: width || 1 });
  }

  setOpacity(opacity: number): void {
    this.change({ opacity });
  }

  setDirection(angle: number): void {
    this.change({ angle });
  }

  private change(properties: Partial<FabricObject>): void {
    const object = this.controller.selectedObject;
    if (!object) return;
    object.set(properties);
    object.setCoords();
    this.controller.canvas?.redraw();
  }

  setOrder(order: Order): void {
    const { canvas: sheet, selectedObject: object } = this.controller;
    if (!sheet || !object) return;
    if (order === 'bringToFront') sheet.bringObjectToFront(object);
    if (order === 'sendToBack') sheet.sendObjectToBack(object);
    if (order === 'bringForward' || order === 'sendBackward') {
      const seen = this.seenObjects;
      const next = seen[seen.indexOf(object) + (order === 'bringForward' ? 1 : -1)];
      if (next) sheet.moveObjectTo(object, sheet.getObjects().indexOf(next));
    }
    keepPitchLowest(sheet);
    sheet.redraw();
  }

  /** The drawn objects, lowest first. Hidden ones, such as the export area, may lie between them. */
  private get seenObjects(): FabricObject[] {
    const objects = this.controller.canvas?.getObjects() ?? [];
    return objects.filter((object) => isDrawn(object) && object.visible);
  }

  getOrdering(object = this.controller.selectedObject): Ordering | undefined {
    if (!object) return undefined;
    const objects = this.seenObjects;
    const index = objects.indexOf(object);
    return { canGoForward: index < objects.length - 1, canGoBack: index > 0 };
  }

  /**
   * Aligns the centres of the selected objects, in a column ("vertical") or a row ("horizontal").
   */
  alignGroup(direction: 'vertical' | 'horizontal'): void {
    const selection = this.controller.selectedObject;
    if (!isSelectionOfSeveral(selection)) return;
    for (const member of (selection as ActiveSelection).getObjects()) {
      const { x, y } = member.getRelativeCenterPoint();
      const center = direction === 'vertical' ? new Point(0, y) : new Point(x, 0);
      member.setPositionByOrigin(center, 'center', 'center');
    }
    selection.triggerLayout();
    selection.setCoords();
    this.controller.canvas?.redraw();
  }

  async duplicateSeletion(): Promise<void> {
    const { canvas: sheet, selectedObject: object } = this.controller;
    if (!sheet || !object || isSelectionOfSeveral(object)) return;
    const copy: ChalkObject = await object.clone();
    copy.set({ left: object.left + 10, top: object.top + 10, evented: true, selectable: true });
    copy.id = newUuid();
    this.shapes.finish(copy);
    this.controller.objectMoving(copy);
    sheet.discardActiveObject();
    // Nobody would see a copy that lies exactly on another one, as in the corner of the sheet.
    const isHidden = ({ left, top }: FabricObject) =>
      Math.abs(left - copy.left) < 1 && Math.abs(top - copy.top) < 1;
    while (sheet.getObjects().some(isHidden)) copy.set({ left: copy.left - 10 });
    copy.setCoords();
    sheet.add(copy);
    sheet.setActiveObject(copy);
    this.leaveTool();
  }

  /** Limits the active tool to the selected object, so that the next press doesn't draw. */
  leaveTool(): void {
    const inUse = this.controller.inUse();
    if (!this.controller.selectedObject) this.controller.selectedTool = undefined;
    else if (inUse) this.controller.useTool({ ...inUse, origin: 'selected' });
  }

  deleteSeletion(): void {
    const { canvas: sheet, selectedObject: object } = this.controller;
    if (!sheet || !object || isCropArea(object)) return;
    const objects = isSelectionOfSeveral(object) ? [...object.getObjects()] : [object];
    announce(`Deleted: ${nameOfObject(object, sheet, this.controller.sportName)}`);
    sheet.discardActiveObject();
    sheet.remove(...objects);
    this.controller.forgetSelection();
  }

  updateTextSeletion(text: string | undefined, fontSize?: number, colour = '#000000'): void {
    const { canvas: sheet, selectedObject: object } = this.controller;
    const fill = this.controller.textColor || colour;
    this.controller.changeTool({ fill, ...(fontSize && { fontSize }) });
    if (object instanceof FabricText) {
      if (text) object.set({ text });
      if (fontSize) object.set({ fontSize });
      object.setCoords();
      sheet?.redraw();
    } else if (sheet && text) {
      this.addText(sheet, text, { fontSize: fontSize || 20, fill });
    }
  }

  /**
   * Updates the text on the sheet while it is typed in the toolbar, so that it isn't lost however
   * the user leaves.
   */
  typeText(text: string): void {
    const { canvas: sheet, selectedObject: object } = this.controller;
    if (!sheet) return;
    sheet.isTyping = true;
    if (!(object instanceof FabricText)) {
      this.updateTextSeletion(text);
      this.typed = this.newText = this.controller.selectedObject as FabricText | undefined;
      return;
    }
    this.typed = object;
    const isNewText = object === this.newText;
    const middle = object.getCenterPoint();
    object.set({ text, splitByGrapheme: false, ...(isNewText && { width: widthOf(text) }) });
    if (object instanceof Textbox) breakLongWords(object, sheet);
    if (isNewText) centre(object, middle, sheet);
    object.setCoords();
    sheet.redraw();
  }

  /** Ends the typing of a text; `before` is the text as it was. */
  endTyping(before: string | undefined): void {
    const { typed } = this;
    this.typed = this.newText = undefined;
    // The text may have been removed from the sheet.
    const { canvas: sheet } = this.controller;
    if (!typed || !sheet || sheet.disposed) return;
    sheet.isTyping = false;
    restoreOrRemove(typed, before);
    sheet.redraw();
  }

  private addText(
    sheet: ChalkCanvas,
    text: string,
    look: { fontSize: number; fill: string },
  ): void {
    const box = new Textbox(text, {
      ...look,
      originX: 'left',
      originY: 'top',
      width: widthOf(text),
      fontFamily: 'sans-serif',
      textAlign: 'center',
      editable: false,
    });
    centre(box, sheet.middleInView, sheet);
    this.shapes.finish(box);
    sheet.add(box);
    sheet.setActiveObject(box);
  }
}

/** Returns the width of a new text. */
const widthOf = (text: string): number => Math.min(200, 15 * text.length);

/** Moves a text around a point, but keeps it on the sheet. */
function centre(text: FabricObject, { x, y }: XY, { sheetSize }: ChalkCanvas): void {
  text.setPositionByOrigin(new Point(x, y), 'center', 'center');
  const within = (start: number, length: number, end: number) =>
    Math.max(0, Math.min(start, end - length));
  text.set({
    left: within(text.left, text.getScaledWidth(), sheetSize.width),
    top: within(text.top, text.getScaledHeight(), sheetSize.height),
  });
}

/**
 * Breaks words that are wider than the sheet, such as web addresses, to keep the text on the sheet.
 */
function breakLongWords(text: Textbox, { sheetSize }: ChalkCanvas): void {
  if (text.width > sheetSize.width) text.set({ splitByGrapheme: true, width: sheetSize.width });
}

/**
 * Restores the old words of a text that was left empty, or removes it if it had none, because
 * nobody could see it.
 */
export function restoreOrRemove(object: FabricText, before: string | undefined): void {
  if (object.text.trim()) return;
  if (before?.trim()) object.set({ text: before });
  else object.canvas?.remove(object);
}
