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

  /** Nothing when there is no such plan, or none that this user may see. */
  async read(sessionEntityId: number): Promise<PlanSummary | undefined> {
    const address = `${this.mainServer}/drills/JSON/Session.do`;
    const request = this.api.getKv<PlanSummary | null>(address, { seId: sessionEntityId });
    const plan = await firstValueFrom(request).catch(() => undefined);
    return plan?.sessionEntityId ? plan : undefined;
  }
}
