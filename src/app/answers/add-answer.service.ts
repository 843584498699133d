import { Service, signal } from '@angular/core';
import type { Observable } from 'rxjs';
import type { AnswerThread } from './answer-thread';
import type { AnswerDraft } from './drafts';
import { KeptDraft } from './kept-draft';
import { isDraftFor } from './writing/thread-names';

/** Holds the answer being written while its author looks for something to attach. */
@Service()
export class AddAnswerService {
  private readonly draft = new KeptDraft<AnswerDraft>('answer draft');
  /** `{}` while no draft is open. */
  readonly answerDraft = this.draft.current;

  /** Its editor stands in the page, wherever the thread is open. */
  readonly isInView = signal(false);

  getAnswerDraftUpdates(): Observable<AnswerDraft> {
    return this.answerDraft;
  }

  updateAnswerDraft(draft: AnswerDraft): void {
    this.draft.update(draft);
  }

  /** Ends the draft of an answer to this question. All questions share one draft, so another one's stays. */
  endDraftFor(thread: AnswerThread): void {
    if (isDraftFor(thread, this.draft.latest)) this.draft.update({});
  }
}
