import { inject, Injectable, signal } from '@angular/core';
import { type FabricObject, IText, util } from 'fabric/es';
import { announce } from '../../ui/announce';
import { isAlike } from '../board/alike';
import { isCropArea } from '../board/areas';
import type { ChalkCanvas } from '../board/chalk-canvas';
import { LinePath, type LineSettings } from '../board/line-path';
import type { PathCommand } from '../board/points';
import type { ChalkTool, ToolInUse } from '../catalogue/chalk-tool';
import { ChalkCanvasService } from './chalk-canvas.service';
import { isDrawn } from './export-area';
import { isDeleteKey } from './sheet-keys';
import { SheetService } from './sheet.service';

/** Properties that undo restores. */
const RESTORED_PROPERTIES = [
  'left',
  'top',
  'angle',
  'scaleX',
  'scaleY',
  'flipX',
  'flipY',
  'width',
  'height',
  'rx',
  'ry',
  'text',
  'fontSize',
  'fill',
  'stroke',
  'strokeWidth',
  'opacity',
  'path',
  'pathOffset',
  'strokeType',
  'endCap',
  'controlPoints',
] as const;

type Look = Partial<Record<(typeof RESTORED_PROPERTIES)[number], unknown>>;

/** A snapshot of the whole sheet. */
interface Snapshot {
  colour: string;
  /**
   * In stacking order, lowest first. Unchanged objects share their `Look` with the previous
   * snapshot.
   */
  objects: ReadonlyMap<FabricObject, Look>;
}

/** What was on the sheet, selected and in use when the first finger touched. */
interface StateBeforePress {
  snapshot: Snapshot | undefined;
  selected: readonly FabricObject[];
  /** Objects that a press could select. */
  selectable: readonly FabricObject[];
  inUse: ToolInUse | undefined;
  probableTool: ChalkTool | undefined;
}

const MOST_STEPS = 100;

/**
 * Undo and redo. Steps are found by comparison: if the sheet differs from the last snapshot after
 * the pointer was released, that is a new step.
 */
@Injectable()
export class HistoryService {
  private readonly controller = inject(ChalkCanvasService);
  private readonly sheet = inject(SheetService);
  private canvas: ChalkCanvas | undefined;
  private snapshots: Snapshot[] = [];
  private readonly at = signal(0);
  private readonly length = signal(0);
  private isPressed = false;
  private before: StateBeforePress | undefined;
  private waiting: ReturnType<typeof setTimeout> | undefined;
  private readonly listeners = new AbortController();

  canUndo = () => this.at() > 0;
  canRedo = () => this.at() < this.length() - 1;

  follow(canvas: ChalkCanvas): void {
    this.canvas = canvas;
    this.snapshots = [this.takeSnapshot(canvas)];
    this.length.set(1);
    // Compare only after the change is painted, so that drawing isn't delayed.
    const compareSoon = () => (this.waiting ??= setTimeout(() => this.addStepAtRest(), 30));
    canvas.on('after:render', compareSoon);
    canvas.on('before:transform', () => {
      // A drag right after typing is a step of its own. An empty text will be removed soon.
      const texts = canvas.getObjects().filter((object) => object instanceof IText);
      if (texts.every(({ isEditing, text }) => !isEditing && text.trim())) this.compare(canvas);
    });
    const options = { signal: this.listeners.signal, capture: true };
    const press = () => {
      if (!this.isPressed) this.beginPress(canvas);
      this.isPressed = true;
    };
    const release = () => {
      this.isPressed = false;
      compareSoon();
    };
    const removeByKey = (event: KeyboardEvent) => {
      // The object to remove may have been added a moment ago.
      if (isDeleteKey(event)) this.addStep();
    };
    addEventListener('keydown', removeByKey, options);
    addEventListener('pointerdown', press, options);
    addEventListener('pointerup', release, options);
    addEventListener('pointercancel', release, options);
    addEventListener('focusout', compareSoon, options);
  }

  private addStepAtRest(): void {
    this.waiting = undefined;
    // A number that is typed into a field, such as the font size, is one step.
    const isTyped = document.activeElement?.matches('input:not([type=range])');
    if (!this.isPressed && !isTyped) this.addStep();
  }

  private beginPress(canvas: ChalkCanvas): void {
    this.addStep();
    // While a text is being typed, the last step lacks it.
    const snapshot = canvas.isTyping ? undefined : this.snapshots[this.at()];
    const { inUse, probableTool } = this.controller;
    const selected = canvas.getActiveObjects();
    const selectable = canvas.getObjects().filter((object) => object.selectable);
    this.before = { snapshot, selected, selectable, inUse: inUse(), probableTool };
  }

  /** Cancels a press that turned out to be the first finger of a pinch, with all that it did. */
  cancelPress(): void {
    const { before, canvas } = this;
    this.controller.cancelPress();
    if (!before || !canvas) return;
    canvas.discardActiveObject();
    for (const [object, look] of before.snapshot?.objects ?? []) {
      if (canvas.contains(object) && !hasLook(object, look)) applyLook(object, look);
    }
    this.controller.selectAgain(before.selected, before.inUse);
    for (const object of before.selectable) object.selectable = true;
    this.controller.probableTool = before.probableTool;
    canvas.redraw();
  }

  stop(): void {
    this.listeners.abort();
    clearTimeout(this.waiting);
    this.canvas = undefined;
  }

  undo(): void {
    this.endStep();
    this.goToStep(-1);
  }

  redo(): void {
    this.endStep();
    this.goToStep(1);
  }

  /** Adds everything done so far as a step, and ends the typing of a text. */
  endStep(): void {
    if (this.canvas?.isTyping) {
      this.canvas.discardActiveObject();
      this.canvas.isTyping = false;
    }
    this.addStep();
  }

  private goToStep(by: 1 | -1): void {
    const snapshot = this.snapshots[this.at() + by];
    if (!snapshot || !this.canvas || this.canvas.isMasked) return;
    this.at.update((at) => at + by);
    this.restore(this.canvas, snapshot);
    const count = this.canvas.getObjects().filter(isDrawn).length;
    const objects = count === 1 ? '1 object' : `${count} objects`;
    announce(`${by < 0 ? 'Undone' : 'Redone'}: ${objects} on the sheet`);
  }

  /** Adds a step if the sheet has changed since the last one. */
  addStep(): void {
    clearTimeout(this.waiting);
    this.waiting = undefined;
    const { canvas } = this;
    if (!canvas || canvas.isBusy || canvas.isMasked || canvas.isTyping) return;
    this.compare(canvas);
  }

  private compare(canvas: ChalkCanvas): void {
    const last = this.snapshots[this.at()];
    const now = this.takeSnapshot(canvas, last);
    if (isSame(last, now)) return;
    this.snapshots = [...this.snapshots.slice(0, this.at() + 1), now].slice(-MOST_STEPS);
    this.length.set(this.snapshots.length);
    this.at.set(this.snapshots.length - 1);
  }

  private takeSnapshot(canvas: ChalkCanvas, last?: Snapshot): Snapshot {
    const shown = canvas.getObjects().filter((object) => !isCropArea(object));
    const objects = new Map(
      shown.map((object) =>
        canvas.onSheet(object, () => {
          const before = last?.objects.get(object);
          return [object, before && hasLook(object, before) ? before : lookOf(object)] as const;
        }),
      ),
    );
    return { colour: String(canvas.backgroundColor), objects };
  }

  private restore(canvas: ChalkCanvas, { colour, objects }: Snapshot): void {
    canvas.discardActiveObject();
    if (colour !== canvas.backgroundColor) this.sheet.changeColour(colour);
    const shown = canvas.getObjects();
    canvas.remove(...shown.filter((object) => !objects.has(object) && !isCropArea(object)));
    [...objects].forEach(([object, look], index) => {
      if (!shown.includes(object)) {
        canvas.insertAt(index, object);
        this.controller.lockObject(object);
      } else if (canvas.item(index) !== object) {
        canvas.moveObjectTo(object, index);
      }
      if (!hasLook(object, look)) applyLook(object, look);
    });
    canvas.redraw();
  }
}

function lookOf(object: FabricObject): Look {
  const properties = object as unknown as Look;
  return Object.fromEntries(RESTORED_PROPERTIES.map((name) => [name, properties[name]]));
}

const hasLook = (object: FabricObject, look: Look): boolean =>
  RESTORED_PROPERTIES.every((name) => {
    const now = (object as unknown as Look)[name];
    return name === 'angle' ? isSameAngle(now, look.angle) : isAlike(now, look[name]);
  });

/** Fabric turns an angle of 270° into -90° when objects are selected together. */
const isSameAngle = (a: unknown, b: unknown): boolean =>
  isAlike(Math.cos(util.degreesToRadians(Number(a) - Number(b))), 1);

function isSame(a: Snapshot, b: Snapshot): boolean {
  const before = [...a.objects.keys()];
  return (
    a.colour === b.colour &&
    a.objects.size === b.objects.size &&
    [...b.objects].every(
      ([object, look], index) => object === before[index] && look === a.objects.get(object),
    )
  );
}

function applyLook(object: FabricObject, { path, controlPoints, ...look }: Look): void {
  object.set(look);
  if (object instanceof LinePath) {
    object.reshape(path as PathCommand[], look as unknown as LineSettings);
    object.controlPoints = controlPoints as LinePath['controlPoints'];
  }
  object.setCoords();
}
