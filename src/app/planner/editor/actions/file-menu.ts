import { inject, Injectable, signal } from '@angular/core';
import { UserAccountService } from '../../../account/user-account.service';
import { isOwn } from '../../../account/user-record';
import { fileChoices, type PlanAction, withPublicLink } from '../../options/plan-choices';
import { PlanOptionsService } from '../../options/plan-options.service';
import { PlannerEditingService } from '../editing/planner-editing.service';
import { PlanDocument } from '../plan-document';
import { DuplicatePlan } from './duplicate-plan';
import { EditMode } from './edit-mode';
import { LeavePlan } from './leave-plan';
import { SavePlan } from './save-plan';

/** The menu of the open plan. */
@Injectable()
export class FileMenu {
  private readonly account = inject(UserAccountService);
  private readonly options = inject(PlanOptionsService);
  private readonly planDocument = inject(PlanDocument);
  private readonly editing = inject(PlannerEditingService);
  private readonly mode = inject(EditMode);
  private readonly leaving = inject(LeavePlan);
  private readonly copies = inject(DuplicatePlan);
  private readonly saving = inject(SavePlan);

  readonly isOpen = signal(false);

  async open(event: Event, isStaff: boolean): Promise<void> {
    this.editing.updateEditing();
    const { plan, isEditing, hasChanges } = this.planDocument;
    // A copy of somebody else's plan still names its author until it is saved.
    const isOwner = !(plan.sessionEntityId > 0) || isOwn(plan, this.account.currentUser());
    const choices = fileChoices(withPublicLink(plan, isOwner), {
      isOwner,
      isStaff,
      isEditing: isEditing(),
      hasChanges: hasChanges(),
    });
    this.isOpen.set(true);
    const action = await this.options.choose(event, choices);
    this.isOpen.set(false);
    if (action) await this.run(action);
  }

  private async run(action: PlanAction): Promise<void> {
    const { planDocument } = this;
    const { plan, parent } = planDocument;
    const own: { [Key in PlanAction]?: () => unknown } = {
      editPlan: () => this.mode.startEdit(),
      stopEdit: () => this.mode.stopEdit(),
      duplicate: () => this.copies.duplicate(),
      close: () => this.leaving.close(),
      mobilePreview: () => parent?.mobilePreview(plan),
      delete: async () => {
        if (await this.options.delete(plan)) await this.leaving.leaveForGood();
      },
    };
    if (own[action]) return void (await own[action]());
    // Printing and sharing use the saved version.
    if (planDocument.isUnsent() && !(await this.saving.save())) return;
    await this.options.run(action, planDocument.plan);
  }
}
