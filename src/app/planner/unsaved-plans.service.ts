import { inject, Service } from '@angular/core';
import { UserAccountService } from '../account/user-account.service';
import { ownerOf } from '../account/user-record';
import { AlertService } from '../core/alert.service';
import type { SessionEntityBean } from '../plan/session-plan';
import { type DraftAnswer, type PlanDraft, PlanDraftsService } from './plan-drafts.service';
import { PlanSaveService } from './plan-save.service';

/** Offers to continue with plans that were closed before they were saved. */
@Service()
export class UnsavedPlansService {
  private readonly account = inject(UserAccountService);
  private readonly alerts = inject(AlertService);
  private readonly drafts = inject(PlanDraftsService);
  private readonly saves = inject(PlanSaveService);

  /**
   * Returns the unsaved version of a plan that is being opened, merged with the server's version.
   * Without `stored`, returns a plan that was never saved. Undefined if there is none or the user
   * doesn't want it.
   */
  async offer(
    stored?: SessionEntityBean,
    minimised?: SessionEntityBean,
  ): Promise<SessionEntityBean | undefined> {
    const owner = ownerOf(this.account.currentUser());
    const decide = (draft: PlanDraft) => this.decide(draft);
    const draft = await this.drafts.restore(owner, stored, minimised, decide);
    if (draft) this.saves.resume(draft, stored);
    return draft?.plan;
  }

  /** Returns the unsaved plan that was being edited when the app was last closed. */
  async last(): Promise<SessionEntityBean | undefined> {
    const draft = await this.drafts.takeLast(ownerOf(this.account.currentUser()));
    if (draft) this.saves.resume(draft);
    return draft?.plan;
  }

  /** Asks whether the user still wants a restored plan, and removes its draft if not. */
  async askFor(plan: SessionEntityBean): Promise<DraftAnswer> {
    const answer = await this.decide({ plan });
    if (answer === 'discard') await this.discard(plan);
    return answer;
  }

  /** Removes the plan's draft from the device. */
  async discard(plan: SessionEntityBean): Promise<void> {
    await this.drafts.drop(plan);
  }

  private async decide({ plan }: PlanDraft): Promise<DraftAnswer> {
    const { role } = await this.alerts.open({
      header: 'Unsaved Plan',
      message: `“${plan.title || 'Untitled'}” was left before it was saved. Carry on with it?`,
      buttons: [
        { text: 'Cancel', role: 'cancel' },
        { text: 'Discard it', role: 'discard' },
        { text: 'Carry on', role: 'carryOn' },
      ],
    });
    return role === 'discard' || role === 'carryOn' ? role : 'later';
  }
}
