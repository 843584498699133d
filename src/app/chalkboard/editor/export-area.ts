import { signal } from '@angular/core';
import { CropRect } from '../board/areas';
import type { ChalkCanvas } from '../board/chalk-canvas';
import { isPitch } from '../board/chalk-picture';
import { areaAround, closestZone, type CropZone, keptOnSheet } from '../board/crop-area';
import { paintedBox } from '../board/picking';
import type { Box } from '../board/points';

/** The part of the sheet that becomes the picture. The editor's mask and the save share it. */
export class ExportArea {
  readonly cropZones = signal<readonly CropZone[]>([
    { aspectRatio: 1, exportWidth: 600, minWidth: 300 },
    { aspectRatio: 1.5, exportWidth: 600, minWidth: 300 },
  ]);
  /** None until something was drawn or a zone chosen. */
  readonly selectedCropZone = signal<CropZone | undefined>(undefined);

  /** The area of an empty sheet, which holds nothing yet. */
  private placeholder: CropRect | undefined;

  constructor(
    private readonly canvas: ChalkCanvas,
    private readonly pitchZone?: CropZone,
  ) {
    if (pitchZone) this.cropZones.update((zones) => [pitchZone, ...zones]);
  }

  /** The drawing's export area; a drawing without one gets it around what is drawn. */
  findCropArea(): CropRect {
    const frame = this.canvas.cropArea;
    if (!frame) return this.newCropArea();
    if (!this.selectedCropZone()) {
      const { width, height } = frame.area;
      this.selectedCropZone.set(closestZone(this.cropZones(), width / height));
    }
    return frame;
  }

  newCropArea(): CropRect {
    const sheet = this.canvas.sheetSize;
    const drawn = this.canvas.getObjects().filter((object) => !isPitch(object) && object.visible);
    if (drawn.length) {
      const { zone, area } = areaAround(drawn.map(paintedBox), this.cropZones(), sheet);
      this.selectedCropZone.set(zone);
      return this.add(area);
    }
    if (this.pitchZone) return this.add({ left: 0, top: 0, ...sheet });
    const [left, top] = [sheet.width / 2, sheet.height / 2];
    this.placeholder = this.add({ left, top, width: 150, height: 100 });
    return this.placeholder;
  }

  /** Whether the area of an empty sheet is still where and as it was put. */
  private isUntouched({ left, top, scaleX }: CropRect): boolean {
    const { width, height } = this.canvas.sheetSize;
    return left === width / 2 && top === height / 2 && scaleX === 1;
  }

  private add(area: Box): CropRect {
    const frame = new CropRect({ ...area, stroke: this.canvas.borderColour });
    this.canvas.add(frame);
    return frame;
  }

  /** Takes the area away again, as a save does that found nothing to save. */
  discard(): void {
    const frame = this.canvas.cropArea;
    if (frame) this.canvas.remove(frame);
    this.selectedCropZone.set(undefined);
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
    // Unless somebody chose it, what is drawn later gets an area of its own.
    if (frame && frame === this.placeholder && this.isUntouched(frame)) this.discard();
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
