import { inject, Service } from '@angular/core';
import { StepsBackService } from '../ui/steps-back.service';
import { AnalyticsService } from '../core/analytics.service';
import type { IDrill } from '../core/records/drill';

/** Opens an item in its category or library. For the way back, see `WayBackService`. */
@Service()
export class WaysOutService {
  private readonly steps = inject(StepsBackService);
  private readonly analytics = inject(AnalyticsService);

  async toCategory({ pageHref }: IDrill): Promise<void> {
    if (!pageHref) {
      this.analytics.logEvent('go_to_category_failed');
      return;
    }
    const [, sport, category] = pageHref.split('/');
    const hasLeft = await this.steps.leaveFor(`/app/drills/${sport}/${category}`, 'forward');
    if (hasLeft) this.analytics.logEvent('go_to_category');
  }

  /** Closes open pages and dialogs, then opens the item among the others of its library. */
  async toLibrary(address: string | undefined): Promise<void> {
    if (address) await this.steps.leaveFor(address, 'root');
    else await this.steps.putAway();
  }
}
