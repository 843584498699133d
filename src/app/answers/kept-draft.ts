import { effect, inject, untracked } from '@angular/core';
import { BehaviorSubject } from 'rxjs';
import { KeptWordsService } from '../account/kept-words.service';

/**
 * Draft of a question or an answer; `{}` if there is none. It is kept after a reload, and only for
 * the user who wrote it.
 */
export class KeptDraft<Draft extends object> {
  private readonly kept = inject(KeptWordsService);
  private readonly drafts = new BehaviorSubject<Partial<Draft>>({});
  readonly current = this.drafts.asObservable();
  private isStored = false;

  constructor(private readonly place: string) {
    const follow = () => {
      const stored = this.kept.readFields<Draft>(place);
      untracked(() => this.hand(stored));
    };
    // The form that has asked for this service needs the draft at once.
    untracked(follow);
    effect(follow);
  }

  get latest(): Partial<Draft> {
    return this.drafts.value;
  }

  private hand(stored: Partial<Draft> | undefined): void {
    const isBegun = () => Object.keys(this.drafts.value).length > 0;
    // A stored draft that is gone was posted by another tab.
    if (this.isStored && !stored && isBegun()) this.drafts.next({});
    this.isStored = !!stored;
    if (stored && !isBegun()) this.drafts.next(stored);
  }

  update(draft: Partial<Draft>): void {
    this.drafts.next(draft);
    this.kept.keepFields(this.place, draft);
  }
}
