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
  private owner = untracked(this.kept.owner);

  constructor(private readonly place: string) {
    effect(() => {
      const owner = this.kept.owner();
      const stored = this.kept.readFields<Draft>(place);
      untracked(() => this.hand(owner, stored));
    });
  }

  get latest(): Partial<Draft> {
    return this.drafts.value;
  }

  private hand(owner: string, stored: Partial<Draft> | undefined): void {
    const isBegun = () => Object.keys(this.drafts.value).length > 0;
    if (owner !== this.owner && isBegun()) this.drafts.next({});
    this.owner = owner;
    if (stored && !isBegun()) this.drafts.next(stored);
  }

  update(draft: Partial<Draft>): void {
    this.drafts.next(draft);
    this.kept.keepFields(this.place, draft);
  }
}
