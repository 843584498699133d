import { inject, Injectable, Injector } from '@angular/core';
import { AlertService } from '../../../core/alert.service';
import { BackActionService } from '../../../ui/back-action.service';
import { injectClose } from '../../../ui/modal/own-overlay';
import type { PlanEnd } from '../../plan-in-work';
import { PlanDraftsService } from '../../plan-drafts.service';
import { PlannerEditingService } from '../editing/planner-editing.service';
import { PlanDocument } from '../plan-document';
import { SavePlan } from './save-plan';

/** Closes or minimises the editor without losing typed text. */
@Injectable()
export class LeavePlan {
  private readonly alerts = inject(AlertService);
  private readonly document = inject(PlanDocument);
  private readonly drafts = inject(PlanDraftsService);
  private readonly editing = inject(PlannerEditingService);
  private readonly saving = inject(SavePlan);
  private readonly closeWith = injectClose<PlanEnd | undefined>();
  private readonly injector = inject(Injector);
  private back: BackActionService | undefined;

  /** Makes the browser's and the phone's back button close the plan like its own button. */
  holdBack(): void {
    this.back = this.injector.get(BackActionService);
    this.back.pressed.subscribe(() => void this.close());
  }

  async close(): Promise<void> {
    this.editing.updateEditing();
    const { hasChanges, isEditing } = this.document;
    // Ask about a new plan too if it isn't in edit mode, because it would not be minimised.
    if (hasChanges() || (!isEditing() && this.document.isUnsent())) await this.askFirst();
    else await this.dismiss(this.document.work().isSaved ? 'left' : undefined);
  }

  /** Closes the editor, but keeps the plan as minimised. */
  async minimise(): Promise<void> {
    this.editing.updateEditing();
    await this.dismiss('minimised');
  }

  /** Closes the editor and removes the plan's draft. */
  async leaveForGood(): Promise<void> {
    await this.drafts.drop(this.document.plan);
    await this.dismiss('left');
  }

  private async askFirst(): Promise<void> {
    const { role } = await this.alerts.open({
      header: 'Save changes?',
      message: 'You have unsaved changes, do you wish to save them before closing',
      buttons: [
        { text: 'Cancel', role: 'cancel' },
        { text: 'Discard changes & Exit', role: 'discard' },
        { text: 'Save & Exit', role: 'save' },
      ],
    });
    if (role === 'save' && (await this.saving.save())) await this.dismiss('left');
    if (role === 'discard') await this.leaveForGood();
  }

  private async dismiss(end?: PlanEnd): Promise<void> {
    await this.back?.leave();
    await this.closeWith(end);
  }
}
