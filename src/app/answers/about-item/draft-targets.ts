import { inject, Service } from '@angular/core';
import { firstValueFrom, map } from 'rxjs';
import { UserActionService } from '../../account/user-action.service';
import { type HandedItem, type AddTarget, recordOf } from '../../item/sections';
import { BackNavigationService } from '../../ui/back-navigation.service';
import { AddAnswerService } from '../add-answer.service';
import { threadAddress } from '../answer-thread';
import { AskModalService } from '../ask-question/ask-modal.service';
import { AskQuestionService } from '../ask-question.service';

/** Opens the form for a question, or its open draft, with the item attached. */
@Service()
export class QuestionTarget implements AddTarget {
  private readonly asking = inject(AskModalService);
  private readonly userActions = inject(UserActionService);
  readonly isWaiting = inject(AskQuestionService).questionDraft.pipe(map(({ draft }) => !!draft));

  take(item: HandedItem): void {
    if (!('plan' in item)) this.userActions.recordUserAction('askQuestionWithDrill');
    const attachment = recordOf(item);
    void this.asking.open({ attachment, hasAttachment: true, fromAnswers: false });
  }
}

/** Attaches an item to the answer being written, and returns to that answer. */
@Service()
export class AnswerTarget implements AddTarget {
  private readonly answers = inject(AddAnswerService);
  private readonly backNavigation = inject(BackNavigationService);
  readonly isWaiting = this.answers.answerDraft.pipe(map(({ draft }) => !!draft));

  async take(item: HandedItem): Promise<void> {
    const { answer, url } = await firstValueFrom(this.answers.answerDraft);
    const attachment = recordOf(item);
    this.answers.updateAnswerDraft({ answer, hasAttachment: true, attachment, url, draft: true });
    await this.backNavigation.leaveFor(threadAddress({ pageName: url }), 'root');
  }
}
