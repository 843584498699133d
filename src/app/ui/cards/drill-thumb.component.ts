import { Component, computed, inject, input } from '@angular/core';
import { type PicturedItem, ThumbnailService } from '../../core/thumbnail.service';
import { PictureComponent } from './picture.component';

/** The picture of a library drill, also of one as a plan holds it. */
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
  /** Fills a box, 200 px high unless its list says otherwise. */
  readonly asBackground = input(false);

  private readonly thumbnails = inject(ThumbnailService);
  protected readonly imageUrl = computed(() =>
    this.thumbnails.buildImageUrl(this.drill() ?? undefined, this.size()),
  );
}
