import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../../core/api.service';
import { haveDone } from '../../core/http/have-done';
import type { Values } from '../../core/http/query';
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

  /** Fails unless the server has said that it took them. */
  rate(seId: number, rating: number): Promise<true> {
    return this.send('RateSession.do', { seId, rating });
  }

  comment(seId: number, comment: string): Promise<true> {
    return this.send('SessionRatingComment.do', { seId, comment });
  }

  /** The plan's ratings don't tell whose they are. */
  private send(action: string, values: Values): Promise<true> {
    const request = this.api.getKvText(`${this.server}/drills/${action}`, values);
    return haveDone(request, { read: () => true });
  }
}
