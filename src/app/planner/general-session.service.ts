import { inject, Service } from '@angular/core';
import { ApiService } from '../core/api.service';

/** Tells the server how often public plans are seen. */
@Service()
export class GeneralSessionService {
  private readonly api = inject(ApiService);

  recordSessionView(planId: number, viewMode: 'session' | 'pdf'): void {
    if (!planId) return;
    const query = { seId: planId, vm: viewMode };
    this.api
      .postKvText('/drills/RecordSessionView.do', query, { ttl: 0 })
      .subscribe({ error: () => undefined });
  }
}
