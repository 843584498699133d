import { inject, Injectable } from '@angular/core';
import { AlertService } from '../../../core/alert.service';
import { inBold } from '../../../core/ionic/in-bold';
import { ToastService } from '../../../core/toast.service';
import { PlanDraftsService } from '../../plan-drafts.service';
import { PlannerEditingService } from '../editing/planner-editing.service';
import { PlanDocument } from '../plan-document';
import { InsertDiagram } from './insert-diagram';
import { LongRow } from './long-row';
import { RefreshPlan } from './refresh-plan';
import { SavePlan } from './save-plan';

/** Enters and leaves edit mode. Only one plan is edited at a time. */
@Injectable()
export class EditMode {
  private readonly alerts = inject(AlertService);
  private readonly toasts = inject(ToastService);
  private readonly planDocument = inject(PlanDocument);
  private readonly drafts = inject(PlanDraftsService);
  private readonly editing = inject(PlannerEditingService);
  private readonly insertion = inject(InsertDiagram);
  private readonly saving = inject(SavePlan);
  private readonly longRow = inject(LongRow);
  private readonly refreshing = inject(RefreshPlan);

  async startEdit(): Promise<void> {
    if (!(await this.settleMinimised())) return;
    await this.refreshing.refreshFirst();
    this.editing.updateEditing();
    this.planDocument.openPlan().isEditing.set(true);
    void this.toasts.presentToast('Edit Mode', undefined, 'bottom');
    void this.insertion.checkInsert();
  }

  stopEdit(): void {
    this.longRow.clear();
    this.editing.updateEditing();
    this.planDocument.openPlan().isEditing.set(false);
  }

  /** Asks whether to save or discard the minimised plan. Resolves to true if that is done. */
  private async settleMinimised(): Promise<boolean> {
    const { parent } = this.planDocument;
    const minimised = parent?.minimisedSubject.value;
    if (!parent || !minimised) return true;
    const { role } = await this.alerts.open({
      header: 'Minimised Session',
      subHeader: 'You can only edit one session at a time',
      message: `You have the session ${inBold(minimised.title ?? '')} minimised from editing previously please decide what you would like to do with it before continuing`,
      buttons: [
        { text: 'Cancel', role: 'cancel' },
        { text: 'Discard changes & continue', role: 'discard' },
        { text: 'Save changes & continue', role: 'save' },
      ],
    });
    if (role === 'save' && parent.hasMinimisedChanges()) return this.saving.save(minimised);
    if (role !== 'save' && role !== 'discard') return false;
    await this.drafts.drop(minimised);
    parent.discardMinimised();
    return true;
  }
}
