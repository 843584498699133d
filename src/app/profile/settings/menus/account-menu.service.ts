import { inject, Injectable } from '@angular/core';
import { ProfileViewService } from '../../../core/profile-view.service';
import { LogOutService } from '../../../frame/menus/side-menu/log-out.service';
import { FRAME_SECTIONS } from '../../../frame/sections';
import { injectClose } from '../../../ui/modal/own-overlay';
import { RelatedNavModalService } from '../../../ui/related/related-nav-modal.service';

/**
 * Actions of the settings menu, for phones and wide screens. Each first closes the menu, unless the
 * user decides to stay because of unsaved text.
 */
@Injectable()
export class AccountMenuService {
  private readonly logOutService = inject(LogOutService);
  private readonly pages = inject(FRAME_SECTIONS).pages;
  private readonly profileView = inject(ProfileViewService);
  private readonly related = inject(RelatedNavModalService);

  readonly close = injectClose();

  async openProfile(): Promise<void> {
    if (!(await this.close())) return;
    const page = await this.pages.ownProfile?.();
    if (page) await this.related.show(page, { fromSettings: true });
  }

  async logOut(): Promise<void> {
    if (!(await this.close())) return;
    this.profileView.updateProfileView('closeProfile');
    await this.logOutService.logOut();
  }
}
