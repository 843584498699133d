import { computed, effect, inject, Service, signal, untracked } from '@angular/core';
import { BehaviorSubject, type Observable } from 'rxjs';
import { TextDraftsService } from '../account/text-drafts.service';
import type { AnswerThread } from './answer-thread';
import type { AnswerDraft } from './drafts';
import { isDraftFor } from './writing/thread-names';

/** Key under which the device stores the draft. */
const DRAFT_KEY = 'answer draft';

/** Holds the draft of an answer while the user looks for something to attach. */
@Service()
export class AddAnswerService {
  private readonly textDrafts = inject(TextDraftsService);
  private readonly draft = computed(() => this.textDrafts.readFields<AnswerDraft>(DRAFT_KEY) ?? {});
  private readonly drafts = new BehaviorSubject<AnswerDraft>(untracked(this.draft));
  /** `{}` if there is none. */
  readonly answerDraft = this.drafts.asObservable();
  /** Whether the editor of the answer is visible. */
  readonly isInView = signal(false);

  constructor() {
    effect(() => this.drafts.next(this.draft()));
  }

  getAnswerDraftUpdates(): Observable<AnswerDraft> {
    return this.answerDraft;
  }

  updateAnswerDraft(draft: AnswerDraft): void {
    this.textDrafts.keepFields(DRAFT_KEY, draft);
  }

  /** Whether the draft answers this question. There is one draft for all questions. */
  hasDraftFor(thread: Pick<AnswerThread, 'pageName'>): boolean {
    return isDraftFor(thread, untracked(this.draft));
  }

  /**
   * Opens or closes the draft for this question, if there is one. A closed draft keeps what was
   * attached for the next time.
   */
  setOpen(thread: Pick<AnswerThread, 'pageName'>, isOpen: boolean): void {
    if (this.hasDraftFor(thread))
      this.updateAnswerDraft({ ...untracked(this.draft), draft: isOpen });
  }

  endDraftFor(thread: Pick<AnswerThread, 'pageName'>): void {
    if (this.hasDraftFor(thread)) this.updateAnswerDraft({});
  }
}
