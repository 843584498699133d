import { ElementRef, inject, Injectable } from '@angular/core';
import { dialogsInUse } from '../../../core/ionic/layers';
import { whenReturned } from '../../../core/offline.service';
import type { SessionEntityBean } from '../../../plan/session-plan';
import { PlanDocument } from '../plan-document';
import { AddRow } from './add-row';

/** Shows what others have changed since the plan was opened, unless it has unsaved changes. */
@Injectable()
export class RefreshPlan {
  private readonly planDocument = inject(PlanDocument);
  private readonly rows = inject(AddRow);
  private readonly element: HTMLElement = inject(ElementRef).nativeElement;

  constructor() {
    whenReturned(() => void this.refresh());
  }

  /** Lets the user wait for the latest version, which is about to be edited. */
  async refreshFirst(): Promise<void> {
    const { planDocument } = this;
    await this.show(await planDocument.parent?.loadLatest(planDocument.openPlan(), true));
  }

  /** Loads the latest version in the background. */
  async refresh(): Promise<void> {
    const { planDocument } = this;
    const latest = await planDocument.parent?.loadLatest(planDocument.openPlan());
    // An open dialog, or a practice that is being moved, belongs to the present record.
    const [top] = dialogsInUse();
    const isBusy = this.element.matches('.dragging') || (top && !top.contains(this.element));
    if (!isBusy) await this.show(latest);
  }

  private async show(latest: SessionEntityBean | undefined): Promise<void> {
    if (!latest) return;
    this.planDocument.show(latest, false);
    await this.rows.fillFirstSection();
  }
}
