import { inject, Service } from '@angular/core';
import { ApiService } from './api.service';
import type { InteractionType } from './records/enums';

export type TrendingContent = 'DRILL' | 'COMMUNITY_DRILL' | 'SESSION' | 'QUESTION';

/** Reports to the trending feed what users do with content. Callers don't wait for it. */
@Service()
export class TrendingService {
  private readonly api = inject(ApiService);

  record(
    sportCodeId: number,
    contentId: number,
    contentType: TrendingContent,
    interaction: InteractionType,
  ): void {
    const params = { sportCodeId, contentId, contentType, interactionTypeId: interaction };
    this.api.getKv('/drills/Trending/AddContent.do', params).subscribe({ error: () => undefined });
  }
}
