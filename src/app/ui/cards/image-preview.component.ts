/*
 * Keeps the position and zoom of the picture in one signal, `view`, from which the CSS transform
 * is computed. Fingers, arrow keys, buttons and window resizing all end in `show`, which limits
 * the position before storing it. The address starts as the full picture and changes to the
 * smaller one if loading fails.
 */
import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  signal,
  viewChild,
  ViewEncapsulation,
} from '@angular/core';
import { isNativeApp } from '../../core/device/platform';
import { SETTINGS } from '../../core/settings';
import { type CropView, START, within, zoomTo } from '../cropper/crop-view';
import { followFingers } from '../cropper/fingers';
import { IconComponent } from '../icon/icon.component';
import { injectClose } from '../modal/own-overlay';
import { fullPicture, type PicturedSketch, sketchPicture } from '../sketch-picture';

/**
 * From a zoom of 1, five presses of the button give about 4.48; the sixth would give 6.05 and is
 * cut to 5.
 */
const MAX_ZOOM = 5;
/** Growth of the picture for each press of a button. */
const STEP = 1.35;
/** How far each arrow key moves an enlarged picture, in px. */
const MOVES: Record<string, [x: number, y: number]> = {
  ArrowLeft: [80, 0],
  ArrowRight: [-80, 0],
  ArrowUp: [0, 80],
  ArrowDown: [0, -80],
};

/** Shows a picture in the whole window, where the user can zoom in. */
@Component({
  selector: 'app-image-preview',
  imports: [IconComponent],
  host: { '(window:resize)': 'move(0, 0)', '(keydown)': 'moveByKey($event)' },
  template: `
    <header>
      <button type="button" class="bare-button" aria-label="Close" (click)="close()">
        <app-icon name="far-times" />
      </button>
    </header>
    <div #container class="place">
      @if (address(); as address) {
        <img
          #picture
          draggable="false"
          [src]="address"
          [alt]="sketchData()?.title ?? ''"
          [style.transform]="transform()"
          (error)="showSmaller()"
        />
      }
    </div>
    @if (!isPhone) {
      <footer>
        <button
          type="button"
          class="bare-button"
          data-repeat
          aria-label="Zoom in"
          aria-description="The arrow keys move an enlarged picture."
          (click)="zoom(step)"
        >
          <app-icon name="far-plus" />
        </button>
        <button
          type="button"
          class="bare-button"
          data-repeat
          aria-label="Zoom out"
          (click)="zoom(1 / step)"
        >
          <app-icon name="far-minus" />
        </button>
      </footer>
    }
  `,
  styleUrl: './image-preview.component.scss',
  encapsulation: ViewEncapsulation.None, // also styles the modal around it
})
export class ImagePreviewComponent {
  readonly sketchData = input<PicturedSketch & { title?: string }>();

  private readonly settings = inject(SETTINGS);
  protected readonly close = injectClose();
  private readonly host = viewChild.required<ElementRef<HTMLElement>>('container');
  private readonly picture = viewChild<ElementRef<HTMLImageElement>>('picture');
  protected readonly isPhone = isNativeApp();
  protected readonly step = STEP;
  /**
   * Lets `showSmaller` override the address until `sketchData` changes, which brings back the full
   * picture.
   */
  protected readonly address = linkedSignal(() =>
    fullPicture(this.sketchData() ?? {}, this.settings),
  );
  private readonly view = signal(START);
  protected readonly transform = computed(() => {
    const { x, y, zoom } = this.view();
    // The order matters: with `translate` first, x and y remain screen pixels at every zoom.
    return `translate(${x}px, ${y}px) scale(${zoom})`;
  });

  constructor() {
    const destroyRef = inject(DestroyRef);
    // The container element exists only once the view has rendered. `destroyRef` is fetched
    // before, while injection is still possible.
    afterNextRender(() => {
      const stop = followFingers(this.host().nativeElement, {
        drag: (dx, dy) => this.move(dx, dy),
        zoom: (growth, at) => this.zoom(growth, at),
      });
      destroyRef.onDestroy(stop);
    });
  }

  /** The page has already loaded this picture, so it is available offline, too. */
  protected showSmaller(): void {
    // If this picture fails as well, the same address is set again; the signal doesn't change, so
    // no endless loop of attempts starts.
    this.address.set(sketchPicture(this.sketchData() ?? {}, this.settings));
  }

  /**
   * Called with (0, 0) when the window is resized, which only applies the limits for the new size.
   */
  protected move(dx: number, dy: number): void {
    const view = this.view();
    this.show({ ...view, x: view.x + dx, y: view.y + dy });
  }

  protected moveByKey(event: KeyboardEvent): void {
    const by = MOVES[event.key];
    // Other keys keep their normal effect, such as Tab and Enter on the buttons.
    if (!by) return;
    event.preventDefault();
    this.move(...by);
  }

  protected zoom(growth: number, at?: { x: number; y: number }): void {
    const view = this.view();
    // Limits the zoom to between 1 and `MAX_ZOOM`, so the picture never gets smaller than its
    // laid-out size. The buttons pass no point `at`.
    this.show(zoomTo(view, Math.max(1, Math.min(MAX_ZOOM, view.zoom * growth)), at));
  }

  /** Keeps the picture in the middle, except for what doesn't fit into the window. */
  private show(view: CropView): void {
    const picture = this.picture()?.nativeElement;
    if (!picture) return;
    const element = this.host().nativeElement;
    // `offsetWidth` ignores the transform, hence the multiplication: a picture laid out 400 px
    // wide counts as 800 px at a zoom of 2.
    this.view.set({
      ...view,
      x: within(view.x, picture.offsetWidth * view.zoom, element.clientWidth),
      y: within(view.y, picture.offsetHeight * view.zoom, element.clientHeight),
    });
  }
}
