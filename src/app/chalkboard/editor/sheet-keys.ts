import type { TPointerEvent } from 'fabric/es';
import { isCropArea } from '../board/areas';
import type { ChalkCanvas } from '../board/chalk-canvas';
import { isPitch } from '../board/chalk-picture';
import type { ChalkCanvasService } from './chalk-canvas.service';

const STEPS: Record<string, [number, number]> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
};

/** Draws, chooses and moves by keyboard; answers whether the key meant anything. */
export function pressSheetKey(
  event: KeyboardEvent,
  canvas: ChalkCanvas,
  controller: ChalkCanvasService,
): boolean {
  // A text that is typed on the sheet takes all keys.
  if (event.target instanceof HTMLTextAreaElement) return false;
  const object = canvas.getActiveObject();
  const step = STEPS[event.key];
  if (step && object) {
    const length = event.shiftKey ? 10 : 1;
    object.set({ left: object.left + step[0] * length, top: object.top + step[1] * length });
    object.setCoords();
    canvas.fire('object:moving', { target: object } as never);
    canvas.redraw();
  } else if (event.key === 'Enter') {
    // As a tap in the middle of the sheet.
    const { width, height } = canvas.sheetSize;
    controller.usePointer(event.type);
    controller.mouseDown({ x: width / 2, y: height / 2 });
    controller.mouseUp();
  } else if (event.key === 'Escape' && object) {
    controller.clearSelection();
  } else if (event.key === 'PageDown' || event.key === 'PageUp') {
    chooseNext(event, canvas);
  } else {
    return false;
  }
  return true;
}

function chooseNext(event: KeyboardEvent, canvas: ChalkCanvas): void {
  const objects = canvas.getObjects().filter((object) => !isPitch(object) && !isCropArea(object));
  const chosen = canvas.getActiveObject();
  const place = chosen ? objects.indexOf(chosen) : -1;
  const next = event.key === 'PageDown' ? place + 1 : place < 0 ? objects.length - 1 : place - 1;
  canvas.discardActiveObject();
  const object = objects[(next + objects.length) % objects.length];
  // With the event the selection counts as the coach's own.
  if (object) canvas.setActiveObject(object, event as unknown as TPointerEvent);
  canvas.requestRenderAll();
}
