/*
 * Draws one message: its text, or the editor while it is being edited, then the videos, drills and
 * plans that belong to it. Videos are found here in the text's own links, while the records of
 * drills and plans come in through `content`. `linked` is derived from the text and feeds both the
 * video list and `text`, which rewrites the links. A press in a drill or plan card leads to
 * `browse`, which opens a media browser. The thread, the end of editing and another try at the
 * attachments go through the shared `ThreadPageState`.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { loadWhenWanted } from '../../core/load-when-wanted';
import { PageMessageComponent } from '../../ui/page-message.component';
import { AnchorMePipe } from '../../ui/pipes/anchor-me.pipe';
import { CleanTextPipe } from '../../ui/pipes/clean-text.pipe';
import { RelatedNavModalService } from '../../ui/related/related-nav-modal.service';
import { MediaBrowserComponent } from '../../viewer/media-browser/media-browser.component';
import { DisplayPracticeComponent } from '../../viewer/player/display-practice.component';
import { type ForumMessage, isReported } from '../answer-thread';
import { EditAnswerTextComponent } from '../writing/edit-answer-text.component';
import {
  AttachedContentService,
  type AttachedRecord,
  slidesAround,
} from './attached-content.service';
import { FeaturedDrillComponent } from './featured-drill.component';
import { FeaturedSessionComponent } from './featured-session.component';
import { contentLinkedIn, shownMessage } from './message-links';
import { ThreadPageState } from './thread-page-state';

/** Text of a question or an answer, with its videos, drills, drawings and plans. */
@Component({
  selector: 'app-message-body',
  imports: [
    EditAnswerTextComponent,
    AnchorMePipe,
    CleanTextPipe,
    DisplayPracticeComponent,
    FeaturedDrillComponent,
    FeaturedSessionComponent,
    PageMessageComponent,
    TranslatePipe,
  ],
  template: `
    @if (isReported()) {
      <p class="reported">{{ reportedText() | translate }}</p>
    }
    @if (message().editing) {
      @defer (when hasEditor()) {
        <app-edit-answer-text
          [thread]="page.thread()!"
          [message]="message()"
          (closed)="page.edited($event)"
        />
      }
    } @else {
      <div class="words" dir="auto" [innerHTML]="text() | cleanText | anchorMe"></div>
    }
    @for (video of linked().videos; track video) {
      <app-display-practice [youtube]="video" />
    }
    @for (record of content(); track record) {
      @if (record.customPracticeId || record.practiceVariantId) {
        <app-featured-drill [drillData]="record" (browseMedia)="browse(record)" />
      } @else if (record.sessionEntityId) {
        <app-featured-session [session]="$any(record)" (browseMedia)="browse(record)" />
      }
    }
    @if (page.incomplete().has(message().forumMessageId)) {
      <app-page-message
        heading="The attachments did not load"
        button="Try again"
        [inLine]="true"
        (pressed)="page.completeContent()"
      />
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      gap: var(--space-3);
    }

    .words {
      overflow-wrap: anywhere;
    }

    .words ::ng-deep p:not(:last-child) {
      margin-bottom: var(--space-2);
    }

    /* Browsers draw hollow bullets, because the answers themselves are in a list. */
    .words ::ng-deep ul {
      list-style-type: disc;
    }

    .words ::ng-deep img {
      max-width: 100%;
    }

    .reported {
      color: var(--bad);
      font-size: var(--text-s);
    }

    app-display-practice {
      width: 100%;
      max-width: 480px;
    }
  `,
})
export class MessageBodyComponent {
  private readonly related = inject(RelatedNavModalService);
  private readonly site = inject(AttachedContentService).site;

  /**
   * Not provided in the root injector, so a component around this one must provide it.
   */
  protected readonly page = inject(ThreadPageState);

  readonly message = input.required<ForumMessage>();
  /**
   * Drawn in this order. A record with a `customPracticeId` or `practiceVariantId` becomes a drill
   * card even if it has a `sessionEntityId` too; one with none of the three draws nothing.
   */
  readonly content = input<readonly AttachedRecord[]>([]);
  /**
   * A translation key, not the text itself: the template sends it through `translate`.
   */
  readonly reportedText = input('answer.reportedComment');

  protected readonly hasEditor = loadWhenWanted(
    () => import('../writing/edit-answer-text.component'),
    () => !!this.message().editing,
  );
  /**
   * Inside the arrow function the name means the imported function; in the template it means this
   * signal.
   */
  protected readonly isReported = computed(() => isReported(this.message()));
  /**
   * The template draws just the videos from this. Plan ids and drill codes still matter, because
   * any find makes `shownMessage` replace links.
   */
  protected readonly linked = computed(() => contentLinkedIn(this.message().message, this.site));
  /**
   * Must get the result for the same message and site. If nothing was found the text stays as it
   * is; otherwise links become bold text, except those to questions.
   */
  protected readonly text = computed(() =>
    shownMessage(this.message().message, this.linked(), this.site),
  );

  /**
   * `record` comes from `content`, so the browser can start at it among its neighbours. The title
   * is the thread's, whichever message the record hangs on.
   */
  protected browse(record: AttachedRecord): void {
    void this.related.show(MediaBrowserComponent, {
      relatedTo: { type: 'answer', answer: { title: this.page.thread()?.title } },
      ...slidesAround(record, this.content()),
    });
  }
}
