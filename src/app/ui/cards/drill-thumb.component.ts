import { Component, computed, inject, input } from '@angular/core';
import { type PicturedItem, ThumbnailService } from '../../core/thumbnail.service';
import { PictureComponent } from './picture.component';

/** Picture of a drill from the library or from a plan. */
@Component({
  selector: 'app-drill-thumb',
  imports: [PictureComponent],
  host: { '[class]': 'asBackground() ? "as-background " + (drill()?.fileType ?? "") : ""' },
  template: `<app-picture [address]="imageUrl()" />`,
  styleUrl: './thumb.scss',
})
export class DrillThumbComponent {
  readonly drill = input<PicturedItem | null>();
  readonly size = input<100 | 150 | '100' | '150'>();
  /** Fills a box that is 200 px high, unless the list sets another height. */
  readonly asBackground = input(false);

  private readonly thumbnails = inject(ThumbnailService);
  protected readonly imageUrl = computed(() =>
    this.thumbnails.buildImageUrl(this.drill() ?? undefined, this.size()),
  );
}
