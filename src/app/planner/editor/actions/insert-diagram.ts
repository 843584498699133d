import { inject, Injectable } from '@angular/core';
import type { CustomPracticeBean } from '../../../core/records/custom-practice';
import type { InsertTarget } from '../../insert-target';
import { blockAt } from '../../layout/positions';
import { addDiagram } from '../../plan-edits';
import type { PracticeVariantBean } from '../../practice-variant';
import type { SessionPracticeBean } from '../../session-plan';
import { PlannerEditingService } from '../editing/planner-editing.service';
import { PlanDocument } from '../plan-document';
import { LeavePlan } from './leave-plan';
import { SavePlan } from './save-plan';

/** Brings a drill or an item into a block: the user picks it elsewhere in the app and comes back. */
@Injectable()
export class InsertDiagram {
  private readonly document = inject(PlanDocument);
  private readonly editing = inject(PlannerEditingService);
  private readonly saving = inject(SavePlan);
  private readonly leaving = inject(LeavePlan);

  async choose(target: InsertTarget): Promise<void> {
    this.editing.updateEditing();
    const { document, saving, leaving } = this;
    await document.parent?.startInsert(
      { ...target, sportCodeId: document.plan.sportCodeId },
      {
        get hasChanges() {
          return document.hasChanges();
        },
        save: (_close, minimised, skipTitle) => saving.save(minimised, skipTitle),
        minimise: () => leaving.minimise(),
      },
    );
  }

  /** Puts in what the user has picked for this plan, if anything. */
  checkInsert(): void {
    const targets = this.document.parent?.insertTargetSubject;
    const target = targets?.value;
    if (!targets || !target?.attachment) return;
    targets.next(undefined);
    this.insertDiagram(target, contentOf(target.attachment));
  }

  private insertDiagram(target: InsertTarget, content: Partial<SessionPracticeBean>): void {
    const block = blockAt(this.document.plan, { ...target, column: target.targetColIndex });
    if (!block) return;
    addDiagram(block, content);
    this.document.resetDoc();
  }
}

function contentOf(item: PracticeVariantBean | CustomPracticeBean): Partial<SessionPracticeBean> {
  return 'practiceVariantId' in item ? { practiceVariant: item } : { customPractice: item };
}
