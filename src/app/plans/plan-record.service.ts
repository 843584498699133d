import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../core/api.service';
import { SETTINGS } from '../core/settings';
import type { PlanSummary } from './published-plan';

/** Reads single plans: lists and feeds send only a part of them. */
@Service()
export class PlanRecordService {
  private readonly api = inject(ApiService);
  private readonly mainServer = inject(SETTINGS).mainServer;

  /** Nothing when there is no such plan, or none that this user may see, and when no answer came. */
  async read(sessionEntityId: number): Promise<PlanSummary | undefined> {
    const found = await this.find(sessionEntityId);
    return found === 'gone' ? undefined : found;
  }

  /** "gone" when the server has no such plan for this user; nothing when it gave no answer. */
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
