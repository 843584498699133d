import { signal } from '@angular/core';
import type { FabricObject } from 'fabric/es';
import { CropRect, isCropArea } from '../board/areas';
import type { ChalkCanvas } from '../board/chalk-canvas';
import { isPitch } from '../board/chalk-picture';
import { areaAround, closestZone, type CropZone, keptOnSheet } from '../board/crop-area';
import { paintedBox } from '../board/picking';
import { type Box, isSameBox } from '../board/points';

/** The part of the sheet that becomes the picture. The editor's mask and the save share it. */
export class ExportArea {
  readonly cropZones = signal<readonly CropZone[]>([
    { aspectRatio: 1, exportWidth: 600, minWidth: 300 },
    { aspectRatio: 1.5, exportWidth: 600, minWidth: 300 },
  ]);
  /** None until something was drawn or a zone chosen. */
  readonly selectedCropZone = signal<CropZone | undefined>(undefined);

  constructor(
    private readonly canvas: ChalkCanvas,
    private readonly pitchZone?: CropZone,
  ) {
    if (pitchZone) this.cropZones.update((zones) => [pitchZone, ...zones]);
  }

  /** The drawing's export area. It follows what is drawn until somebody chooses another one. */
  findCropArea(): CropRect {
    const frame = this.canvas.cropArea;
    // Where all was rubbed out again, the picture shows what it showed.
    if (!frame || (!frame.isChosen && this.drawn.length)) return this.newCropArea(frame);
    if (!this.selectedCropZone()) this.chooseZone(frame.area);
    return frame;
  }

  private chooseZone({ width, height }: Box): void {
    this.selectedCropZone.set(closestZone(this.cropZones(), width / height));
  }

  /** Puts the area around what is drawn. */
  newCropArea(frame = this.add()): CropRect {
    const { zone, area } = this.fitting();
    if (zone) this.selectedCropZone.set(zone);
    // A drawing that had a picture keeps one, also once its sheet was cleared.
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

  /** Takes over a stored area. Older drawings don't tell whether it was chosen: one that fits was not. */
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

  /** Shows the area to be moved and resized, all else dimmed; it answers whether it was hidden. */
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

  /** Gives the area another shape; it stays where it is as far as the sheet allows. */
  changeZone(aspectRatio: number): void {
    const frame = this.findCropArea();
    const sheet = this.canvas.sheetSize;
    this.selectedCropZone.set(this.cropZones().find((zone) => zone.aspectRatio === aspectRatio));
    const area = keptOnSheet(frame.area, aspectRatio, sheet);
    this.canvas.remove(frame);
    this.add(area);
  }
}

/** Whether somebody drew it: not the pitch, not the frame of the picture. */
export const isDrawn = (object: FabricObject): boolean => !isPitch(object) && !isCropArea(object);
