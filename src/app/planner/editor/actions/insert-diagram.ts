import { inject, Injectable } from '@angular/core';
import { ToastService } from '../../../core/toast.service';
import type { InsertTarget } from '../../../plan/insert-target';
import { blockKeyAt, findBlock } from '../../../plan/layout/block-key';
import { blockAt, type PlanPosition, rowAt } from '../../../plan/layout/positions';
import { addDiagram, withoutDeleted } from '../../../plan/plan-edits';
import type { SectionPracticeBean, SessionPracticeBean } from '../../../plan/session-plan';
import { OverlayService } from '../../../ui/modal/overlay.service';
import { CopyDrillNotesComponent } from '../../copy-notes/copy-drill-notes.component';
import { type Attachment, hasNotes } from '../../copy-notes/drill-notes';
import { PlannerEditingService } from '../editing/planner-editing.service';
import { PlanDocument } from '../plan-document';
import { LeavePlan } from './leave-plan';
import { NextItem } from './next-item';
import { SavePlan } from './save-plan';

/** How long the message about a missing block is shown (ms). */
const GONE_MS = 5000;

/**
 * Inserts a drill or a user's own item into a block: the editor is minimised while the user picks
 * one elsewhere in the app.
 */
@Injectable()
export class InsertDiagram {
  private readonly overlays = inject(OverlayService);
  private readonly toasts = inject(ToastService);
  private readonly planDocument = inject(PlanDocument);
  private readonly editing = inject(PlannerEditingService);
  private readonly saving = inject(SavePlan);
  private readonly leaving = inject(LeavePlan);
  private readonly next = inject(NextItem);

  async choose(target: InsertTarget): Promise<void> {
    this.editing.updateEditing();
    const { planDocument, saving, leaving } = this;
    const { plan } = planDocument;
    const blockKey = blockKeyAt(plan, positionIn(target));
    await planDocument.parent?.startInsert(
      { ...target, blockKey, sportCodeId: plan.sportCodeId },
      {
        get hasChanges() {
          return planDocument.hasChanges();
        },
        save: async () => {
          if (!(await saving.save(undefined, true))) return false;
          // The save may have merged other people's changes, which can delete the block.
          const exists = !!blockKey && !!findBlock(planDocument.plan, blockKey);
          // Keeps a draft, so that the plan still waits here if the phone ends the app meanwhile.
          if (exists) planDocument.markChanged();
          else void this.sayGone();
          return exists;
        },
        minimise: () => leaving.minimise(),
      },
    );
  }

  /**
   * Inserts the item that the user has picked for this plan, if any, after asking which of its
   * texts to copy. If the user closes that question, it is asked again when the plan is next
   * edited.
   */
  async checkInsert(): Promise<void> {
    const targets = this.planDocument.parent?.insertTargetSubject;
    const target = targets?.value;
    if (!targets || !target?.attachment) return;
    const { attachment, blockKey } = target;
    const { plan } = this.planDocument;
    const position = blockKey ? findBlock(plan, blockKey) : positionIn(target);
    const row = position && rowAt(plan, position);
    if (row && hasNotes(attachment) && !(await this.copyNotes(attachment, row))) return;
    targets.next(undefined);
    const block = position && blockAt(plan, position);
    if (!block) return this.sayGone();
    addDiagram(block, contentOf(attachment));
    this.planDocument.resetDoc();
    this.next.goTo(
      { ...position, spIndex: withoutDeleted(block.sessionPractices).length - 1 },
      'picked',
    );
  }

  private sayGone(): Promise<void> {
    const message = 'This place is not in the plan any more. Please choose another one.';
    return this.toasts.presentToast(message, 'Diagram not added', 'bottom', GONE_MS);
  }

  /** Asks which texts to copy. Resolves to true unless the user cancels. */
  private async copyNotes(attachment: Attachment, practiceRow: SectionPracticeBean) {
    const { data } = await this.overlays.open<true>({
      component: CopyDrillNotesComponent,
      componentProps: { attachment, practiceRow },
      cssClass: 'addNewBlock',
    });
    return data;
  }
}

const positionIn = (target: InsertTarget): PlanPosition => ({
  ...target,
  column: target.targetColIndex,
});

function contentOf(item: Attachment): Partial<SessionPracticeBean> {
  return 'practiceVariantId' in item ? { practiceVariant: item } : { customPractice: item };
}
