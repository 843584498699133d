/*
 * Shows an `ActivityList` as rows and keeps the row mark in step with the viewer that a tap opens.
 * Positions in the viewer flow back through a subject, which moves the mark and asks the list for
 * older pages. Records loaded that way, or by scrolling, flow through an effect into the open
 * viewer. Rows and slides are counted differently, since some records have no slide, so the code
 * matches them by record object. The list comes from the parent, which must also start it.
 */
import { Component, DestroyRef, effect, ElementRef, inject, input, signal } from '@angular/core';
import type { InfiniteScrollCustomEvent } from '@ionic/angular';
import { IonInfiniteScroll } from '@ionic/angular/ion-infinite-scroll';
import { IonInfiniteScrollContent } from '@ionic/angular/ion-infinite-scroll-content';
import { BehaviorSubject } from 'rxjs';
import { injectUser } from '../../account/signed-in';
import { AnalyticsService } from '../../core/analytics.service';
import type { InteractionNotification } from '../../item/notification/interaction-notification';
import { NotificationItemComponent } from '../../item/notification/notification-item.component';
import { BackNavigationService } from '../../ui/back-navigation.service';
import { PageMessageComponent } from '../../ui/page-message.component';
import type { ContentItem } from '../../viewer/content-item';
import { HomeViewerService } from '../home-viewer.service';
import { scrollToRow, whenShownAgain } from '../scroll-to-row';
import type { ActivityList } from './activity-list';
import { questionOf, slidesOf } from './activity-slides';

const SCROLL_MS = 300;
/** How long the last opened row stays marked after the viewer has closed, in ms. */
const MARKED_MS = 800;

/** A list of coaches' activity. A tap on a row opens its item. */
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
      @if (isGeneral() && record.contentType === 'ForumMessage') {
        <div class="record"></div>
      } @else {
        <app-notification-item
          class="record"
          [class.selected]="$index === shownRow()"
          [attr.aria-current]="$index === shownRow() || null"
          [not]="record"
          [personal]="false"
          [viewedMillis]="record.viewedMillis"
          [currentUser]="user()"
          (clicked)="open($index)"
        />
      }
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
    } @else if (!list().records()?.length) {
      <app-page-message
        heading="No activity yet"
        text="What coaches of this sport comment on, share and like will show here."
      />
    }
    @if (list().records()?.length && !list().isComplete()) {
      <ion-infinite-scroll threshold="100px" (ionInfinite)="loadOlder($event)">
        <ion-infinite-scroll-content loadingSpinner="bubbles" loadingText="Loading more data..." />
      </ion-infinite-scroll>
    }
  `,
  styles: `
    :host {
      display: block;
    }

    app-notification-item {
      contain-intrinsic-size: auto 90px;
      content-visibility: auto;
    }

    /* The row that is open in the viewer. */
    .selected {
      outline: 3px solid var(--action);
      outline-offset: -3px;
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
  private readonly analytics = inject(AnalyticsService);
  private readonly backNavigation = inject(BackNavigationService);
  private readonly viewer = inject(HomeViewerService);
  /**
   * Rows ask this list for more pages or a retry, but never call `begin` on it.
   */
  readonly list = input.required<ActivityList>();
  /** Whether the list is about all coaches. Then answers are shown only with their questions. */
  readonly isGeneral = input(false);
  protected readonly user = injectUser();
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  /** Index of the row that is open in the viewer, or was last. */
  protected readonly shownRow = signal(-1);
  /** The slides of the open viewer. */
  private content: BehaviorSubject<ContentItem[]> | undefined;

  /**
   * `whenShownAgain` gets the host element here, and its stop function runs on destroy, so that
   * the watching doesn't outlive the component.
   */
  constructor() {
    const stopWatching = whenShownAgain(this.host, () => {
      void this.scrollToShownRow();
      setTimeout(() => this.shownRow.set(-1), MARKED_MS);
    });
    inject(DestroyRef).onDestroy(stopWatching);
    // Add older records to the open viewer when they are loaded.
    effect(() => {
      // Reading the list and its records here makes the effect run again after each page.
      // `content` is a plain field, so opening a viewer doesn't trigger it.
      const slides = slidesOf(this.list().records() ?? []);
      const { content } = this;
      // A list that was renewed on a new day has other records.
      const isSame = content?.value[0]?.not === slides[0]?.not;
      // Slides are only appended, so positions in the open viewer stay valid. With 8 slides open
      // and 11 after loading, the last 3 are added. A page without new slides emits nothing.
      if (content && isSame && slides.length > content.value.length)
        content.next([...content.value, ...slides.slice(content.value.length)]);
    });
  }

  /**
   * Scrolls to the row that is open in the viewer. On a phone, this happens after the viewer has
   * closed.
   */
  private async scrollToShownRow(): Promise<void> {
    // Each record renders one element with the class `record`, even a hidden forum comment, so the
    // record's index is also its index here. An index of -1 finds no row. The lookup comes before
    // the first await, so a later reset of the mark doesn't affect it.
    const row = this.host.querySelectorAll('.record')[this.shownRow()];
    const area = await this.host.closest('ion-content')?.getScrollElement();
    // A hidden scroll area has no height, and then nothing is scrolled.
    if (row && area?.clientHeight) scrollToRow(area, row, SCROLL_MS);
  }

  protected loadOlder(event: InfiniteScrollCustomEvent): void {
    this.list().loadMore();
    // `loadMore` returns nothing to wait for, so the spinner ends after a fixed time. If the page
    // is still loading then, a further scroll event does no harm, because the list ignores
    // `loadMore` while loading.
    setTimeout(() => void event.target.complete(), 500);
  }

  /**
   * Opens the viewer at the tapped record. A record without a slide leads to its question instead,
   * or does nothing if it has none.
   */
  protected async open(index: number): Promise<void> {
    // A function, because the list grows while the viewer is open and the subscription below needs
    // the current records.
    const records = (): readonly InteractionNotification[] => this.list().records() ?? [];
    const record = records()[index];
    const content = new BehaviorSubject(slidesOf(records()));
    // Slide and row numbers can differ. With a drill, a comment on an answer and a question, a tap
    // on row 2 opens slide 1.
    const initialIndex = content.value.findIndex(({ not }) => not === record);
    if (initialIndex < 0) {
      const question = questionOf(record);
      if (question) void this.backNavigation.leaveFor(question, 'forward');
      return;
    }
    const shown = new BehaviorSubject(initialIndex);
    // Kept so that a stopped opening can bring back the earlier mark and slides.
    const before = { row: this.shownRow(), content: this.content };
    this.content = content;
    // Must be set before the subscription, which runs at once with the initial position. The row
    // is then already the shown one, and the list doesn't scroll on opening.
    this.shownRow.set(index);
    if (this.isGeneral()) this.analytics.logEvent('opened_activity_content');
    shown.subscribe((position) => {
      // The result is -1 if the list no longer holds this record, and then no row is marked.
      const row = records().findIndex((one) => one === content.value[position]?.not);
      if (row !== this.shownRow()) {
        this.shownRow.set(row);
        void this.scrollToShownRow();
      }
      // Loads ahead from the third last slide on: with 10 slides, from position 7. The list itself
      // ignores the call while it is loading or complete.
      if (position >= content.value.length - 3) this.list().loadMore();
    });
    const isOpen = await this.viewer.open(
      {
        content: content.value,
        initialIndex,
        moreProps: { fromActivity: true },
        swiperListener: shown,
        contentObservable: content,
      },
      'Activity',
    );
    // The user has stopped the opening, or another row is still opening.
    if (isOpen || this.content !== content) return;
    this.shownRow.set(before.row);
    this.content = before.content;
  }
}
