import { inject, Service } from '@angular/core';
import { BehaviorSubject, type Observable } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import type { AnswerDraft } from './drafts';

/** Holds the answer being written while its author looks for something to attach. */
@Service()
export class AddAnswerService {
  private readonly drafts = new BehaviorSubject<AnswerDraft>({});
  /** `{}` while no draft is open. */
  readonly answerDraft = this.drafts.asObservable();

  constructor() {
    inject(UserAccountService).signingOut.subscribe(() => this.updateAnswerDraft({}));
  }

  getAnswerDraftUpdates(): Observable<AnswerDraft> {
    return this.answerDraft;
  }

  updateAnswerDraft(draft: AnswerDraft): void {
    this.drafts.next(draft);
  }
}
