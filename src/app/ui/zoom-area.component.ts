import {
  afterNextRender,
  afterRenderEffect,
  Component,
  DestroyRef,
  type ElementRef,
  inject,
  input,
  model,
  untracked,
  viewChild,
} from '@angular/core';
import { measureFingers } from './two-fingers';

const SMALLEST = 0.2;
const LARGEST = 4;
const STEP = 0.2;

/** A point of the page in px at scale 1, or of the window. */
interface Held {
  x: number;
  y: number;
}

/**
 * Shows a page at any scale in a box that scrolls as usual. Two fingers, or the wheel with Ctrl,
 * zoom around the point where they are. Texts on the page stay editable.
 */
@Component({
  selector: 'app-zoom-area',
  template: `
    <div #scroller class="scroller" tabindex="0" role="group" aria-label="Page">
      <div #sizer class="sizer">
        <div #sheet class="sheet"><ng-content /></div>
      </div>
    </div>
  `,
  styles: `
    :host {
      display: block;
      min-height: 0;
    }

    .scroller {
      height: 100%;
      overflow: auto;
      overscroll-behavior: contain;
      touch-action: pan-x pan-y;
    }

    .sizer {
      position: relative;
      margin: 0 auto;
    }

    .sheet {
      position: absolute;
      top: 0;
      left: 0;
      transform-origin: 0 0;
    }
  `,
})
export class ZoomAreaComponent {
  /** The scale until the user zooms. */
  readonly initialScale = input(1);
  /** The current scale. */
  readonly scale = model(1);
  readonly disabled = input(false);

  private hasZoomed = false;
  private readonly destroyed = inject(DestroyRef);
  private readonly scroller = viewChild.required<ElementRef<HTMLElement>>('scroller');
  private readonly sizer = viewChild.required<ElementRef<HTMLElement>>('sizer');
  private readonly sheet = viewChild.required<ElementRef<HTMLElement>>('sheet');

  constructor() {
    afterNextRender(() => {
      // Drawing at once would change more sizes, which Firefox and Safari report as an error.
      const sizes = new ResizeObserver(() => requestAnimationFrame(() => this.draw(this.scale())));
      sizes.observe(this.sheet().nativeElement);
      this.destroyed.onDestroy(() => sizes.disconnect());
      this.listen(this.scroller().nativeElement);
    });
    afterRenderEffect(() => {
      const scale = this.initialScale();
      if (!this.hasZoomed) untracked(() => this.fit(scale));
    });
  }

  /** Draws the page at another scale with the same part at the top. */
  private fit(scale: number): void {
    const scroller = this.scroller().nativeElement;
    const part = scroller.scrollTop / (scroller.scrollHeight || 1);
    this.draw(scale);
    scroller.scrollTop = part * scroller.scrollHeight;
  }

  /** Zooms one step in or out, around the middle of the visible part. */
  step(direction: 1 | -1): void {
    const { left, top, width, height } = this.scroller().nativeElement.getBoundingClientRect();
    const middle = { x: left + width / 2, y: top + height / 2 };
    this.zoomTo(this.scale() + direction * STEP, this.pointAt(middle), middle);
  }

  /** Applies the scale, and reserves the space that the page then takes. */
  private draw(scale: number): void {
    const sheet = this.sheet().nativeElement;
    const { style } = this.sizer().nativeElement;
    this.scale.set(scale);
    sheet.style.transform = `scale(${scale})`;
    style.width = `${sheet.offsetWidth * scale}px`;
    style.height = `${sheet.offsetHeight * scale}px`;
  }

  private pointAt({ x, y }: Held): Held {
    const { left, top } = this.sheet().nativeElement.getBoundingClientRect();
    const scale = this.scale();
    return { x: (x - left) / scale, y: (y - top) / scale };
  }

  /** Zooms, and scrolls so that `point` of the page is at `under` in the window. */
  private zoomTo(wanted: number, point: Held, under: Held): void {
    if (this.disabled()) return;
    this.hasZoomed = true;
    this.draw(Math.min(LARGEST, Math.max(SMALLEST, Math.round(wanted * 1000) / 1000)));
    const scale = this.scale();
    const { left, top } = this.sheet().nativeElement.getBoundingClientRect();
    this.scroller().nativeElement.scrollBy(
      left + point.x * scale - under.x,
      top + point.y * scale - under.y,
    );
  }

  private listen(scroller: HTMLElement): void {
    let pinch: { point: Held; scale: number; distance: number } | undefined;
    const options = { passive: false };
    const start = (event: TouchEvent) => {
      pinch = undefined;
      if (event.touches.length !== 2 || this.disabled()) return;
      event.preventDefault();
      const middle = measureFingers(event.touches);
      pinch = { point: this.pointAt(middle), scale: this.scale(), distance: middle.distance };
    };
    const move = (event: TouchEvent) => {
      if (!pinch || event.touches.length !== 2) return;
      if (event.cancelable) event.preventDefault();
      const middle = measureFingers(event.touches);
      this.zoomTo((pinch.scale * middle.distance) / pinch.distance, pinch.point, middle);
    };
    const wheel = (event: WheelEvent) => {
      if (!event.ctrlKey && !event.metaKey) return;
      event.preventDefault();
      const under = { x: event.clientX, y: event.clientY };
      const scale = this.scale() * Math.exp(-event.deltaY * 0.003);
      this.zoomTo(scale, this.pointAt(under), under);
    };
    scroller.addEventListener('touchstart', start, options);
    scroller.addEventListener('touchmove', move, options);
    scroller.addEventListener('wheel', wheel, options);
    // Otherwise Safari would zoom the whole app.
    scroller.addEventListener('gesturestart', (event) => event.preventDefault(), options);
  }
}
