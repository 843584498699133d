import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../../core/api.service';
import type { Values } from '../../core/http/query';
import { sendAndConfirm } from '../../core/http/send-and-confirm';
import { SETTINGS } from '../../core/settings';
import type { RatedSession } from './rated-session';

/** Loads the plans to rate, and sends ratings and comments. */
@Service()
export class RatingCalls {
  private readonly api = inject(ApiService);
  /** Ratings always go to the production server. */
  private readonly server = inject(SETTINGS).productionServer;

  async findSessions(): Promise<RatedSession[]> {
    const address = `${this.server}/drills/FindSessionsToRate.do`;
    const request = this.api.getKv<RatedSession[]>(address);
    const list = await firstValueFrom(request).catch(() => undefined);
    return Array.isArray(list) ? list : [];
  }

  /** Rejects unless the server has confirmed the rating. */
  rate(seId: number, rating: number): Promise<true> {
    return this.send('RateSession.do', { seId, rating });
  }

  comment(seId: number, comment: string): Promise<true> {
    return this.send('SessionRatingComment.do', { seId, comment });
  }

  /**
   * A change without a reply can't be checked, because the server's ratings don't name their
   * authors.
   */
  private send(action: string, values: Values): Promise<true> {
    const request = this.api.getKvText(`${this.server}/drills/${action}`, values);
    return sendAndConfirm(request, { read: () => true });
  }
}
