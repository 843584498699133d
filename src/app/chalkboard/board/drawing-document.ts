import { classRegistry, FabricObject, Group, version } from 'fabric/es';
import { newUuid } from '../../core/uuid';
import { isCropArea } from './areas';
import type { ChalkCanvas } from './chalk-canvas';
import { ChalkPicture, fixSize, isPitch } from './chalk-picture';
import type { ChalkShapeService } from './chalk-shape.service';
import type { EndCap } from './end-caps';
import { LinePath } from './line-path';

/** The canvas template, as saved with the drawing. */
export interface TemplateRecord {
  name: string;
  isNew?: boolean;
  actualWidth?: number;
  actualHeight?: number;
  canvasScale?: number;
  [field: string]: unknown;
}

/** A drawing as stored on the server. */
export interface DrawingDocument {
  version?: string;
  /** In stacking order, lowest first; absent in a new drawing, which has only its template. */
  objects?: StoredObject[];
  background?: string;
  template?: TemplateRecord;
}

export interface StoredObject {
  type: string;
  svgOptions?: { scalable?: boolean };
  [property: string]: unknown;
}

/** An object of a type that this editor doesn't know. It is hidden, and saved again unchanged. */
class UnknownObject extends FabricObject {
  constructor(private readonly stored: StoredObject) {
    super({ visible: false, evented: false, selectable: false });
  }

  override toObject(): never {
    return this.stored as never;
  }
}

/** Types that stored drawings spell differently from Fabric. */
const KINDS: Record<string, string> = { itext: 'i-text' };

/** Returns everything on the sheet in the stored format. */
export function documentOf(canvas: ChalkCanvas): DrawingDocument {
  const { objects, background } = canvas.toObject() as DrawingDocument;
  const stored = objects?.map((object) => {
    const type = object.type.toLowerCase();
    return { ...object, type: KINDS[type] ?? type };
  });
  return { version, objects: stored, background };
}

/**
 * Creates the objects of a stored drawing, lowest first. Objects from older editors are converted.
 */
export async function objectsOf(
  { objects = [] }: DrawingDocument,
  shapes: ChalkShapeService,
): Promise<FabricObject[]> {
  const stored = objects.filter(({ type }) => type !== 'activeSelection');
  const restored = await Promise.all(stored.map((object) => restoreObject(object)));
  for (const [index, object] of restored.entries()) {
    if (object instanceof UnknownObject) continue;
    (object as LinePath).id = newUuid();
    // Drawings saved while a tool was in use have their objects marked as not selectable. Presses
    // must pass through the pitch, which would otherwise catch those meant for lines and areas.
    object.selectable = object.evented = !isPitch(object) && !isCropArea(object);
    // The export area may have been visible when the drawing was saved.
    if (isCropArea(object)) object.hide();
    if (isEquipment(stored[index]) && !stored[index].svgOptions?.scalable) fixSize(object);
    if (object instanceof LinePath && isOlderCurve(stored[index])) shapes.redrawLine(object);
    shapes.finish(object);
  }
  return restored;
}

async function restoreObject(stored: StoredObject): Promise<FabricObject> {
  try {
    const object = toCurrentFormat(stored);
    if (isEquipment(object)) return await restorePicture(object);
    const Kind = classRegistry.getClass<typeof FabricObject>(object.type);
    return (await Kind.fromObject(object)) as FabricObject;
  } catch (error) {
    console.warn('An object of the drawing is kept unseen', error);
    return new UnknownObject(stored);
  }
}

/** Returns whether a stored object is a picture of the catalogue: equipment, or the pitch. */
const isEquipment = ({ type, svgOptions }: StoredObject): boolean =>
  type === 'path-group' || !!svgOptions;

/** Converts a stored object to the current format. */
function toCurrentFormat(stored: StoredObject): StoredObject {
  // Older drawings give positions of the upper left corner without saying so.
  const object: StoredObject = { originX: 'left', originY: 'top', ...stored };
  const type = (stored.type ?? '').toLowerCase();
  const [scaleX, scaleY] = [Number(object.scaleX ?? 1), Number(object.scaleY ?? 1)];
  if (type === 'circle' || type === 'ellipse') {
    const rx = Number(object.rx ?? object.radius) * scaleX;
    const ry = Number(object.ry ?? object.radius) * scaleY;
    const size = { rx, ry, width: 2 * rx, height: 2 * ry, scaleX: 1, scaleY: 1 };
    return { ...object, ...size, type: 'ellipse' };
  }
  if (type === 'rect' && !object.isCrop) {
    const [width, height] = [Number(object.width) * scaleX, Number(object.height) * scaleY];
    return { ...object, width, height, scaleX: 1, scaleY: 1 };
  }
  if (/text/.test(type)) return { ...object, editable: false };
  return object;
}

/**
 * Returns whether a curve must be rebuilt from its points, because older editors didn't store its
 * path offset and drew arrows differently.
 */
function isOlderCurve({ lineType, endCap, arrowHead, pathOffset }: StoredObject): boolean {
  if (lineType !== 'curved') return false;
  const { endType, endPath } = (endCap ?? {}) as Partial<EndCap>;
  return endCap ? !pathOffset || (!!endType && !endPath) : !!arrowHead;
}

/**
 * Restores equipment and pitches from the catalogue's picture at the stored size. If that picture
 * can't be loaded, uses the paths that older drawings contain.
 */
async function restorePicture(stored: StoredObject): Promise<FabricObject> {
  const { paths, objects, ...options } = stored;
  const svg = typeof paths === 'string' ? paths : undefined;
  const svgOptions = { svg, ...options.svgOptions };
  const picture = (await ChalkPicture.fromObject({ ...options, svgOptions })) as ChalkPicture;
  const parts = [paths, objects].find((list) => Array.isArray(list)) as StoredObject[] | undefined;
  if (picture.isLoaded || !parts) return picture;
  const shapes = parts.map((part) => LinePath.fromObject({ ...part, transformMatrix: null }));
  const group = new Group(await Promise.all(shapes));
  const { left, top, angle, originX, originY } = picture;
  group.set({ ...options, svgOptions, left, top, angle, originX, originY });
  group.set({
    scaleX: picture.getScaledWidth() / group.width,
    scaleY: picture.getScaledHeight() / group.height,
  });
  return group;
}
