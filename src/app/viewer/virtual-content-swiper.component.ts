import { Component, input } from '@angular/core';
import type { BehaviorSubject, Observable } from 'rxjs';
import { CarouselComponent } from './carousel/carousel.component';
import type { ContentItem, MoreProps } from './content-item';

/** The one viewer in which every section opens its items, one swipe apart. */
@Component({
  selector: 'app-virtual-content-swiper',
  imports: [CarouselComponent],
  template: `
    <app-carousel [items]="content()" [initialIndex]="initialIndex()">
      <ng-template let-item>{{ item.contentType }}</ng-template>
    </app-carousel>
  `,
})
export class VirtualContentSwiperComponent {
  readonly content = input<ContentItem[]>([]);
  readonly initialIndex = input(0);
  readonly moreProps = input<MoreProps>();
  readonly swiperListener = input<BehaviorSubject<number>>();
  readonly contentObservable = input<Observable<ContentItem[]>>();
}
