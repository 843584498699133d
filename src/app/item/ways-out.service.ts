import { inject, Service } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { AnalyticsService } from '../core/analytics.service';
import type { IDrill } from '../core/records/drill';

/** The ways from an item to its own place in the library; `WayBackService` knows the way back. */
@Service()
export class WaysOutService {
  private readonly nav = inject(NavController);
  private readonly modals = inject(ModalController);
  private readonly analytics = inject(AnalyticsService);

  async toCategory({ pageHref }: IDrill): Promise<void> {
    if (!pageHref) {
      this.analytics.logEvent('go_to_category_failed');
      return;
    }
    const [, sport, category] = pageHref.split('/');
    await this.nav.navigateForward(`/app/drills/${sport}/${category}`);
    this.analytics.logEvent('go_to_category');
    for (let top = await this.modals.getTop(); top; top = await this.modals.getTop()) {
      await top.dismiss();
    }
  }

  /** Opens the item among the others of its library, and closes the dialog that it stood in. */
  async toLibrary(address: string | undefined): Promise<void> {
    if (address) await this.nav.navigateRoot(address);
    await (await this.modals.getTop())?.dismiss();
  }
}
