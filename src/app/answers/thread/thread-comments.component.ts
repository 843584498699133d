import { NgTemplateOutlet } from '@angular/common';
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CommunityProfileComponent } from '../../ui/cards/community-profile.component';
import { CleanTextPipe } from '../../ui/pipes/clean-text.pipe';
import { LuxonPipe } from '../../ui/pipes/luxon.pipe';
import { type ForumMessage, isLive, isReported } from '../answer-thread';
import { IconComponent } from '../../ui/icon/icon.component';
import { AddCommentComponent } from '../writing/add-comment.component';
import { ThreadDesk } from './thread-desk';

/** What others said to the question or to one of its answers, and the replies to that. */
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
  protected readonly desk = inject(ThreadDesk);

  readonly message = input.required<ForumMessage>();
  /** Below the question nobody replies to a comment. */
  readonly takesReplies = input(true);
  /** Comments on an answer by whoever asked stand without their authors. */
  readonly showsAuthors = input(true);

  protected readonly isLive = isLive;
  protected readonly isReported = isReported;
}
