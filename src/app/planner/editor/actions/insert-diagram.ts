import { inject, Injectable } from '@angular/core';
import { OverlayService } from '../../../ui/modal/overlay.service';
import { type Attachment, hasNotes } from '../../copy-notes/drill-notes';
import type { InsertTarget } from '../../../plan/insert-target';
import { blockAt, rowAt } from '../../../plan/layout/positions';
import { addDiagram } from '../../../plan/plan-edits';
import type { SectionPracticeBean, SessionPracticeBean } from '../../../plan/session-plan';
import { PlannerEditingService } from '../editing/planner-editing.service';
import { PlanDocument } from '../plan-document';
import { LeavePlan } from './leave-plan';
import { NextItem } from './next-item';
import { SavePlan } from './save-plan';

/** Brings a drill or an item into a block: the user picks it elsewhere in the app and comes back. */
@Injectable()
export class InsertDiagram {
  private readonly overlays = inject(OverlayService);
  private readonly document = inject(PlanDocument);
  private readonly editing = inject(PlannerEditingService);
  private readonly saving = inject(SavePlan);
  private readonly leaving = inject(LeavePlan);
  private readonly next = inject(NextItem);

  async choose(target: InsertTarget): Promise<void> {
    this.editing.updateEditing();
    const { document, saving, leaving } = this;
    await document.parent?.startInsert(
      { ...target, sportCodeId: document.plan.sportCodeId },
      {
        get hasChanges() {
          return document.hasChanges();
        },
        save: () => saving.save(undefined, true),
        minimise: () => leaving.minimise(),
      },
    );
  }

  /**
   * Puts in what the user has picked for this plan, if anything, with what they want of its texts.
   * Who closes that question is asked again when the plan is next taken up.
   */
  async checkInsert(): Promise<void> {
    const targets = this.document.parent?.insertTargetSubject;
    const target = targets?.value;
    if (!targets || !target?.attachment) return;
    const { attachment } = target;
    const row = rowAt(this.document.plan, target);
    if (row && hasNotes(attachment) && !(await this.copyNotes(attachment, row))) return;
    targets.next(undefined);
    this.insertDiagram(target, contentOf(attachment));
  }

  /** Whether the item is still wanted. */
  private async copyNotes(attachment: Attachment, practiceRow: SectionPracticeBean) {
    const { CopyDrillNotesComponent } = await import('../../copy-notes/copy-drill-notes.component');
    const { data } = await this.overlays.open<true>({
      component: CopyDrillNotesComponent,
      componentProps: { attachment, practiceRow },
      cssClass: 'addNewBlock',
    });
    return data;
  }

  private insertDiagram(target: InsertTarget, content: Partial<SessionPracticeBean>): void {
    const block = blockAt(this.document.plan, { ...target, column: target.targetColIndex });
    if (!block) return;
    addDiagram(block, content);
    this.document.resetDoc();
    const { sectionIndex, practiceRowIndex } = target;
    this.next.goTo({ sectionIndex, practiceRowIndex }, 'as it lies');
  }
}

function contentOf(item: Attachment): Partial<SessionPracticeBean> {
  return 'practiceVariantId' in item ? { practiceVariant: item } : { customPractice: item };
}
