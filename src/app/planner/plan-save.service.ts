import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../core/api.service';
import { FeedbackService } from '../core/diagnostics/feedback.service';
import { queryOf } from '../core/http/query';
import { preparePlan, readSavedPlan } from './plan-wire';
import type { SessionEntityBean } from './session-plan';

/** Sends whole plans to the main server. */
@Service()
export class PlanSaveService {
  private readonly api = inject(ApiService);
  private readonly feedback = inject(FeedbackService);

  /** The plan as the server now holds it; nothing when it was not saved, which the makers are told. */
  async save(plan: SessionEntityBean): Promise<SessionEntityBean | undefined> {
    const body = { dec: 'none', planner: JSON.stringify(preparePlan(plan)) };
    const request = this.api.postKv('drills/Planner/Save.do', body);
    const saved = readSavedPlan(await firstValueFrom(request).catch(() => undefined));
    if (!saved) {
      const comments = `...\nplanner json = ${JSON.stringify(plan)}\n\nparams string = ${queryOf(body)}`;
      void this.feedback.sendFeedback('Planner Saving Error NEW', comments);
    }
    return saved;
  }
}
