import { inject, Injectable, Injector } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { BackActionService } from '../../../ui/back-action.service';
import { injectClose } from '../../../ui/modal/own-overlay';
import { ask } from '../ask';
import type { PlanEnd } from '../../plan-in-work';
import { PlanDraftsService } from '../../plan-drafts.service';
import { PlannerEditingService } from '../editing/planner-editing.service';
import { PlanDocument } from '../plan-document';
import { SavePlan } from './save-plan';

/** The ways out of the editor. None loses what was typed. */
@Injectable()
export class LeavePlan {
  private readonly alerts = inject(AlertController);
  private readonly document = inject(PlanDocument);
  private readonly drafts = inject(PlanDraftsService);
  private readonly editing = inject(PlannerEditingService);
  private readonly saving = inject(SavePlan);
  private readonly closeWith = injectClose<PlanEnd | undefined>();
  private readonly injector = inject(Injector);
  private back: BackActionService | undefined;

  /** From now on the browser's and the phone's way back close the plan as its button does. */
  holdBack(): void {
    this.back = this.injector.get(BackActionService);
    this.back.pressed.subscribe(() => void this.close());
  }

  async close(): Promise<void> {
    this.editing.updateEditing();
    const { hasChanges, isEditing } = this.document;
    // A new plan that is not being edited any more would not wait at the edge of the page either.
    if (hasChanges() || (!isEditing() && this.document.isUnsent())) await this.askFirst();
    else await this.dismiss(this.document.work().isSaved ? 'left' : undefined);
  }

  /** The plan stays with whoever opened the editor. */
  async minimise(): Promise<void> {
    this.editing.updateEditing();
    await this.dismiss('minimised');
  }

  /** There is nothing to save or to come back to. */
  async leaveForGood(): Promise<void> {
    await this.drafts.drop(this.document.plan);
    await this.dismiss('left');
  }

  private async askFirst(): Promise<void> {
    const question = {
      header: 'Save changes?',
      message: 'You have unsaved changes, do you wish to save them before closing',
    };
    const answers = { discard: 'Discard changes & Exit', save: 'Save & Exit' };
    const answer = await ask(this.alerts, question, answers);
    if (answer === 'save' && (await this.saving.save())) await this.dismiss('left');
    if (answer === 'discard') await this.leaveForGood();
  }

  private async dismiss(end?: PlanEnd): Promise<void> {
    await this.back?.leave();
    await this.closeWith(end);
  }
}
