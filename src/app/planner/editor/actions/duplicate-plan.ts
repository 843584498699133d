import { inject, Injectable } from '@angular/core';
import { duplicatePlan } from '../../../plan/plan-edits';
import { PlannerEditingService } from '../editing/planner-editing.service';
import { PlanDocument } from '../plan-document';
import { EditMode } from './edit-mode';

/** Replaces the plan in the editor by a copy. Saving the copy creates a new plan. */
@Injectable()
export class DuplicatePlan {
  private readonly planDocument = inject(PlanDocument);
  private readonly editing = inject(PlannerEditingService);
  private readonly mode = inject(EditMode);

  async duplicate(): Promise<void> {
    this.editing.updateEditing();
    this.planDocument.show(duplicatePlan(this.planDocument.plan), true);
    await this.mode.startEdit();
  }
}
