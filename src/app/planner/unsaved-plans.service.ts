import { inject, Service } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { UserAccountService } from '../account/user-account.service';
import { ownerOf } from '../account/user-record';
import type { SessionEntityBean } from '../plan/session-plan';
import { ask } from './editor/ask';
import { type DraftAnswer, type PlanDraft, PlanDraftsService } from './plan-drafts.service';
import { PlanSaveService } from './plan-save.service';

/** Offers to continue with plans that were closed before they were saved. */
@Service()
export class UnsavedPlansService {
  private readonly account = inject(UserAccountService);
  private readonly alerts = inject(AlertController);
  private readonly drafts = inject(PlanDraftsService);
  private readonly saves = inject(PlanSaveService);

  constructor() {
    this.account.signingOut.subscribe((waitFor) => waitFor(this.drafts.forgetOpen()));
  }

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
    const draft = await this.drafts.takeUp(owner, stored, minimised, decide);
    if (draft) this.saves.resume(draft, stored);
    return draft?.plan;
  }

  /** Returns the plan that was being edited when the app was last closed. */
  async last(): Promise<{ plan: SessionEntityBean; isChanged: boolean } | undefined> {
    const owner = ownerOf(this.account.currentUser());
    const draft = await this.drafts.takeLast(owner);
    const open = await this.drafts.takeOpen(owner);
    if (!draft) {
      if (open) this.saves.begin(open);
      return open && { plan: open, isChanged: false };
    }
    if (open) this.drafts.leaveOpen(open);
    this.saves.resume(draft);
    return { plan: draft.plan, isChanged: true };
  }

  /** Asks whether the user still wants a restored plan, and removes its draft if not. */
  async askFor(plan: SessionEntityBean): Promise<DraftAnswer> {
    const answer = await this.decide({ plan });
    if (answer === 'discard') await this.discard(plan);
    return answer;
  }

  /** Forgets a plan that the user has left. An unsaved draft stays. */
  leave(plan: SessionEntityBean): void {
    this.drafts.leaveOpen(plan);
  }

  /** Removes the plan's draft from the device. */
  async discard(plan: SessionEntityBean): Promise<void> {
    await this.drafts.drop(plan);
  }

  private async decide({ plan }: PlanDraft): Promise<DraftAnswer> {
    const question = {
      header: 'Unsaved Plan',
      message: `“${plan.title || 'Untitled'}” was left before it was saved. Carry on with it?`,
    };
    const answers = { discard: 'Discard it', carryOn: 'Carry on' };
    return (await ask(this.alerts, question, answers)) ?? 'later';
  }
}
