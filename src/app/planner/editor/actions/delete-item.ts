import { inject, Injectable } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { besideDeleted } from '../../../plan/layout/neighbours';
import type { Place } from '../../../plan/layout/positions';
import { ask } from '../ask';
import { PlannerEditingService } from '../editing/planner-editing.service';
import { PlanDocument } from '../plan-document';
import { NextItem } from './next-item';

/** Deletes sections, rows, blocks and diagrams. */
@Injectable()
export class DeleteItem {
  private readonly alerts = inject(AlertController);
  private readonly document = inject(PlanDocument);
  private readonly editing = inject(PlannerEditingService);
  private readonly next = inject(NextItem);

  /** Asks the question first, if there is one. */
  async delete(place: () => Place, question?: { header: string; message: string }): Promise<void> {
    this.editing.updateEditing();
    if (question && !(await ask(this.alerts, question, { ok: 'Ok' }))) return;
    const target = place();
    this.document.updated({ deleted: true, target });
    this.next.goTo(besideDeleted(this.document.plan, target));
  }
}
