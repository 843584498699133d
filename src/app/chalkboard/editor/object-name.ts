/*
 * Builds the label that describes an object in words: what it is, its colour and its place among
 * the drawn objects. The label is worked out afresh from the sheet on each call, so its number
 * goes stale once objects are added, removed or reordered.
 */
import { type FabricObject, FabricText } from 'fabric/es';
import { isCropArea } from '../board/areas';
import { type ChalkCanvas, isSelectionOfSeveral } from '../board/chalk-canvas';
import { ChalkPicture } from '../board/chalk-picture';
import { colourName } from '../catalogue/colours';
import { isDrawn } from './export-area';
import { toolOfObject } from './tool-of-object';

/**
 * Returns an object's name and number for screen readers, such as "Straight Line, black, 1 of 3".
 */
export function nameOfObject(object: FabricObject, sheet: ChalkCanvas, sportName: string): string {
  const drawn = sheet.getObjects().filter(isDrawn);
  // An object missing from the list gives -1 + 1 = 0, which is falsy, so its name gets no number.
  const index = drawn.indexOf(object) + 1;
  const name = nameOf(object, sportName);
  return index ? `${name}, ${index} of ${drawn.length}` : name;
}

function nameOf(object: FabricObject, sportName: string): string {
  if (isCropArea(object)) return 'Export area';
  if (isSelectionOfSeveral(object)) return `${object.size()} objects`;
  if (object instanceof FabricText) return `Text: ${object.text}`;
  const title = toolOfObject(object, sportName)?.tool.title ?? 'Object';
  const { stroke, fill } = object;
  // The stroke wins over the fill; null, empty and non-string values, such as gradients, are
  // skipped.
  const colour = [stroke, fill].find((each) => each && typeof each === 'string');
  if (object instanceof ChalkPicture || !colour) return title;
  return `${title}, ${colourName(String(colour)).toLowerCase()}`;
}
