import { inject, Service } from '@angular/core';
import { AnalyticsService } from '../core/analytics.service';

const TOLD = [1, 3, 5];

/** Tells the analytics how far people look around: at the first, third and fifth view of a kind. */
@Service()
export class CounterService {
  private readonly analytics = inject(AnalyticsService);
  private readonly views = { community: 0, session: 0 };

  countingCommunity(): void {
    this.count('community');
  }

  countingSession(): void {
    this.count('session');
  }

  private count(kind: keyof typeof this.views): void {
    const views = ++this.views[kind];
    if (TOLD.includes(views)) this.analytics.logEvent(`view-count-${kind}-${views}`);
  }
}
