import type { CanvasLayout } from './canvas-layouts';

/** The device on which a drawing was begun; stored with the drawing. */
export class CanvasConfig {
  readonly showRotationPoint = true;
  readonly showResizePoints = true;
  readonly fullScreen = false;
  readonly appLayout = false;
  readonly touchScaleOptions = { minimumWidthHeight: 0 };
  readonly windowWidth = window.innerWidth - 40;
  readonly windowHeight = window.innerHeight - 50;
  readonly isTouchDevice: boolean;
  readonly touchDevice: boolean;

  constructor(isTouchDevice: boolean, isPhone: boolean) {
    this.isTouchDevice = isTouchDevice;
    this.touchDevice = isTouchDevice && isPhone;
  }
}

/** The part of the canvas that templates need. */
interface Zoomed {
  canvasScale?: number;
}

/** Copies the fields of a layout. */
const LayoutCopy = class {
  constructor(layout: CanvasLayout) {
    Object.assign(this, layout);
  }
} as new (layout: CanvasLayout) => CanvasLayout;

/** A drawing surface for one editor, which may change its values. */
export class CanvasTemplate extends LayoutCopy {
  readonly cbConfig: CanvasConfig;

  constructor(layout: CanvasLayout, config: CanvasConfig) {
    super(layout);
    this.cbConfig = config;
  }

  calculateDisplayScale(canvas?: Zoomed): number {
    return canvas?.canvasScale || 1;
  }

  getCanvasWidth(canvas?: Zoomed): number {
    return this.canvasWidth * this.calculateDisplayScale(canvas);
  }

  getCanvasHeight(canvas?: Zoomed): number {
    return this.canvasHeight * this.calculateDisplayScale(canvas);
  }

  getLeft(canvas?: Zoomed): number {
    return this.left * this.calculateDisplayScale(canvas);
  }

  getTop(canvas?: Zoomed): number {
    return this.top * this.calculateDisplayScale(canvas);
  }

  getPitchScale(canvas?: Zoomed): number {
    return this.pitchScale * this.calculateDisplayScale(canvas);
  }

  /** Returns the scale of end caps, or `otherwise` if the template has none. */
  getLineScale(otherwise: number): number {
    return this.lineScale || otherwise;
  }

  getIconScale(): number {
    return this.iconScale;
  }

  getYear(): number {
    return this.year === '2016' ? 2016 : 2015;
  }
}
