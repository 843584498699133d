import { Service, signal } from '@angular/core';
import type { Observable } from 'rxjs';
import type { AnswerThread } from './answer-thread';
import type { AnswerDraft } from './drafts';
import { KeptDraft } from './kept-draft';
import { isDraftFor } from './writing/thread-names';

/** Holds the draft of an answer while the user looks for something to attach. */
@Service()
export class AddAnswerService {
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

  /**
   * Opens or closes the draft for this question, if there is one. A closed draft keeps what was
   * attached for the next time.
   */
  setOpen(thread: Pick<AnswerThread, 'pageName'>, isOpen: boolean): void {
    if (this.hasDraftFor(thread)) this.draft.update({ ...this.draft.latest, draft: isOpen });
  }

  endDraftFor(thread: Pick<AnswerThread, 'pageName'>): void {
    if (this.hasDraftFor(thread)) this.draft.update({});
  }
}
