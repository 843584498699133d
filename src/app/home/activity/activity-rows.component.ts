import { Component, inject, input } from '@angular/core';
import type { InfiniteScrollCustomEvent } from '@ionic/angular';
import { IonInfiniteScroll } from '@ionic/angular/ion-infinite-scroll';
import { IonInfiniteScrollContent } from '@ionic/angular/ion-infinite-scroll-content';
import { BehaviorSubject } from 'rxjs';
import { injectUser } from '../../account/signed-in';
import type { InteractionNotification } from '../../item/notification/interaction-notification';
import { NotificationItemComponent } from '../../item/notification/notification-item.component';
import { PageMessageComponent } from '../../ui/page-message.component';
import { HomeViewerService } from '../home-viewer.service';
import type { ActivityList } from './activity-list';
import { slidesOf } from './activity-slides';

/** A list of what coaches did; a row opens what it tells of. */
@Component({
  selector: 'app-activity-rows',
  imports: [
    IonInfiniteScroll,
    IonInfiniteScrollContent,
    NotificationItemComponent,
    PageMessageComponent,
  ],
  template: `
    @for (record of list().records(); track record.interactionNotificationId) {
      <app-notification-item
        [not]="record"
        [personal]="false"
        [viewedMillis]="record.viewedMillis"
        [currentUser]="user()"
        (clicked)="open($index)"
      />
    }
    @if (list().state() === 'failed') {
      <app-page-message
        heading="The activity could not be loaded"
        button="Try again"
        (pressed)="list().tryAgain()"
      />
    } @else if (!list().records()) {
      <div role="status" aria-label="Loading">
        @for (row of [1, 2, 3, 4, 5, 6]; track row) {
          <div class="row"><i class="shape"></i><b class="shape"></b></div>
        }
      </div>
    }
    @if (list().records()?.length && !list().isComplete()) {
      <ion-infinite-scroll threshold="100px" (ionInfinite)="loadOlder($event)">
        <ion-infinite-scroll-content loadingSpinner="bubbles" loadingText="Loading more data..." />
      </ion-infinite-scroll>
    }
  `,
  styles: `
    app-notification-item {
      contain-intrinsic-size: auto 90px;
      content-visibility: auto;
    }

    .row {
      display: flex;
      height: 90px;
      align-items: center;
      padding: 0 var(--space-4);
      gap: var(--space-4);
    }

    i {
      width: 50px;
      height: 50px;
      border-radius: 50%;
    }

    b {
      height: 16px;
      flex: 1;
    }
  `,
})
export class ActivityRowsComponent {
  private readonly viewer = inject(HomeViewerService);
  readonly list = input.required<ActivityList>();
  protected readonly user = injectUser();

  protected loadOlder(event: InfiniteScrollCustomEvent): void {
    this.list().loadMore();
    setTimeout(() => void event.target.complete(), 500);
  }

  protected open(index: number): void {
    const records = (): readonly InteractionNotification[] => this.list().records() ?? [];
    const shown = new BehaviorSubject(index);
    const content = new BehaviorSubject(slidesOf(records()));
    shown.subscribe((position) => {
      if (position >= records().length - 3) this.list().loadMore();
      const slides = slidesOf(records());
      if (slides.length > content.value.length) content.next(slides);
    });
    void this.viewer.open(
      {
        content: content.value,
        initialIndex: index,
        moreProps: { fromActivity: true },
        swiperListener: shown,
        contentObservable: content,
      },
      'Activity',
    );
  }
}
