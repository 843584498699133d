import { inject, Service } from '@angular/core';
import { UserAccountService } from '../account/user-account.service';
import { OverlayService } from '../ui/modal/overlay.service';
import { isNarrow } from '../ui/screen-width';

/** Invites to the phone app. */
@Service()
export class AdvertService {
  private readonly account = inject(UserAccountService);
  private readonly overlays = inject(OverlayService);

  async openAdvert(): Promise<void> {
    const { AdvertForAppComponent } = await import('./advert-for-app/advert-for-app.component');
    const currentUser = this.account.currentUser();
    await this.overlays.open({
      component: AdvertForAppComponent,
      componentProps: { isMobile: isNarrow(), currentUser },
      cssClass: 'advert-for-app',
    });
  }
}
