import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../../core/api.service';
import { accepted } from '../../core/http/accepted';
import { SETTINGS } from '../../core/settings';
import type { RatedSession } from './rated-session';

/** Asks for plans to rate, and takes what the coach says of them to the server. */
@Service()
export class RatingCalls {
  private readonly api = inject(ApiService);
  /** Plans are rated there, whatever server the app is set to. */
  private readonly server = inject(SETTINGS).productionServer;

  async findSessions(): Promise<RatedSession[]> {
    const address = `${this.server}/drills/FindSessionsToRate.do`;
    const request = this.api.getKv<RatedSession[]>(address);
    const list = await firstValueFrom(request).catch(() => undefined);
    return Array.isArray(list) ? list : [];
  }

  /** Whether the server took it. */
  rate(seId: number, rating: number): Promise<boolean> {
    return this.send('RateSession.do', { seId, rating });
  }

  comment(seId: number, comment: string): Promise<boolean> {
    return this.send('SessionRatingComment.do', { seId, comment });
  }

  private async send(action: string, values: Record<string, string | number>): Promise<boolean> {
    const request = this.api.getKvText(`${this.server}/drills/${action}`, values);
    return accepted(await firstValueFrom(request).catch(() => undefined));
  }
}
