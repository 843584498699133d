import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../core/api.service';
import { SETTINGS } from '../core/settings';
import { SessionEntityBean } from '../plan/session-plan';
import type { PlanSummary } from './published-plan';

/**
 * Returns the plan with all fields of a complete one. Those that the summary lacks are empty: lists
 * send only some, but the planner needs all.
 */
export const withAllFields = (plan: PlanSummary): SessionEntityBean =>
  Object.assign(new SessionEntityBean(), plan, { modified: false });

/** Loads the whole record of a plan. Lists and feeds contain only a part of it. */
@Service()
export class PlanRecordService {
  private readonly api = inject(ApiService);
  private readonly mainServer = inject(SETTINGS).mainServer;

  /**
   * Resolves to undefined if there is no such plan, the user may not see it, or the request failed.
   */
  async read(sessionEntityId: number): Promise<PlanSummary | undefined> {
    const found = await this.find(sessionEntityId);
    return found === 'gone' ? undefined : found;
  }

  /**
   * Resolves to "gone" if the server has no such plan for this user, and to undefined if the
   * request failed.
   */
  async find(sessionEntityId: number): Promise<PlanSummary | 'gone' | undefined> {
    const address = `${this.mainServer}/drills/JSON/Session.do`;
    const request = this.api.getKv<PlanSummary | null>(address, { seId: sessionEntityId });
    try {
      const plan = await firstValueFrom(request);
      return plan?.sessionEntityId ? plan : 'gone';
    } catch (error) {
      const { status } = error as { status?: number };
      return status === 403 || status === 404 ? 'gone' : undefined;
    }
  }
}
