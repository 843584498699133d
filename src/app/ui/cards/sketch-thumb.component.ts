import { Component, computed, inject, input } from '@angular/core';
import { OverlayService } from '../modal/overlay.service';
import { SETTINGS } from '../../core/settings';
import { IconComponent } from '../icon/icon.component';
import { isFilm, isLarge, type PicturedSketch, sketchPicture } from '../sketch-picture';
import { PictureComponent } from './picture.component';

/** The picture of an item that a user made: a drawing, an animation, an upload, a film. */
@Component({
  selector: 'app-sketch-thumb',
  imports: [IconComponent, PictureComponent],
  host: { '[class.as-background]': 'asBackground()', '[class.film]': 'film()' },
  template: `
    <app-picture [address]="imageUrl()" />
    @if (canZoom()) {
      <button type="button" class="bare-button" aria-label="Enlarge" (click)="enlarge($event)">
        <app-icon name="far-expand" />
      </button>
    }
  `,
  styleUrl: './thumb.scss',
  styles: `
    :host-context(app-display-practice).as-background {
      --picture-fit: contain;

      height: 100%;
    }

    :host-context(app-clipboard).as-background {
      height: 100%;
    }

    button {
      display: var(--zoom, inline-flex);
      position: absolute;
      right: var(--space-1);
      bottom: var(--space-1);
      border-radius: var(--corner);
      background: var(--shade);
      color: var(--ink-inverse);
    }
  `,
})
export class SketchThumbComponent {
  readonly customPractice = input.required<PicturedSketch | null | undefined>();
  /** The stored picture has smaller forms: "b", "c" and "d". */
  readonly size = input<string>();
  /** Fills a box, 200 px high unless its list says otherwise. */
  readonly asBackground = input(false);
  /** Offers the whole picture over the page where it is larger than its place. */
  readonly zoomable = input(false);

  private readonly settings = inject(SETTINGS);
  private readonly overlays = inject(OverlayService);

  protected readonly imageUrl = computed(() => {
    const sketch = this.customPractice();
    return sketch ? sketchPicture(sketch, this.settings, this.size()) : undefined;
  });
  protected readonly film = computed(() => isFilm(this.customPractice() ?? {}));
  protected readonly canZoom = computed(
    () => this.zoomable() && !this.asBackground() && isLarge(this.customPractice() ?? {}),
  );

  /** The card or row around the picture must not take this for its own tap. */
  protected async enlarge(event: Event): Promise<void> {
    event.stopPropagation();
    event.preventDefault();
    const { ImagePreviewComponent } = await import('./image-preview.component');
    await this.overlays.open({
      component: ImagePreviewComponent,
      componentProps: { sketchData: this.customPractice() },
      cssClass: 'image-preview',
    });
  }
}
