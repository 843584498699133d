import { inject, Service } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { AnalyticsService } from '../../core/analytics.service';
import type { IDrill } from '../../core/records/drill';
import { sharedPath } from '../drill-fields';
import type { WayBack } from './opened-from';

/** The ways from a drill's page to its category, and back to where the drill was opened. */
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

  /** Opens the drill among the others of its category. */
  async goToFullDrill(drill: IDrill): Promise<void> {
    await this.nav.navigateRoot(`/app/${sharedPath(drill)}`);
    await (await this.modals.getTop())?.dismiss();
  }

  /** Closes the page: back to its category, or by emptying the detail column that it stands in. */
  leave(way: WayBack, parentFolder: string, fromFavourites: boolean): void {
    if (way === 'folder') {
      void this.nav.navigateBack(`/app/${parentFolder}`);
      return;
    }
    const found = fromFavourites ? 'rightSideNavFave' : 'rightSideNav';
    const stack = way === 'newsfeed' ? 'newsfeedNav' : found;
    void document
      .querySelector<HTMLIonNavElement>(`ion-nav.${stack}`)
      ?.popToRoot({ animated: false });
  }

  async pop(page: HTMLElement): Promise<void> {
    await page.closest('ion-nav')?.pop();
  }
}
