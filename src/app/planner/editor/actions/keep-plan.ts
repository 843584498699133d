import { DestroyRef, inject, Injectable } from '@angular/core';
import { UserAccountService } from '../../../account/user-account.service';
import { ownerOf } from '../../../account/user-record';
import { applyChange } from '../../../plan/layout/changes';
import { PlanDraftsService } from '../../plan-drafts.service';
import { PlanSaveService } from '../../plan-save.service';
import { PlannerEditingService } from '../editing/planner-editing.service';
import { PlanDocument } from '../plan-document';

/** How often unsaved changes are written down; ms. */
const EVERY = 1500;

/** Writes the unsaved plan down on the device while it is being edited. */
@Injectable()
export class KeepPlan {
  private readonly document = inject(PlanDocument);
  private readonly editing = inject(PlannerEditingService);
  private readonly drafts = inject(PlanDraftsService);
  private readonly saves = inject(PlanSaveService);
  /** Whoever signs in later has plans of their own. */
  private readonly owner = ownerOf(inject(UserAccountService).currentUser());
  private written = '';

  constructor() {
    const write = () => this.write();
    const timer = setInterval(write, EVERY);
    // A phone may end an app that is out of sight without a further word, and once a page is being
    // left, the store takes nothing more.
    const listeners = new AbortController();
    for (const end of ['visibilitychange', 'beforeunload']) {
      addEventListener(end, write, { signal: listeners.signal, capture: true });
    }
    inject(DestroyRef).onDestroy(() => {
      write();
      clearInterval(timer);
      listeners.abort();
    });
  }

  private write(): void {
    if (!this.document.hasChanges()) return;
    const { plan } = this.document;
    const typed = this.editing.typedText();
    const text = JSON.stringify([plan, typed]);
    if (text === this.written) return;
    this.written = text;
    const copy = structuredClone(plan);
    if (typed) applyChange(copy, typed);
    this.drafts.keep(this.owner, plan, { plan: copy, ...this.saves.stateOf(plan) });
  }
}
