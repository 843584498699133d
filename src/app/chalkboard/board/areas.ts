import { classRegistry, Ellipse, type FabricObject, Rect, type Transform } from 'fabric/es';
import { keptOnSheet, type Sheet } from './crop-area';
import { type Box, boxOf, isSameBox, type XY } from './points';
import './stored-properties';

/** Smallest width and height that the keyboard gives to an area, in canvas units. */
const LEAST = 10;

/** The frame around the part of the sheet that is exported as the drawing's picture. */
export class CropRect extends Rect {
  static override customProperties = [...Rect.customProperties, 'ownPlace'];

  declare isCrop: boolean;
  /** The box that the editor computed. If the frame is elsewhere now, the user has moved it. */
  declare ownPlace?: Box;

  constructor(options: Partial<CropRect> = {}) {
    super({
      originX: 'left',
      originY: 'top',
      fill: '',
      strokeWidth: 1,
      strokeUniform: true,
      selectable: false,
      lockRotation: true,
      ...options,
    });
    this.isCrop = true;
    this.hide();
    this.setControlsVisibility({ mt: false, mb: false, ml: false, mr: false, mtr: false });
  }

  hide(): void {
    this.set({ opacity: 0, visible: false, evented: false });
  }

  /** The area inside the frame, in canvas units. */
  get area(): Box {
    const { left, top, width, height, scaleX, scaleY } = this;
    return { left, top, width: width * scaleX, height: height * scaleY };
  }

  /** Moves the frame to the area that the editor computed. */
  follow(area: Box): void {
    this.set({ ...area, scaleX: 1, scaleY: 1, ownPlace: { ...area } });
    this.setCoords();
  }

  get isChosen(): boolean {
    return !this.ownPlace || !isSameBox(this.area, this.ownPlace);
  }
}

class StoredRect extends Rect {
  static override async fromObject(stored: object) {
    const { type: _, ...options } = stored as Partial<CropRect>;
    return (options.isCrop ? new CropRect(options) : new StoredRect(options)) as never;
  }
}
classRegistry.setClass(StoredRect, 'rect');

/** Moves the frame back onto the sheet, and shrinks it if it is larger than the sheet. */
export function keepOnSheet(frame: CropRect, sheet: Sheet): void {
  const { left, top, width, height } = keptOnSheet(frame.area, frame.width / frame.height, sheet);
  frame.set({ left, top, scaleX: width / frame.width, scaleY: height / frame.height });
  frame.setCoords();
}

export function isCropArea(object: FabricObject | undefined): object is CropRect {
  return object instanceof CropRect;
}

export type Area = Rect | Ellipse;

export function isArea(object: FabricObject | undefined): object is Area {
  return object instanceof Ellipse || (object instanceof Rect && !isCropArea(object));
}

/** Resizes an area to the box between two points. */
export function spanArea(area: Area, from: XY, to: XY): void {
  const { left, top, width, height } = boxOf([from, to]);
  if (area instanceof Ellipse) area.set({ rx: width / 2, ry: height / 2 });
  area.set({ left, top, width, height });
  area.setCoords();
}

/** Applies an area's scale to its size, so that its outline keeps its thickness. */
export function scaleToSize(area: Area): void {
  const { scaleX, scaleY } = area;
  if (area instanceof Ellipse) area.set({ rx: area.rx * scaleX, ry: area.ry * scaleY });
  else area.set({ width: area.width * scaleX, height: area.height * scaleY });
  area.set({ scaleX: 1, scaleY: 1 });
}

/**
 * Resizes an area or the export area by its first or last corner, like dragging the handle there. The
 * opposite corner stays in place. The export area keeps its shape.
 */
export function moveCorner(area: Area | CropRect, isFirst: boolean, by: XY): void {
  const { width, height, scaleX, scaleY } = area;
  const [originX, originY] = isFirst ? (['right', 'bottom'] as const) : (['left', 'top'] as const);
  const anchor = area.getPositionByOrigin(originX, originY);
  const growth = isFirst ? { x: -by.x, y: -by.y } : by;
  const grown = (size: number, more: number) => Math.max(LEAST, size + more) / size;
  if (isCropArea(area)) area.scale(scaleX * grown(width * scaleX, growth.x + growth.y));
  else {
    area.set({ scaleX: scaleX * grown(width, growth.x), scaleY: scaleY * grown(height, growth.y) });
    scaleToSize(area);
  }
  area.setPositionByOrigin(anchor, originX, originY);
  area.setCoords();
}

/** Resizes an area while one of its handles is dragged; the opposite corner stays in place. */
export function resizeArea(area: Area, { originX, originY }: Transform): void {
  const anchor = area.getPositionByOrigin(originX, originY);
  scaleToSize(area);
  area.setPositionByOrigin(anchor, originX, originY);
  area.setCoords();
}
