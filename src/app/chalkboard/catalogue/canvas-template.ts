import type { CanvasLayout } from './canvas-layouts';

/** What was known of the device when a drawing was begun; it travels with stored drawings. */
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

/** The canvas in use, as far as templates know it. */
interface Zoomed {
  canvasScale?: number;
}

/** A copy of the layout's own fields. */
const LayoutCopy = class {
  constructor(layout: CanvasLayout) {
    Object.assign(this, layout);
  }
} as new (layout: CanvasLayout) => CanvasLayout;

/** One drawing surface as an editor uses it; its values are its own and may be changed. */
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

  /** How large the caps of lines are. */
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
