import { DestroyRef, effect, inject, Injectable, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { auditTime } from 'rxjs';
import { UserAccountService } from '../../../account/user-account.service';
import { ownerOf } from '../../../account/user-record';
import { PlanDraftsService } from '../../plan-drafts.service';
import { PlanSaveService } from '../../plan-save.service';
import { PlannerEditingService } from '../editing/planner-editing.service';
import { PlanDocument } from '../plan-document';

/** Delay between typing and storing the text (ms). */
const TYPING_DELAY_MS = 100;

/** Stores the plan on the device while it is edited. */
@Injectable()
export class KeepPlan {
  private readonly planDocument = inject(PlanDocument);
  private readonly editing = inject(PlannerEditingService);
  private readonly drafts = inject(PlanDraftsService);
  private readonly saves = inject(PlanSaveService);
  /** Read once, because another user may sign in while the editor is open. */
  private readonly owner = ownerOf(inject(UserAccountService).currentUser());

  constructor() {
    effect(() => {
      // Read these signals to run at each change. The first typed letter changes `hasChanges`.
      this.planDocument.page();
      this.planDocument.hasChanges();
      untracked(() => this.write());
    });
    this.editing.letters
      .pipe(auditTime(TYPING_DELAY_MS), takeUntilDestroyed())
      .subscribe(() => this.writeText());
    // Phones may end an app in the background without notice, and a page that is closing has no
    // time to write the whole plan, only the short text.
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
    const { planDocument, drafts, owner, saves } = this;
    if (!planDocument.isUnsent()) return;
    drafts.keep(owner, planDocument.plan, {
      plan: planDocument.plan,
      ...saves.stateOf(planDocument.plan),
    });
    this.writeText();
  }

  private writeText(): void {
    const text = this.editing.typedText();
    if (text) this.drafts.keepText(this.planDocument.plan, text);
  }
}
