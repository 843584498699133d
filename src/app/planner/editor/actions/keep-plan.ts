import { DestroyRef, effect, inject, Injectable, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { auditTime } from 'rxjs';
import { UserAccountService } from '../../../account/user-account.service';
import { ownerOf } from '../../../account/user-record';
import { PlanDraftsService } from '../../plan-drafts.service';
import { PlanSaveService } from '../../plan-save.service';
import { PlannerEditingService } from '../editing/planner-editing.service';
import { PlanDocument } from '../plan-document';

/** After a letter, until the text is written down; ms. */
const SOON = 100;

/** Writes the unsaved plan down on the device at every change. */
@Injectable()
export class KeepPlan {
  private readonly document = inject(PlanDocument);
  private readonly editing = inject(PlannerEditingService);
  private readonly drafts = inject(PlanDraftsService);
  private readonly saves = inject(PlanSaveService);
  /** Whoever signs in later has plans of their own. */
  private readonly owner = ownerOf(inject(UserAccountService).currentUser());

  constructor() {
    effect(() => {
      // Each change lays the page out anew; the first letter of a text is one, too.
      this.document.page();
      this.document.hasChanges();
      untracked(() => this.write());
    });
    this.editing.letters
      .pipe(auditTime(SOON), takeUntilDestroyed())
      .subscribe(() => this.writeText());
    // A phone may end an app that is out of sight without a further word, and once a page is being
    // left, the store takes nothing more.
    const listeners = new AbortController();
    for (const end of ['visibilitychange', 'beforeunload']) {
      addEventListener(end, () => this.writeText(), { signal: listeners.signal, capture: true });
    }
    inject(DestroyRef).onDestroy(() => {
      this.write();
      listeners.abort();
    });
  }

  private write(): void {
    const { document, drafts, owner, saves } = this;
    if (!document.isUnsent()) return;
    drafts.keep(owner, document.plan, { plan: document.plan, ...saves.stateOf(document.plan) });
    this.writeText();
  }

  private writeText(): void {
    const text = this.editing.typedText();
    if (text) this.drafts.keepText(this.document.plan, text);
  }
}
