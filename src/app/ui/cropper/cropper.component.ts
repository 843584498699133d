/*
 * Keeps the view that the user asked for in one signal and derives the allowed view, the box, the
 * transform and the preview from it. Nothing can be derived until both the stage and the picture
 * have been measured: the stage when the dialog has opened, the picture through ready. Each
 * control except reset computes its change from the allowed view or alters the wanted proportions,
 * and the derived values follow. Saving plans the crop from the same view and scene, draws it, and
 * then uploads it or closes the dialog with it.
 */
import {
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
import { TranslateService } from '@ngx-translate/core';
import { AlertService } from '../../core/alert.service';
import { ApiService } from '../../core/api.service';
import { sendAndConfirm } from '../../core/http/send-and-confirm';
import { LoadingOverlayService } from '../../core/loading-overlay.service';
import { IconComponent } from '../icon/icon.component';
import { injectClose } from '../modal/own-overlay';
import { cropKind } from './crop-kinds';
import {
  constrain,
  cropBox,
  type CropScene,
  type CropView,
  mirror,
  onStage,
  type Orientation,
  planCrop,
  type Size,
  START,
  turn,
  zoomTo,
} from './crop-view';
import { followFingers } from './fingers';
import { drawCrop, getRoundedCanvas, toImageData } from './surface';

/** Maximum width and height in px, unless an exact size is wanted. */
const LIMIT = 720;

/**
 * Crops a picture: the user drags, zooms, turns and mirrors it under a box of fixed proportions.
 * Then it is uploaded or returned.
 */
@Component({
  selector: 'lib-cropper',
  imports: [IconComponent],
  templateUrl: './cropper.component.html',
  styleUrls: ['./cropper-modal.scss', './cropper.component.scss'],
  encapsulation: ViewEncapsulation.None, // also styles the modal around it
})
export class CropperComponent {
  readonly inputImage = input.required<string>();
  /**
   * Sent along with an upload to say whose picture it is; unused when the picture only goes back
   * to the caller.
   */
  readonly updateId = input<number | string>('');
  readonly title = input('');
  /** Size of the wanted picture in px. */
  readonly width = input.required<number>();
  readonly height = input.required<number>();
  /**
   * A key of the table in crop-kinds.ts; for a key that isn't there, the caller gets the picture
   * as imageData.
   */
  readonly whose = input('');
  readonly roundCrop = input(false);
  /** If given, the user can switch between landscape and portrait. */
  readonly orientation = input<Orientation>();
  /**
   * Here it only switches the preview on: without it, preview stays undefined and no plan is
   * computed.
   */
  readonly showPreviewCss = input<string>();
  readonly fileName = input<string>();

  private readonly close = injectClose<object | undefined>();
  private readonly api = inject(ApiService);
  private readonly alerts = inject(AlertService);
  private readonly overlay = inject(LoadingOverlayService);
  private readonly texts = inject(TranslateService);
  private readonly destroyRef = inject(DestroyRef);

  private readonly stage = viewChild.required<ElementRef<HTMLElement>>('stage');
  private readonly picture = viewChild<ElementRef<HTMLImageElement>>('picture');
  /** Set when the dialog has opened, because the stage is measured then. */
  protected readonly myImage = signal('');
  protected readonly failed = signal(false);
  private readonly stageSize = signal<Size | undefined>(undefined);
  private readonly pictureSize = signal<Size | undefined>(undefined);
  /**
   * Writable, but starts again from the input whenever that changes.
   */
  protected readonly shownOrientation = linkedSignal(() => this.orientation());
  /**
   * The caller's size belongs to the caller's orientation. If 600 × 400 was asked for as
   * landscape, switching to portrait makes it 400 × 600. Without an orientation both sides are
   * undefined, so nothing is swapped.
   */
  private readonly wanted = computed((): Size => {
    const [width, height] = [this.width(), this.height()];
    const isSwapped = this.shownOrientation() !== this.orientation();
    return isSwapped ? { width: height, height: width } : { width, height };
  });
  /**
   * Undefined until both sizes are known; the values derived from it and save check for that. Only
   * pictures for a web site may leave part of the box empty.
   */
  private readonly scene = computed((): CropScene | undefined => {
    const [stage, picture, wanted] = [this.stageSize(), this.pictureSize(), this.wanted()];
    const isFree = 'site' in cropKind(this.whose());
    const aspectRatio = wanted.width / wanted.height;
    return stage && picture && { stage, picture, aspectRatio, isFree };
  });
  /**
   * May lie outside the allowed range, so read view instead. Because the limits are applied on
   * reading, a resized stage or another orientation needs no correction here.
   */
  private readonly chosen = signal<CropView>(START);

  protected readonly view = computed(() => {
    const scene = this.scene();
    return scene ? constrain(this.chosen(), scene) : START;
  });
  protected readonly box = computed(() => {
    const scene = this.scene();
    return scene && cropBox(scene);
  });
  /**
   * CSS applies the last function first: the picture is shifted by half its size, so that its
   * middle is where the matrix expects it.
   */
  protected readonly transform = computed(() => {
    const scene = this.scene();
    return scene ? `matrix(${onStage(this.view(), scene).join()}) translate(-50%, -50%)` : 'none';
  });
  /**
   * Uses the same limit as save does for pictures without an exact size, so both get the same
   * plan. The shift has no units, as in SVG, and is half the picture's own size, since the plan's
   * transform also starts from the picture's middle.
   */
  protected readonly preview = computed(() => {
    const scene = this.scene();
    if (!this.showPreviewCss() || !scene) return undefined;
    const { width, height, transform } = planCrop(this.view(), scene, { limit: LIMIT });
    const middle = `translate(${-scene.picture.width / 2} ${-scene.picture.height / 2})`;
    return { width, height, transform: `matrix(${transform.join()}) ${middle}` };
  });

  ionViewDidEnter(): void {
    const stage = this.stage().nativeElement;
    const measure = () =>
      this.stageSize.set({ width: stage.clientWidth, height: stage.clientHeight });
    const observer = new ResizeObserver(measure);
    observer.observe(stage);
    // The observer reports only later, but the size is needed now.
    measure();
    const stop = followFingers(stage, {
      drag: (dx, dy) => this.move(dx, dy),
      // The fingers report a factor, not a zoom: 1.5 at zoom 2 asks for 3.
      zoom: (growth, at) => this.zoom(this.view().zoom * growth, at),
    });
    this.destroyRef.onDestroy(() => {
      observer.disconnect();
      stop();
    });
    // Comes last, so that the stage has its size before the picture can load.
    this.myImage.set(this.inputImage());
  }

  /**
   * Takes the file's own pixels, not the size on the screen, because the scale and the size of the
   * result are computed from them.
   */
  protected ready({ naturalWidth: width, naturalHeight: height }: HTMLImageElement): void {
    this.pictureSize.set({ width, height });
  }

  // --- The controls ---------------------------------------------------------------------------

  protected move(dx: number, dy: number): void {
    // Starts from the allowed view, not from chosen. Otherwise a drag 100 px past the edge would
    // have to be undone by 100 px before the picture moved again.
    const view = this.view();
    this.chosen.set({ ...view, x: view.x + dx, y: view.y + dy });
  }

  /**
   * The lower bound keeps the growth in zoomTo positive. At zoom 0.1 with x = 100, asking for -0.1
   * would give a growth of -1 and throw the picture to x = -100; with the bound it goes to 10, and
   * view then raises the zoom to what is allowed.
   */
  protected zoom(zoom: number, at?: { x: number; y: number }): void {
    this.chosen.set(zoomTo(this.view(), Math.max(0.01, zoom), at));
  }

  /**
   * view is computed anew when it is read after the change, so the slider gets the final zoom. For
   * a 1000 × 500 picture on a 500 × 500 stage with a square box of 200, the least zoom is 0.8: a
   * slider moved to 0.5 jumps back to 0.8.
   */
  protected zoomUpdate(slider: HTMLInputElement): void {
    this.zoom(slider.valueAsNumber);
    // The picture has to fill the box, so the zoom may be larger than the slider asked for.
    slider.valueAsNumber = this.view().zoom;
  }

  protected adjust(step: number): void {
    this.zoom(this.view().zoom + step);
  }

  /**
   * The box keeps its shape, so a turned picture may need a larger zoom. A 1000 × 500 picture on a
   * 500 × 500 stage with a 400 × 200 box goes from zoom 1 to 1.6. Turning it back starts from 1.6.
   */
  protected rotate(quarters: 1 | -1): void {
    this.chosen.set(turn(this.view(), quarters));
  }

  protected mirror(axis: 'x' | 'y'): void {
    this.chosen.set(mirror(this.view(), axis));
  }

  /**
   * Leaves the chosen orientation as it is.
   */
  protected reset(): void {
    this.chosen.set(START);
  }

  /**
   * Changes the proportions of the box through wanted; the chosen view stays and is fitted to the
   * new box.
   */
  protected changeOrientation(orientation: Orientation): void {
    this.shownOrientation.set(orientation);
  }

  protected clear(): void {
    void this.close();
  }

  // --- Saving ---------------------------------------------------------------------------------

  protected async save(): Promise<void> {
    const scene = this.scene();
    const picture = this.picture()?.nativeElement;
    if (!scene || !picture) return;
    const kind = cropKind(this.whose());
    if ('site' in kind) {
      // A web site gets exactly the wanted size, even if the part in the box has fewer pixels.
      const output = this.wanted();
      // The box may reach beyond the picture here, so some of the surface can stay uncovered.
      // White is passed unless the name contains "png" in small letters, so also when there is no
      // name.
      const fill = this.fileName()?.includes('png') ? undefined : '#ffffff';
      const surface = this.rounded(
        drawCrop(picture, planCrop(this.view(), scene, { output }), fill),
      );
      const { makeSiteImage } = await import('./site-image');
      const image = await makeSiteImage(kind.site, surface, this.fileName(), this.updateId());
      await this.saveImage('/corvane/Websites/Upload.do', image.fields, image.compressedSize);
      return;
    }
    // Shrinks but never enlarges: a part of 1440 × 960 own pixels becomes 720 × 480, one of 300 ×
    // 200 stays as it is.
    const surface = this.rounded(drawCrop(picture, planCrop(this.view(), scene, { limit: LIMIT })));
    if ('upload' in kind) {
      const { upload, idField, dataField } = kind;
      // Base64 can contain +, / and =, which are escaped for the upload only; a caller who gets
      // imageData below receives it unescaped.
      const image = encodeURIComponent(toImageData(surface));
      await this.saveImage(upload, { [idField]: this.updateId(), [dataField]: image });
    } else if (kind.gives === 'canvas') {
      void this.close({ canvas: surface });
    } else {
      void this.close({ imageData: toImageData(surface) });
    }
  }

  private rounded(surface: HTMLCanvasElement): HTMLCanvasElement {
    return this.roundCrop() ? getRoundedCanvas(surface) : surface;
  }

  /** Keeps the dialog open if the upload fails, so that the user can press "Done" again. */
  private async saveImage(path: string, fields: object, compressedSize = 0): Promise<void> {
    // Some paths come with a leading slash and some without; this leaves exactly one.
    const request = this.api.kvJSONPost(`/${path.replace(/^\//, '')}`, fields, false);
    const saving = () => sendAndConfirm(request, { read: (address) => address.trim() });
    try {
      const data = await this.overlay.during(saving, { spinner: 'bubbles' });
      // The user may have switched it, so the caller is told which one the picture was cropped
      // for.
      const orientation = this.shownOrientation();
      void this.close({ data, compressedSize, orientation });
    } catch {
      await this.errorAlert();
    }
  }

  private async errorAlert(): Promise<void> {
    // The English sentence is the key itself, and ngx-translate by default returns the key if it
    // finds no translation.
    const text = (key: string) => this.texts.instant(key);
    await this.alerts.open({
      header: text('Whoops'),
      message: text('There was a problem- please try again'),
      buttons: [{ text: 'Cancel', role: 'cancel', cssClass: 'secondary' }, 'Okay'],
    });
  }
}
