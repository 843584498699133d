import { inject, Service } from '@angular/core';
import { AnalyticsService } from '../core/analytics.service';

const TOLD = { community: [1, 3, 5], drills: [1, 3, 5, 10], session: [1, 3, 5] };

/** Logs some of the user's first views of each kind, to show how much users look around. */
@Service()
export class CounterService {
  private readonly analytics = inject(AnalyticsService);
  private readonly views = { community: 0, drills: 0, session: 0 };

  countingCommunity(): void {
    this.count('community');
  }

  countingDrills(): void {
    this.count('drills');
  }

  countingSession(): void {
    this.count('session');
  }

  private count(kind: keyof typeof TOLD): void {
    const views = ++this.views[kind];
    if (TOLD[kind].includes(views)) this.analytics.logEvent(`view-count-${kind}-${views}`);
  }
}
