import {
  CdkFixedSizeVirtualScroll,
  CdkVirtualForOf,
  CdkVirtualScrollViewport,
} from '@angular/cdk/scrolling';
import { Component, computed, inject, input, output } from '@angular/core';
import { CloseMenuOnScrollDirective } from '../ui/directives/close-menu-on-scroll.directive';
import { FollowSizeDirective } from '../ui/directives/follow-size.directive';
import { RowKeysDirective } from '../ui/directives/row-keys.directive';
import { CapitalizeWordsPipe } from '../ui/pipes/capitalize-words.pipe';
import { TextScale } from '../ui/text-scale';
import { recordOf, type Result } from '../viewer/result-grids/result';
import type { AnswerThread } from './answer-thread';
import { QuestionHeaderComponent } from './question-header.component';

/** Height of a card's texts in px. Entries of the help centre have only a title. */
const TEXT_HEIGHT = 160;
const TITLE_HEIGHT = 68;
/** Height of the card's padding and border, and of the gap above it, in px. */
const PADDING_HEIGHT = 44;

/** A long list of questions that renders only the visible rows. */
@Component({
  selector: 'app-answer-search',
  imports: [
    CapitalizeWordsPipe,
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
        <article>
          <button
            type="button"
            class="open"
            [attr.aria-label]="thread.title | capitalizeWords"
            (click)="openAnswer.emit(index)"
          ></button>
          <app-question-header [answer]="thread" />
        </article>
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
  private readonly textScale = inject(TextScale).factor;
  protected readonly row = computed(() => {
    const textHeight = this.threads().some(({ question }) => question) ? TEXT_HEIGHT : TITLE_HEIGHT;
    return textHeight * this.textScale() + PADDING_HEIGHT;
  });
}
