import { inject, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { StepsBackService } from '../ui/steps-back.service';
import { AnalyticsService } from '../core/analytics.service';
import type { IDrill } from '../core/records/drill';

/** Opens an item in its category or library. For the way back, see `WayBackService`. */
@Service()
export class WaysOutService {
  private readonly nav = inject(NavController);
  private readonly steps = inject(StepsBackService);
  private readonly analytics = inject(AnalyticsService);

  async toCategory({ pageHref }: IDrill): Promise<void> {
    if (!pageHref) {
      this.analytics.logEvent('go_to_category_failed');
      return;
    }
    const [, sport, category] = pageHref.split('/');
    if (!(await this.steps.putAway())) return;
    await this.nav.navigateForward(`/app/drills/${sport}/${category}`);
    this.analytics.logEvent('go_to_category');
  }

  /** Closes open pages and dialogs, then opens the item among the others of its library. */
  async toLibrary(address: string | undefined): Promise<void> {
    if ((await this.steps.putAway()) && address) await this.nav.navigateRoot(address);
  }
}
