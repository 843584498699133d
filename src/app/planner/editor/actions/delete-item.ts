import { inject, Injectable } from '@angular/core';
import { AlertService } from '../../../core/alert.service';
import { positionAfterDeletion } from '../../../plan/layout/neighbours';
import { type PlanPosition, recordAt } from '../../../plan/layout/positions';
import { withoutDeleted } from '../../../plan/plan-edits';
import { announce } from '../../../ui/announce';
import { PlannerEditingService } from '../editing/planner-editing.service';
import { PlanDocument } from '../plan-document';
import { AddRow } from './add-row';
import { NextItem } from './next-item';

/** Deletes sections, rows, blocks and diagrams. */
@Injectable()
export class DeleteItem {
  private readonly alerts = inject(AlertService);
  private readonly planDocument = inject(PlanDocument);
  private readonly editing = inject(PlannerEditingService);
  private readonly next = inject(NextItem);
  private readonly rows = inject(AddRow);

  /** Deletes the item at a position, after asking the question if there is one. */
  async delete(
    position: () => PlanPosition,
    question?: { header: string; message: string },
  ): Promise<void> {
    this.editing.updateEditing();
    const target = position();
    const record = recordAt(this.planDocument.plan, target);
    if (question && !(await this.alerts.confirm(question.message, question.header, 'Ok'))) return;
    // If it was deleted while the question was open, another item has its position now.
    if (recordAt(this.planDocument.plan, target) !== record) return;
    this.planDocument.apply({ deleted: true, target });
    // With several sections, one may stay empty, so that it can be deleted too.
    if (withoutDeleted(this.planDocument.plan.sections).length < 2)
      await this.rows.fillFirstSection();
    const isPractice = target.practiceRowIndex !== undefined && target.noteIndex === undefined;
    if (isPractice) announce('Practice deleted');
    const next = positionAfterDeletion(this.planDocument.plan, target);
    this.next.goTo(next, isPractice ? 'text' : 'handle');
  }
}
