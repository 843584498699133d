import { Component, computed, inject, input } from '@angular/core';
import { CommunityProfileComponent } from '../../ui/cards/community-profile.component';
import { LuxonPipe } from '../../ui/pipes/luxon.pipe';
import type { ForumMessage } from '../answer-thread';
import { IconComponent } from '../../ui/icon/icon.component';
import { AddCommentComponent } from '../writing/add-comment.component';
import { TranslatePipe } from '@ngx-translate/core';
import { MessageBodyComponent } from './message-body.component';
import { ThreadCommentsComponent } from './thread-comments.component';
import { ThreadDesk } from './thread-desk';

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
  protected readonly desk = inject(ThreadDesk);

  readonly message = input.required<ForumMessage>();
  readonly isTop = input(false);

  protected readonly isByAsker = computed(() => this.desk.isByAsker(this.message()));
  protected readonly content = computed(() =>
    this.desk.content().get(this.message().forumMessageId),
  );
  protected readonly canBecomeTop = computed(
    () =>
      !this.isTop() &&
      this.desk.isAsker() &&
      this.message().forumMessageId !== this.desk.thread()?.acceptedAnswerId,
  );
}
