import { Component, inject, input, signal } from '@angular/core';
import { UserAccountService } from '../../account/user-account.service';
import { ApiService } from '../../core/api.service';
import { hasValues } from '../../core/compare';
import { sendAndConfirm, failureMessage } from '../../core/http/send-and-confirm';
import { SETTINGS } from '../../core/settings';
import { injectErrorMessage } from '../../ui/error-message';
import { IconComponent } from '../../ui/icon/icon.component';
import { ModalBarComponent } from '../../ui/modal/modal-bar.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { STARS } from '../../ui/stars';
import type { AnswerThread, ForumMessage } from '../answer-thread';
import { ForumPostsService } from './forum-posts.service';

/** Marks an answer as the top answer, with one to five stars. */
@Component({
  selector: 'app-rate-top-answer',
  imports: [IconComponent, ModalBarComponent],
  template: `
    <app-modal-bar heading="Make Top Answer" (closed)="close()" />
    <p>
      Please give this answer a score depending on how well you think your question was answered.
    </p>
    <div class="stars" role="group" aria-label="Score">
      @for (star of stars; track star) {
        <button
          type="button"
          class="bare-button"
          [attr.aria-label]="star === 1 ? '1 star' : star + ' stars'"
          [attr.aria-pressed]="rating() === star"
          (pointerenter)="ratingIndicator.set(star)"
          (pointerleave)="ratingIndicator.set(0)"
          (click)="rating.set(star)"
        >
          <app-icon [name]="isLit(star) ? 'fas-star' : 'far-star'" />
        </button>
      }
    </div>
    <p class="trouble" role="status">{{ errorMessage() }}</p>
    <button
      type="button"
      class="wide-button main"
      [disabled]="!rating() || busy()"
      (click)="confirmTop()"
    >
      Confirm
    </button>
  `,
  styleUrls: ['../../item/rate/rate-dialog.scss', './rate-top-answer.component.scss'],
})
export class RateTopAnswerComponent {
  private readonly api = inject(ApiService);
  private readonly posts = inject(ForumPostsService);
  private readonly server = inject(SETTINGS).productionServer;
  private readonly user = inject(UserAccountService).currentUser().user;
  protected readonly close = injectClose<{ updated: true }>();

  readonly answer = input.required<AnswerThread>();
  readonly message = input.required<ForumMessage>();

  protected readonly stars = STARS;
  protected readonly rating = signal(0);
  /** The star under the pointer; 0 if there is none. */
  protected readonly ratingIndicator = signal(0);
  protected readonly busy = signal(false);
  protected readonly errorMessage = injectErrorMessage();

  protected isLit(star: number): boolean {
    return Math.max(this.rating(), this.ratingIndicator()) >= star;
  }

  protected async confirmTop(): Promise<void> {
    const { pageName, threadId, userAccount } = this.answer();
    const query = {
      userId: userAccount?.userAccountId,
      acceptedAnswerId: this.message().forumMessageId,
      onAjax: true,
      threadId,
      langCode: this.user?.userLangCode,
      page: pageName,
      score: this.rating(),
    };
    this.busy.set(true);
    this.errorMessage.show('');
    const address = `${this.server}/drills/Thread/SetThisAnswerAccepted.do`;
    const request = this.api.getKv<object>(address, query);
    try {
      await sendAndConfirm(request, {
        read: Boolean,
        find: async () => {
          const { acceptedAnswer } = await this.posts.read(threadId);
          const { acceptedAnswerId: forumMessageId, score: acceptedAnswerScore } = query;
          return hasValues(acceptedAnswer ?? {}, { forumMessageId, acceptedAnswerScore });
        },
      });
      await this.close({ updated: true });
    } catch (error) {
      const refused = 'The top answer was not saved. Please try again.';
      this.errorMessage.show(failureMessage(error, refused, 'the top answer was saved'));
    } finally {
      this.busy.set(false);
    }
  }
}
