/*
 * Prepares one answer for its template: who wrote it, what is attached and whether it may be
 * marked as the top answer. These are computed from the `message` input and the shared
 * `ThreadPageState`, so they follow when the thread is read again. The host's classes reflect the
 * asker's authorship and the top position.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CommunityProfileComponent } from '../../ui/cards/community-profile.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { LuxonPipe } from '../../ui/pipes/luxon.pipe';
import type { ForumMessage } from '../answer-thread';
import { AddCommentComponent } from '../writing/add-comment.component';
import { MessageBodyComponent } from './message-body.component';
import { ThreadCommentsComponent } from './thread-comments.component';
import { ThreadPageState } from './thread-page-state';

/** One answer with its comments. The top answer is shown twice: above the others and among them. */
@Component({
  selector: 'app-thread-answer',
  imports: [
    AddCommentComponent,
    IconComponent,
    TranslatePipe,
    CommunityProfileComponent,
    LuxonPipe,
    MessageBodyComponent,
    ThreadCommentsComponent,
  ],
  host: { '[class.by-asker]': 'isByAsker()', '[class.top]': 'isTop()' },
  templateUrl: './thread-answer.component.html',
  styleUrl: './thread-answer.component.scss',
})
export class ThreadAnswerComponent {
  protected readonly page = inject(ThreadPageState);

  readonly message = input.required<ForumMessage>();
  readonly isTop = input(false);

  protected readonly isByAsker = computed(() => this.page.isByAsker(this.message()));
  /**
   * Looked up by message id, so both copies of the top answer get the same records. Undefined if
   * the map has no entry.
   */
  protected readonly content = computed(() =>
    this.page.content().get(this.message().forumMessageId),
  );
  /**
   * Comparing ids is needed besides `isTop`: with an `acceptedAnswerId` of 7, the copy of answer 7
   * among the others has `isTop` false, yet must not be offered again.
   */
  protected readonly canBecomeTop = computed(
    () =>
      !this.isTop() &&
      this.page.isAsker() &&
      this.message().forumMessageId !== this.page.thread()?.acceptedAnswerId,
  );
}
