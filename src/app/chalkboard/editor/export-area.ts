import { signal } from '@angular/core';
import type { FabricObject } from 'fabric/es';
import { CropRect, isCropArea } from '../board/areas';
import type { ChalkCanvas } from '../board/chalk-canvas';
import { isPitch } from '../board/chalk-picture';
import {
  areaAround,
  closestZone,
  type CropZone,
  keptOnSheet,
  olderAreaAround,
} from '../board/crop-area';
import { paintedBox } from '../board/picking';
import { type Box, isSameBox } from '../board/points';

/** The part of the sheet that is exported as the drawing's picture. */
export class ExportArea {
  readonly cropZones = signal<readonly CropZone[]>([
    { aspectRatio: 1, exportWidth: 600, minWidth: 300 },
    { aspectRatio: 1.5, exportWidth: 600, minWidth: 300 },
  ]);
  /** The shape of the area. */
  readonly selectedCropZone = signal(this.cropZones()[0]);

  constructor(
    private readonly canvas: ChalkCanvas,
    private readonly pitchZone?: CropZone,
  ) {
    if (pitchZone) this.cropZones.update((zones) => [pitchZone, ...zones]);
  }

  /**
   * Returns the frame of the export area. It follows the drawing until the user moves or resizes
   * it.
   */
  findCropArea(): CropRect {
    const frame = this.canvas.cropArea;
    // Keep the area if everything on the sheet was deleted.
    if (!frame || (!frame.isChosen && this.drawn.length)) return this.newCropArea(frame);
    return frame;
  }

  /** Fits the area to the drawn objects, or to an empty sheet. */
  newCropArea(frame = this.add()): CropRect {
    const { zone, area } = this.fitting();
    this.selectedCropZone.set(zone);
    frame.follow(area);
    return frame;
  }

  private get drawn(): FabricObject[] {
    return this.canvas.getObjects().filter((object) => isDrawn(object) && object.visible);
  }

  private fitting(): { zone: CropZone; area: Box } {
    const sheet = this.canvas.sheetSize;
    const { drawn } = this;
    if (drawn.length) return areaAround(drawn.map(paintedBox), this.cropZones(), sheet);
    const [left, top] = [sheet.width / 2, sheet.height / 2];
    const area = this.pitchZone
      ? { left: 0, top: 0, ...sheet }
      : { left, top, width: 150, height: 100 };
    return { zone: this.zoneOf(area), area };
  }

  private zoneOf({ width, height }: Box): CropZone {
    return closestZone(this.cropZones(), width / height);
  }

  /**
   * Restores the area of a stored drawing. Older drawings don't say whether the user chose it; if
   * it equals the computed area, now or then, the user didn't.
   */
  startEditing(): void {
    const frame = this.canvas.cropArea;
    if (!frame) return;
    const computed = [this.fitting().area, ...this.olderAreas()];
    if (!frame.ownPlace && computed.some((area) => isSameBox(frame.area, area))) {
      frame.ownPlace = frame.area;
    }
    this.selectedCropZone.set(this.zoneOf(frame.area));
    this.findCropArea();
  }

  private olderAreas(): Box[] {
    const { drawn } = this;
    if (!drawn.length) return [];
    // Older editors didn't always count the ends of lines, which reach beyond their boxes.
    return [drawn.map(paintedBox), drawn.map((object) => object.getBoundingRect())].map((boxes) =>
      olderAreaAround(boxes, this.cropZones(), this.canvas.sheetSize),
    );
  }

  private add(area?: Box): CropRect {
    const frame = new CropRect({ ...area, stroke: this.canvas.borderColour });
    this.canvas.add(frame);
    return frame;
  }

  /**
   * Shows the area so that it can be edited, or hides it if it is already visible. Returns whether
   * it is visible now.
   */
  show(cornerSize: number): boolean {
    const frame = this.findCropArea();
    for (const object of this.canvas.getObjects()) object.selectable = false;
    const isHidden = !frame.opacity || !frame.visible;
    const corners = { cornerSize, touchCornerSize: cornerSize, cornerStyle: 'circle' } as const;
    frame.set({ ...corners, transparentCorners: false });
    if (!isHidden) {
      this.hide();
      return false;
    }
    frame.set({ opacity: 1, visible: true, selectable: true, evented: true, fill: '' });
    this.canvas.isMasked = true;
    this.canvas.setActiveObject(frame);
    this.canvas.redraw();
    return true;
  }

  hide(): void {
    const frame = this.canvas.cropArea;
    for (const object of this.canvas.getObjects()) {
      object.selectable = object !== frame && !isPitch(object);
    }
    frame?.hide();
    this.canvas.isMasked = false;
    this.canvas.discardActiveObject();
    this.canvas.redraw();
  }

  /** Changes the shape of the area, and moves it as little as possible. */
  changeZone(aspectRatio: number): void {
    const frame = this.findCropArea();
    const sheet = this.canvas.sheetSize;
    this.selectedCropZone.set(this.zoneOf({ ...frame.area, width: aspectRatio, height: 1 }));
    const area = keptOnSheet(frame.area, aspectRatio, sheet);
    this.canvas.remove(frame);
    this.add(area);
  }
}

/** Returns whether the user drew this object; false for the pitch and the export area. */
export const isDrawn = (object: FabricObject): boolean => !isPitch(object) && !isCropArea(object);
