import { NgTemplateOutlet } from '@angular/common';
import { ApplicationRef, Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { focusWhenReady } from '../../core/focus/opened';
import { CommunityProfileComponent } from '../../ui/cards/community-profile.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { CleanTextPipe } from '../../ui/pipes/clean-text.pipe';
import { LuxonPipe } from '../../ui/pipes/luxon.pipe';
import { type ForumMessage, isLive, isReported } from '../answer-thread';
import { AddCommentComponent } from '../writing/add-comment.component';
import { ThreadPageState } from './thread-page-state';

/** Comments on a question or an answer, with their replies. */
@Component({
  selector: 'app-thread-comments',
  imports: [
    AddCommentComponent,
    IconComponent,
    CleanTextPipe,
    CommunityProfileComponent,
    LuxonPipe,
    NgTemplateOutlet,
    TranslatePipe,
  ],
  templateUrl: './thread-comments.component.html',
  styleUrl: './thread-comments.component.scss',
})
export class ThreadCommentsComponent {
  private readonly app = inject(ApplicationRef);
  protected readonly page = inject(ThreadPageState);

  readonly message = input.required<ForumMessage>();
  /** Comments on the question can't have replies. */
  readonly takesReplies = input(true);
  /** Whether to show the comments' authors. */
  readonly showsAuthors = input(true);

  protected readonly isLive = isLive;
  protected readonly isReported = isReported;

  /** Replaces the button below the comment by the form for a reply, and focuses its field. */
  protected reply(event: Event, rootCommentId: number): void {
    const comment = (event.target as Element).closest('article');
    this.page.replyTo.set(rootCommentId);
    // The field must have the focus before the next key is pressed.
    this.app.tick();
    focusWhenReady(() => comment?.querySelector('textarea') ?? undefined);
  }
}
