import { ElementRef, inject, Injectable } from '@angular/core';
import { AlertService } from '../../../core/alert.service';
import { shareRunningCall } from '../../../core/share-running-call';
import { leaveOnBack } from '../../../ui/modal/close-dialog';
import { injectClose } from '../../../ui/modal/own-overlay';
import type { PlanEnd } from '../../open-plan';
import { PlanDraftsService } from '../../plan-drafts.service';
import { PlannerEditingService } from '../editing/planner-editing.service';
import { PlanDocument } from '../plan-document';
import { SavePlan } from './save-plan';

/** Closes or minimises the editor without losing typed text. */
@Injectable()
export class LeavePlan {
  private readonly alerts = inject(AlertService);
  private readonly planDocument = inject(PlanDocument);
  private readonly drafts = inject(PlanDraftsService);
  private readonly editing = inject(PlannerEditingService);
  private readonly saving = inject(SavePlan);
  private readonly closeWith = injectClose<PlanEnd | undefined>();
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;

  /** Makes the browser's and the phone's Back button close the plan like its own button. */
  closeOnBack(): void {
    leaveOnBack(this.host, () => this.close());
  }

  readonly close = shareRunningCall(async (): Promise<void> => {
    this.editing.updateEditing();
    const { hasChanges, isEditing } = this.planDocument;
    // Ask about a new plan too if it isn't in edit mode, because it would not be minimised.
    if (hasChanges() || (!isEditing() && this.planDocument.isUnsent())) await this.askFirst();
    else await this.closeWith(this.planDocument.openPlan().isSaved ? 'left' : undefined);
  });

  /** Closes the editor, but keeps the plan as minimised. */
  async minimise(): Promise<void> {
    this.editing.updateEditing();
    await this.closeWith('minimised');
  }

  /** Closes the editor and removes the plan's draft. */
  async leaveForGood(): Promise<void> {
    await this.drafts.drop(this.planDocument.plan);
    await this.closeWith('left');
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
    if (role === 'save') {
      if (await this.saving.save()) await this.closeWith('left');
      // Without a connection, this is the way out that loses nothing. No title means that the user
      // was asked for one and cancelled.
      else if (this.planDocument.plan.title) await this.minimise();
    }
    if (role === 'discard') await this.leaveForGood();
  }
}
