import { Component, computed, inject, input } from '@angular/core';
import { SETTINGS } from '../../core/settings';
import { IconComponent } from '../icon/icon.component';
import { OverlayService } from '../modal/overlay.service';
import { isWebVideo, isLarge, type PicturedSketch, sketchPicture } from '../sketch-picture';
import { PictureComponent } from './picture.component';

/** Picture of an item that a user made: a drawing, an animation, an upload or a video. */
@Component({
  selector: 'app-sketch-thumb',
  imports: [IconComponent, PictureComponent],
  host: { '[class.as-background]': 'asBackground()', '[class.video]': 'video()' },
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
  /** Use "b", "c" or "d" for smaller versions of the stored picture. */
  readonly size = input<string>();
  /** Fills a box that is 200 px high, unless the list sets another height. */
  readonly asBackground = input(false);
  /** Offers a button that shows large pictures in the whole window. */
  readonly zoomable = input(false);

  private readonly settings = inject(SETTINGS);
  private readonly overlays = inject(OverlayService);

  protected readonly imageUrl = computed(() => {
    const sketch = this.customPractice();
    return sketch ? sketchPicture(sketch, this.settings, this.size()) : undefined;
  });
  protected readonly video = computed(() => isWebVideo(this.customPractice() ?? {}));
  protected readonly canZoom = computed(
    () => this.zoomable() && !this.asBackground() && isLarge(this.customPractice() ?? {}),
  );

  /** Stops the tap from also opening the card or row around the picture. */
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
