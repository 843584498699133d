import { signal } from '@angular/core';
import type { FabricObject } from 'fabric/es';
import { CropRect, isCropArea } from '../board/areas';
import type { ChalkCanvas } from '../board/chalk-canvas';
import { isPitch } from '../board/chalk-picture';
import { areaAround, closestZone, type CropZone, keptOnSheet } from '../board/crop-area';
import { paintedBox } from '../board/picking';
import { type Box, isSameBox } from '../board/points';

/** The part of the sheet that is exported as the drawing's picture. */
export class ExportArea {
  readonly cropZones = signal<readonly CropZone[]>([
    { aspectRatio: 1, exportWidth: 600, minWidth: 300 },
    { aspectRatio: 1.5, exportWidth: 600, minWidth: 300 },
  ]);
  /** Undefined until something is drawn or a zone is chosen. */
  readonly selectedCropZone = signal<CropZone | undefined>(undefined);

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
    if (!this.selectedCropZone()) this.chooseZone(frame.area);
    return frame;
  }

  private chooseZone({ width, height }: Box): void {
    this.selectedCropZone.set(closestZone(this.cropZones(), width / height));
  }

  /** Fits the area to the drawn objects. */
  newCropArea(frame = this.add()): CropRect {
    const { zone, area } = this.fitting();
    if (zone) this.selectedCropZone.set(zone);
    // A drawing that already has a picture gets a new one even if the sheet was cleared.
    else if (this.selectedCropZone()) this.chooseZone(area);
    frame.follow(area);
    return frame;
  }

  private get drawn(): FabricObject[] {
    return this.canvas.getObjects().filter((object) => isDrawn(object) && object.visible);
  }

  private fitting(): { zone: CropZone | undefined; area: Box } {
    const sheet = this.canvas.sheetSize;
    const { drawn } = this;
    if (drawn.length) return areaAround(drawn.map(paintedBox), this.cropZones(), sheet);
    if (this.pitchZone) return { zone: undefined, area: { left: 0, top: 0, ...sheet } };
    const [left, top] = [sheet.width / 2, sheet.height / 2];
    return { zone: undefined, area: { left, top, width: 150, height: 100 } };
  }

  /**
   * Restores the area of a stored drawing. Older drawings don't say whether the user chose it; if
   * it equals the computed area, the user didn't.
   */
  takeUp(): void {
    const frame = this.canvas.cropArea;
    if (!frame) return;
    const { area } = this.fitting();
    if (!frame.ownPlace && isSameBox(frame.area, area)) frame.ownPlace = frame.area;
    this.findCropArea();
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
    this.selectedCropZone.set(this.cropZones().find((zone) => zone.aspectRatio === aspectRatio));
    const area = keptOnSheet(frame.area, aspectRatio, sheet);
    this.canvas.remove(frame);
    this.add(area);
  }
}

/** Returns whether the user drew this object; false for the pitch and the export area. */
export const isDrawn = (object: FabricObject): boolean => !isPitch(object) && !isCropArea(object);
