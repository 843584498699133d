import { inject, Service, signal } from '@angular/core';
import type { Observable } from 'rxjs';
import { AlertService } from '../core/alert.service';
import type { AnswerThread } from './answer-thread';
import type { AnswerDraft } from './drafts';
import { KeptDraft } from './kept-draft';
import { isDraftFor } from './writing/thread-names';

/** Holds the draft of an answer while the user looks for something to attach. */
@Service()
export class AddAnswerService {
  private readonly alerts = inject(AlertService);
  private readonly draft = new KeptDraft<AnswerDraft>('answer draft');
  /** `{}` while no draft is open. */
  readonly answerDraft = this.draft.current;

  /** Whether the editor of the answer is visible. */
  readonly isInView = signal(false);

  getAnswerDraftUpdates(): Observable<AnswerDraft> {
    return this.answerDraft;
  }

  updateAnswerDraft(draft: AnswerDraft): void {
    this.draft.update(draft);
  }

  /** Whether the draft answers this question. There is one draft for all questions. */
  hasDraftFor(thread: Pick<AnswerThread, 'pageName'>): boolean {
    return isDraftFor(thread, this.draft.latest);
  }

  endDraftFor(thread: Pick<AnswerThread, 'pageName'>): void {
    if (this.hasDraftFor(thread)) this.draft.update({});
  }

  /**
   * Asks about the draft for a question that was deleted. It could never be posted, but would offer
   * its way back for ever.
   */
  async offerToEnd(thread: Pick<AnswerThread, 'pageName'>): Promise<void> {
    const text = 'This question has been deleted. Discard your answer?';
    const isDiscarded = await this.alerts.confirm(text, 'Question Deleted', 'Discard', 'Keep');
    if (isDiscarded) this.endDraftFor(thread);
  }
}
