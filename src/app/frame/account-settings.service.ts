import { inject, Service } from '@angular/core';
import { UserAccountService } from '../account/user-account.service';
import { OverlayService } from '../ui/modal/overlay.service';
import { isNarrow } from '../ui/screen-width';
import { FRAME_SECTIONS } from './sections';

/**
 * Opens the account settings: only a menu on phones, a menu with pages beside it on wide screens.
 */
@Service()
export class AccountSettingsService {
  private readonly account = inject(UserAccountService);
  private readonly overlays = inject(OverlayService);
  private readonly pages = inject(FRAME_SECTIONS).pages;
  readonly isAvailable =
    !!this.pages.accountMobile && !!this.pages.accountDesktop && !!this.pages.accountDetails;

  async open(): Promise<void> {
    const { accountDesktop, accountDetails, accountMobile } = this.pages;
    const { user } = this.account.currentUser();
    // Pupils share an account, so none of them may change its settings.
    if (user?.isStudentUser) return;
    if (isNarrow()) {
      if (!accountMobile) return;
      const component = await accountMobile();
      await this.overlays.open({ component, componentProps: { user }, cssClass: 'userModal' });
    } else if (accountDesktop && accountDetails) {
      const [component, rootPage] = await Promise.all([accountDesktop(), accountDetails()]);
      const componentProps = { user, rootPage, rootParams: { user } };
      await this.overlays.open({ component, componentProps, cssClass: 'detailsModal' });
    }
  }
}
