/*
 * Shows the question that opens a thread, and renders nothing while the page state holds no thread
 * or one without a question. The data come from the injected ThreadPageState instead of inputs, so
 * the template follows its signals when a thread is loaded or redrawn. The options menu and the
 * watch button depend on takesPart(); the text, video, date, answer count and comments don't.
 */
import { Component, computed, inject } from '@angular/core';
import { CommunityProfileComponent } from '../../ui/cards/community-profile.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { CapitalizeWordsPipe } from '../../ui/pipes/capitalize-words.pipe';
import { LuxonPipe } from '../../ui/pipes/luxon.pipe';
import { AnswersHomeService } from '../lists/answers-home.service';
import { HelpVideoComponent } from './help-video.component';
import { MessageBodyComponent } from './message-body.component';
import { ThreadCommentsComponent } from './thread-comments.component';
import { ThreadPageState } from './thread-page-state';
import { WatchButtonComponent } from './watch/watch-button.component';

/** The question at the top of a thread, with its author and comments. */
@Component({
  selector: 'app-thread-question',
  imports: [
    CapitalizeWordsPipe,
    CommunityProfileComponent,
    HelpVideoComponent,
    IconComponent,
    LuxonPipe,
    MessageBodyComponent,
    ThreadCommentsComponent,
    WatchButtonComponent,
  ],
  template: `
    @let shown = page.thread();
    @if (shown?.question; as question) {
      <h2>
        <app-icon name="fas-quote-left" />
        {{ shown?.title | capitalizeWords }}
      </h2>
      <div class="asker">
        <app-community-profile [user]="shown?.userAccount ?? question.userAccount" />
        @if (page.takesPart()) {
          <button
            type="button"
            class="bare-button"
            aria-label="Options for the question"
            (click)="page.options($event, {})"
          >
            <app-icon name="far-ellipsis-v" />
          </button>
        }
      </div>
      <app-message-body
        [message]="question"
        [content]="content()"
        reportedText="answer.reportedQuestion"
      />
      @if (video(); as helpVideo) {
        <app-help-video [video]="helpVideo" />
      }
      <footer>
        <time>{{ question.datePosted | luxon: 'threadDate' }}</time>
        <span>
          {{ shown?.answersCount === 1 ? '1 answer' : shown?.answersCount + ' answers' }}
        </span>
        @if (page.takesPart()) {
          <app-watch-button [threadId]="shown!.threadId" />
        }
      </footer>
      <app-thread-comments [message]="question" [takesReplies]="false" />
    }
  `,
  styleUrl: './thread-question.component.scss',
})
export class ThreadQuestionComponent {
  private readonly lists = inject(AnswersHomeService);
  protected readonly page = inject(ThreadPageState);
  /**
   * Without a thread this is undefined and videoAbout() isn't called. The template then leaves out
   * the video.
   */
  protected readonly video = computed(() => {
    const thread = this.page.thread();
    return thread && this.lists.videoAbout(thread);
  });
  /**
   * Attached items are stored in a map by message id, so question 12 gets the entry for 12.
   * Without a thread or question, the lookup falls back to the id -1. A missing entry becomes an
   * empty list, so the message body gets an array even before the items are loaded.
   */
  protected readonly content = computed(
    () => this.page.content().get(this.page.thread()?.question?.forumMessageId ?? -1) ?? [],
  );
}
