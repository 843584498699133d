import { classRegistry, FabricObject } from 'fabric/es';
import { waitForRetry } from '../../core/load-when-wanted';
import type { ChalkTool, ToolSettings } from '../catalogue/chalk-tool';
import type { ChalkCanvas } from './chalk-canvas';
import { chalkPictureFile, loadPicture, type Picture } from './pictures';
import './stored-properties';

/** The tool that placed a picture, stored with the picture. */
type PlacedTool = ChalkTool & ToolSettings & { readonly rotateOption?: boolean };

/** A catalogue picture on the sheet: a player, a ball, a goal, or the pitch below them all. */
export class ChalkPicture extends FabricObject {
  static override type = 'path-group';

  declare id?: string;
  declare svgOptions: PlacedTool;
  declare imageType?: string;
  declare private picture?: Picture;

  static async load(svgOptions: PlacedTool): Promise<ChalkPicture> {
    const object = new ChalkPicture({ strokeWidth: 0, svgOptions } as Partial<ChalkPicture>);
    object.show(await loadPicture(svgOptions.svg ?? ''));
    return object;
  }

  get isLoaded(): boolean {
    return !!this.picture;
  }

  private show(picture: Picture): void {
    const { width, height } = picture;
    this.picture = picture;
    this.set({ width, height });
  }

  override _render(ctx: CanvasRenderingContext2D): void {
    if (this.picture) {
      const { width, height } = this;
      if (isPitch(this)) {
        // Some sheets are larger than their pitch. Fill the rest with the pitch's ground colour.
        ctx.fillStyle = this.picture.edgeColour;
        ctx.fillRect(-1.5 * width, -1.5 * height, 3 * width, 3 * height);
      }
      this.picture.paint(ctx, width, height);
      return;
    }
    // The picture didn't load. Show a dashed box in its place; the object itself is still saved.
    ctx.strokeStyle = '#999999';
    ctx.setLineDash([this.width / 8]);
    ctx.lineWidth = this.width / 24;
    ctx.strokeRect(-this.width / 2, -this.height / 2, this.width, this.height);
  }

  override toObject(propertiesToInclude: never[] = []): never {
    const stored = super.toObject(propertiesToInclude);
    return { ...stored, paths: this.svgOptions.svg } as never;
  }

  /** Restores a picture at its stored size, even if the file's size has changed since. */
  static override async fromObject(stored: object): Promise<never> {
    const { type: _type, paths: _paths, ...options } = stored as Record<string, unknown>;
    const object = new ChalkPicture({ ...options, strokeWidth: 0 } as Partial<ChalkPicture>);
    try {
      await object.loadStored();
    } catch (error) {
      console.warn('A picture of the drawing did not load', error);
      if (chalkPictureFile(object.svgOptions.svg ?? '')) void object.retryLoading();
    }
    return object as never;
  }

  private async loadStored(): Promise<void> {
    const [width, height] = [this.getScaledWidth(), this.getScaledHeight()];
    this.show(await loadPicture(this.svgOptions.svg ?? ''));
    this.set({ scaleX: width / this.width, scaleY: height / this.height });
    this.setCoords();
  }

  /** Tries to load the picture again until it succeeds or the drawing is closed. */
  private async retryLoading(): Promise<void> {
    do {
      await waitForRetry();
      await this.loadStored().catch(() => undefined);
    } while (!this.isLoaded && this.canvas && !this.canvas.disposed);
    (this.canvas as ChalkCanvas | undefined)?.redraw();
  }
}
classRegistry.setClass(ChalkPicture);

const RESIZE_HANDLES = ['tl', 'tr', 'bl', 'br', 'ml', 'mt', 'mr', 'mb'];

/** Removes the handles that resize an object. The one that turns it stays. */
export function fixSize(object: FabricObject): void {
  object.set({ lockScalingX: true, lockScalingY: true });
  for (const handle of RESIZE_HANDLES) object.setControlVisible(handle, false);
}

export function isPitch(object: FabricObject): boolean {
  return (object as ChalkPicture).imageType === 'background';
}
