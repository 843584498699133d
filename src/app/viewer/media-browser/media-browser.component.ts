import { Component, input } from '@angular/core';
import type { ContentItem } from '../content-item';
import { VirtualContentSwiperComponent } from '../virtual-content-swiper.component';
import type { RelatedTo } from './related-to';

/** Related items in the content viewer, under a header that says what they belong to. */
@Component({
  selector: 'app-media-browser',
  imports: [VirtualContentSwiperComponent],
  template: `
    <app-virtual-content-swiper [content]="content()" [initialIndex]="initialIndex()" />
  `,
})
export class MediaBrowserComponent {
  readonly content = input<ContentItem[]>([]);
  readonly initialIndex = input(0);
  readonly relatedTo = input.required<RelatedTo>();
}
