import { inject, Service } from '@angular/core';
import { AnalyticsService } from '../core/analytics.service';
import type { IDrill } from '../core/records/drill';
import { BackNavigationService } from '../ui/back-navigation.service';

/** Opens an item in its category or library. To return, see `ReturnToListService`. */
@Service()
export class LibraryNavigationService {
  private readonly backNavigation = inject(BackNavigationService);
  private readonly analytics = inject(AnalyticsService);

  async toCategory({ pageHref }: IDrill): Promise<void> {
    if (!pageHref) {
      this.analytics.logEvent('go_to_category_failed');
      return;
    }
    const [, sport, category] = pageHref.split('/');
    const hasLeft = await this.backNavigation.leaveFor(
      `/app/drills/${sport}/${category}`,
      'forward',
    );
    if (hasLeft) this.analytics.logEvent('go_to_category');
  }

  /** Closes open pages and dialogs, then opens the item among the others of its library. */
  async toLibrary(address: string | undefined): Promise<void> {
    if (address) await this.backNavigation.leaveFor(address, 'root');
    else await this.backNavigation.closeOverlays();
  }
}
