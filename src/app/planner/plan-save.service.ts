import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../core/api.service';
import { FeedbackService } from '../core/diagnostics/feedback.service';
import { queryOf } from '../core/http/query';
import { PlanRecordService } from '../plans/plan-record.service';
import { PlanLoaderService } from './plan-loader.service';
import { preparePlan, readSavedPlan } from '../plan/plan-wire';
import type { SessionEntityBean } from '../plan/session-plan';
import { takeOver } from '../plan/take-over';

/** Sends whole plans to the main server. */
@Service()
export class PlanSaveService {
  private readonly api = inject(ApiService);
  private readonly feedback = inject(FeedbackService);
  private readonly loader = inject(PlanLoaderService);
  private readonly records = inject(PlanRecordService);
  /** Plans that are being edited, as the server had them before. */
  private readonly opened = new WeakMap<SessionEntityBean, SessionEntityBean>();

  /** Remembers a plan as the server has it: from here on it is edited. */
  begin(plan: SessionEntityBean): void {
    this.opened.set(plan, structuredClone(plan));
  }

  /** The plan as the server now holds it; nothing when it was not saved, which the makers are told. */
  async save(plan: SessionEntityBean): Promise<SessionEntityBean | undefined> {
    await this.takeOver(plan).catch(() => undefined);
    const body = { dec: 'none', planner: JSON.stringify(preparePlan(plan)) };
    // Read as text: that way a lost session is noticed, and the plan sent again in a new one.
    const request = this.api.postKvText('drills/Planner/Save.do', {}, { body });
    const saved = readSavedPlan(await firstValueFrom(request).catch(() => undefined));
    if (!saved) {
      const comments = `...\nplanner json = ${JSON.stringify(plan)}\n\nparams string = ${queryOf(body)}`;
      void this.feedback.sendFeedback('Planner Saving Error NEW', comments);
    }
    return saved;
  }

  /** Brings in what another tab, device or coach has written into the plan meanwhile. */
  private async takeOver(plan: SessionEntityBean): Promise<void> {
    const opened = this.opened.get(plan);
    const id = plan.sessionEntityId;
    if (!opened || id !== opened.sessionEntityId || id < 1) return;
    const now = await this.records.read(id);
    if (!now?.modifiedMillis || `${now.modifiedMillis}` === `${opened.modifiedMillis}`) return;
    const theirs = await this.loader.read(id);
    if (!theirs) return;
    takeOver(plan, opened, theirs);
    this.opened.set(plan, theirs);
  }
}
