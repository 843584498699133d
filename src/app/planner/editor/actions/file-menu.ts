import { inject, Injectable, signal } from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { PlannerEditingService } from '../editing/planner-editing.service';
import { PlanDocument } from '../plan-document';
import { DuplicatePlan } from './duplicate-plan';
import { EditMode } from './edit-mode';
import { LeavePlan } from './leave-plan';
import { SavePlan } from './save-plan';

/** What can be done with the open plan as a whole. */
@Injectable()
export class FileMenu {
  private readonly sheets = inject(ActionSheetController);
  private readonly document = inject(PlanDocument);
  private readonly editing = inject(PlannerEditingService);
  private readonly mode = inject(EditMode);
  private readonly saving = inject(SavePlan);
  private readonly leaving = inject(LeavePlan);
  private readonly copies = inject(DuplicatePlan);

  readonly isOpen = signal(false);

  async open(canEdit: boolean): Promise<void> {
    this.editing.updateEditing();
    const isEditing = this.document.isEditing();
    const choices = {
      ...(isEditing && !this.document.hasChanges() && { stopEdit: 'Stop Editing' }),
      ...(isEditing && this.document.hasChanges() && { save: 'Save', close: 'Close' }),
      ...(canEdit && !isEditing && { editPlan: 'Edit Plan', duplicate: 'Duplicate' }),
    };
    const sheet = await this.sheets.create({
      buttons: Object.entries(choices).map(([role, text]) => ({ role, text })),
    });
    this.isOpen.set(true);
    await sheet.present();
    const { role } = await sheet.onDidDismiss();
    this.isOpen.set(false);
    if (role) await this.run(role);
  }

  private async run(choice: string): Promise<void> {
    const actions: Record<string, () => unknown> = {
      editPlan: () => this.mode.startEdit(),
      stopEdit: () => this.mode.stopEdit(),
      duplicate: () => this.copies.duplicate(),
      save: () => this.saving.save(),
      close: () => this.leaving.close(),
    };
    await actions[choice]?.();
  }
}
