import {
  CdkFixedSizeVirtualScroll,
  CdkVirtualForOf,
  CdkVirtualScrollViewport,
} from '@angular/cdk/scrolling';
import { Component, computed, input, output } from '@angular/core';
import { CloseMenuOnScrollDirective } from '../ui/directives/close-menu-on-scroll.directive';
import { FollowSizeDirective } from '../ui/directives/follow-size.directive';
import { RowKeysDirective } from '../ui/directives/row-keys.directive';
import { recordOf, type Result } from '../viewer/result-grids/result';
import type { AnswerThread } from './answer-thread';
import { QuestionHeaderComponent } from './question-header.component';

/**
 * Height of a row in px, with the gap above the card. Entries of the help centre have only a title.
 */
const ROW = 204;
const TITLE_ROW = 112;

/** A long list of questions that renders only the visible rows. */
@Component({
  selector: 'app-answer-search',
  imports: [
    CdkFixedSizeVirtualScroll,
    CdkVirtualForOf,
    CdkVirtualScrollViewport,
    CloseMenuOnScrollDirective,
    FollowSizeDirective,
    QuestionHeaderComponent,
    RowKeysDirective,
  ],
  template: `
    <cdk-virtual-scroll-viewport
      class="ion-content-scroll-host"
      appFollowSize
      appRowKeys
      closeMenuOnScroll
      [itemSize]="row()"
    >
      <div
        *cdkVirtualFor="let thread of threads(); let index = index"
        class="row"
        [style.height.px]="row()"
      >
        <button type="button" (click)="openAnswer.emit(index)">
          <app-question-header [answer]="thread" [hasProfile]="false" />
        </button>
      </div>
    </cdk-virtual-scroll-viewport>
  `,
  styleUrls: ['../ui/long-list.scss', './answer-search.component.scss'],
})
export class AnswerSearchComponent {
  readonly answerResults = input<readonly Result<AnswerThread>[] | null>();
  /** The entries are threads, not search results. */
  readonly isViewAll = input(false);
  /** Index of the question in the whole list. */
  readonly openAnswer = output<number>();

  protected readonly threads = computed(() =>
    (this.answerResults() ?? []).flatMap((entry) => recordOf(entry, this.isViewAll()) ?? []),
  );
  protected readonly row = computed(() =>
    this.threads().some(({ question }) => question) ? ROW : TITLE_ROW,
  );
}
