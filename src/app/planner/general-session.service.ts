/*
 * Posts one view per call and reports nothing back: a plan id of 0 is skipped, and a failed
 * request is ignored.
 */
import { inject, Service } from '@angular/core';
import { ApiService } from '../core/api.service';

/** Counts the views of public plans on the server. */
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
