import { inject, Service } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { ProfileViewService } from '../../../core/profile-view.service';
import { LogOutService } from '../../../frame/menus/side-menu/log-out.service';
import { FRAME_SECTIONS } from '../../../frame/sections';
import { RelatedNavModalService } from '../../../ui/related/related-nav-modal.service';

/** What both forms of the settings menu lead to; the menu makes room first. */
@Service()
export class AccountMenuService {
  private readonly logOutService = inject(LogOutService);
  private readonly modals = inject(ModalController);
  private readonly pages = inject(FRAME_SECTIONS).pages;
  private readonly profileView = inject(ProfileViewService);
  private readonly related = inject(RelatedNavModalService);

  async close(): Promise<void> {
    await this.modals.dismiss();
  }

  async openProfile(): Promise<void> {
    await this.close();
    const page = await this.pages.ownProfile?.();
    if (page) await this.related.show(page, { fromSettings: true });
  }

  async logOut(): Promise<void> {
    await this.close();
    this.profileView.updateProfileView('closeProfile');
    await this.logOutService.logOut();
  }
}
