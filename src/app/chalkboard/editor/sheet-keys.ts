import type { FabricObject, TPointerEvent } from 'fabric/es';
import { type Area, type CropRect, isArea, isCropArea, moveCorner } from '../board/areas';
import type { ChalkCanvas } from '../board/chalk-canvas';
import { LinePath } from '../board/line-path';
import type { ChalkCanvasService } from './chalk-canvas.service';
import { isDrawn } from './export-area';
import { nameOfObject } from './object-name';

const STEPS: Record<string, [number, number]> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
};

const STRAIGHT_GRIPS = ['Start of the line', 'End of the line'];
const CURVE_GRIPS = ['Start of the line', 'First bend', 'Second bend', 'End of the line'];

/** The area whose first or last corner the arrow keys move, until the selection changes. */
const activeCorners = new WeakMap<ChalkCanvas, { area: Area | CropRect; isFirst: boolean }>();

/** The object last placed by keyboard. The arrow keys move it while nothing is selected. */
const placed = new WeakMap<ChalkCanvas, FabricObject>();

/**
 * Handles the keys for drawing, selecting and moving objects. Returns whether the key was used.
 * `say` announces the result to screen readers.
 */
export function pressSheetKey(
  event: KeyboardEvent,
  canvas: ChalkCanvas,
  controller: ChalkCanvasService,
  say: (text: string) => void,
): boolean {
  // Leave all keys to a text that is being typed on the sheet.
  if (event.target instanceof HTMLTextAreaElement) return false;
  const last = canvas.isMasked ? undefined : placed.get(canvas);
  const object = canvas.getActiveObject() ?? (last && canvas.contains(last) ? last : undefined);
  const step = STEPS[event.key];
  const isEndKey = event.key === 'Home' || event.key === 'End';
  if (step && object) {
    const length = event.shiftKey ? 10 : 1;
    const by = { x: step[0] * length, y: step[1] * length };
    const isGrip = object instanceof LinePath && object.activeGrip !== undefined;
    const corner = activeCorners.get(canvas);
    const isCorner = corner?.area === object;
    if (isGrip) object.moveGrip(by);
    else if (isCorner) moveCorner(corner.area, corner.isFirst, by);
    else object.set({ left: object.left + by.x, top: object.top + by.y });
    object.setCoords();
    canvas.fire('object:moving', { target: object } as never);
    canvas.redraw();
    if (isCorner) say(spokenSize(object, canvas));
    else if (!isGrip) say(spokenPosition(object, canvas));
  } else if (event.key === 'Enter') {
    drawInMiddle(event, canvas, controller, say);
  } else if (isEndKey && object instanceof LinePath) {
    say(holdGrip(object, event.key === 'Home'));
    canvas.renderTop();
  } else if (isEndKey && (isArea(object) || isCropArea(object))) {
    const isFirst = event.key === 'Home';
    activeCorners.set(canvas, { area: object, isFirst });
    for (const change of ['selection:updated', 'selection:cleared'] as const)
      canvas.once(change, () => activeCorners.delete(canvas));
    say(isFirst ? 'Top left corner' : 'Bottom right corner');
  } else if (event.key === 'Escape' && object) {
    controller.clearSelection();
    placed.delete(canvas);
  } else if (isDeleteKey(event) && last && object === last && !canvas.getActiveObject()) {
    // The toolbar removes only selected objects.
    say(`Deleted: ${nameOfObject(last, canvas, controller.sportName)}`);
    canvas.remove(last);
    placed.delete(canvas);
  } else if (event.key === 'PageDown' || event.key === 'PageUp') {
    chooseNext(event, canvas);
  } else {
    return false;
  }
  return true;
}

export const isDeleteKey = ({ key }: KeyboardEvent): boolean =>
  key === 'Delete' || key === 'Backspace';

/**
 * Returns the letter of a key. Greek, Cyrillic, Hebrew and Arabic letters count as the Latin letter
 * on the same key.
 */
export const latinLetterOf = ({ key, code }: KeyboardEvent): string =>
  (/^(?!\p{Script=Latin})\p{L}/u.test(key) ? code.replace('Key', '') : key).toLowerCase();

/**
 * Acts like a tap in the middle of the visible part of the sheet, for keyboards and screen readers,
 * which give no position.
 */
export function drawInMiddle(
  { type }: Event,
  canvas: ChalkCanvas,
  controller: ChalkCanvasService,
  say: (text: string) => void,
): void {
  controller.usePointer(type);
  controller.mouseDown(canvas.middleInView);
  // Equipment is added only after its picture has loaded.
  canvas.once('object:added', ({ target }) => {
    placed.set(canvas, target);
    // From then on, the keys are meant for selected objects only.
    canvas.once('selection:created', () => placed.delete(canvas));
    say(`${nameOfObject(target, canvas, controller.sportName)}: ${spokenPosition(target, canvas)}`);
  });
  controller.mouseUp();
}

/**
 * Selects an end of a line for the arrow keys, or the bend next to it if that end is already
 * selected. Returns its name.
 */
function holdGrip(line: LinePath, atStart: boolean): string {
  const last = line.grips.length - 1;
  if (last < 1) return '';
  const [end, bend] = atStart ? [0, 1] : [last, last - 1];
  line.activeGrip = line.activeGrip === end && last > 1 ? bend : end;
  return (last > 1 ? CURVE_GRIPS : STRAIGHT_GRIPS)[line.activeGrip];
}

const share = (part: number, whole: number): number => Math.round((100 * part) / whole);

function spokenSize(object: FabricObject, { sheetSize }: ChalkCanvas): string {
  const { width, height } = object.getBoundingRect();
  return `${share(width, sheetSize.width)} % wide, ${share(height, sheetSize.height)} % high`;
}

function spokenPosition(object: FabricObject, { sheetSize }: ChalkCanvas): string {
  const { x, y } = object.getCenterPoint();
  return `${share(x, sheetSize.width)} % from the left, ${share(y, sheetSize.height)} % from the top`;
}

function chooseNext(event: KeyboardEvent, canvas: ChalkCanvas): void {
  const objects = canvas.getObjects().filter(canvas.isMasked ? isCropArea : isDrawn);
  const chosen = canvas.getActiveObject();
  const index = chosen ? objects.indexOf(chosen) : -1;
  const next = event.key === 'PageDown' ? index + 1 : index < 0 ? objects.length - 1 : index - 1;
  canvas.discardActiveObject();
  const object = objects[(next + objects.length) % objects.length];
  // Pass the event, so that the selection counts as made by the user.
  if (object) canvas.setActiveObject(object, event as unknown as TPointerEvent);
  canvas.requestRenderAll();
}
