import {
  Component,
  computed,
  type ElementRef,
  inject,
  input,
  type OnDestroy,
  viewChild,
  ViewEncapsulation,
} from '@angular/core';
import Panzoom, { type PanzoomObject } from '@panzoom/panzoom';
import { isNativeApp } from '../../core/device/platform';
import { SETTINGS } from '../../core/settings';
import { IconComponent } from '../icon/icon.component';
import { injectClose } from '../modal/own-overlay';
import { fullPicture, type PicturedSketch } from '../sketch-picture';

/** Shows a picture in the whole window, where the user can zoom in. */
@Component({
  selector: 'app-image-preview',
  imports: [IconComponent],
  template: `
    <header>
      <button type="button" class="bare-button" aria-label="Close" (click)="close()">
        <app-icon name="far-times" />
      </button>
    </header>
    <div class="place">
      @if (address(); as address) {
        <img #picture [src]="address" [alt]="sketchData()?.title ?? ''" (load)="makeZoomable()" />
      }
    </div>
    @if (!isPhone) {
      <footer>
        <button
          type="button"
          class="bare-button"
          data-repeat
          aria-label="Zoom in"
          (click)="zoom?.zoomIn()"
        >
          <app-icon name="far-plus" />
        </button>
        <button
          type="button"
          class="bare-button"
          data-repeat
          aria-label="Zoom out"
          (click)="zoom?.zoomOut()"
        >
          <app-icon name="far-minus" />
        </button>
      </footer>
    }
  `,
  styleUrl: './image-preview.component.scss',
  encapsulation: ViewEncapsulation.None, // also styles the modal around it
})
export class ImagePreviewComponent implements OnDestroy {
  readonly sketchData = input<PicturedSketch & { title?: string }>();

  private readonly settings = inject(SETTINGS);
  protected readonly close = injectClose();
  private readonly picture = viewChild<ElementRef<HTMLImageElement>>('picture');
  protected readonly isPhone = isNativeApp();
  protected readonly address = computed(() => fullPicture(this.sketchData() ?? {}, this.settings));
  protected zoom: PanzoomObject | undefined;

  protected makeZoomable(): void {
    const picture = this.picture()?.nativeElement;
    if (!picture || this.zoom) return;
    this.zoom = Panzoom(picture, { maxScale: 5, minScale: 1, panOnlyWhenZoomed: true });
    picture.parentElement?.addEventListener('wheel', this.zoom.zoomWithWheel);
  }

  ngOnDestroy(): void {
    this.zoom?.destroy();
  }
}
