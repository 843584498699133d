import { NgComponentOutlet, NgTemplateOutlet } from '@angular/common';
import { Component, computed, ElementRef, inject, resource } from '@angular/core';
import { RouterLink } from '@angular/router';
import { MenuController } from '@ionic/angular/menu-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { injectUser } from '../../../account/signed-in';
import type { UserDetails } from '../../../account/user-details';
import { SETTINGS } from '../../../core/settings';
import { ProfileThumbComponent } from '../../../ui/cards/profile-thumb.component';
import { IconComponent } from '../../../ui/icon/icon.component';
import { RelatedNavModalService } from '../../../ui/related/related-nav-modal.service';
import { injectMedia } from '../../../ui/screen-width';
import { AccountSettingsService } from '../../account-settings.service';
import { ExportCleanerService } from '../../export/export-cleaner.service';
import { GroupToolsService } from '../../group-tools.service';
import { NewNotifications } from '../../header/new-notifications';
import { FRAME_SECTIONS } from '../../sections';
import { chatAppLink } from './chat-app-link';
import { LogOutService } from './log-out.service';

/** The panel at the left edge: the user's card, and everything about the account. */
@Component({
  selector: 'app-side-menu',
  imports: [
    IconComponent,
    NgComponentOutlet,
    NgTemplateOutlet,
    ProfileThumbComponent,
    RouterLink,
    TranslatePipe,
  ],
  templateUrl: './side-menu.component.html',
  styleUrl: './side-menu.component.scss',
  host: { class: 'ion-page', '(document:keydown.escape)': 'closeUnfocused($event)' },
})
export class SideMenuComponent {
  protected readonly pages = inject(FRAME_SECTIONS).pages;
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly menus = inject(MenuController);
  private readonly logOutService = inject(LogOutService);
  private readonly related = inject(RelatedNavModalService);
  private readonly cleaner = inject(ExportCleanerService);
  private readonly groupTools = inject(GroupToolsService);

  protected readonly user = injectUser();
  private readonly notifications = inject(NewNotifications);
  protected readonly hasUnread = this.notifications.hasUnread;
  protected readonly chatApp = chatAppLink(inject(SETTINGS));
  protected readonly isStudent = computed(() => !!this.user().user?.isStudentUser);
  protected readonly voucherAdminArray = computed(() => administeredGroups(this.user()));
  protected readonly canOpenProfile = computed(() => !!this.pages.ownProfile && !this.isStudent());
  protected readonly settings = inject(AccountSettingsService);

  /** Whether the window is too low for recent plans in the tab rail. */
  private readonly isLow = injectMedia('(width >= 768px) and (height <= 700px)');
  protected readonly recentPlans = resource({
    params: () => (this.isLow() && !this.isStudent() ? this.pages.recentPlans : undefined),
    loader: ({ params: load }) => load(),
  });

  protected async menuClose(): Promise<void> {
    await this.menus.close('m1');
  }

  /**
   * Closes the menu on Escape when nothing has the focus, such as after the focused button was
   * removed. The menu itself only reacts while the focus is inside it.
   */
  protected closeUnfocused({ target }: Event): void {
    if (target === document.body && this.host.closest('.show-menu')) void this.menuClose();
  }

  protected async openNotifications(): Promise<void> {
    const page = await this.pages.notifications?.();
    if (page) await this.host.closest('ion-nav')?.push(page);
  }

  protected async openProfile(): Promise<void> {
    const page = await this.pages.ownProfile?.();
    if (page) await this.related.show(page, { fromSettings: true });
  }

  protected async openEditVoucher(): Promise<void> {
    await this.groupTools.open(this.voucherAdminArray());
  }

  protected async logOut(): Promise<void> {
    await this.menuClose();
    await this.logOutService.logOut();
  }

  protected cleanJSONHTML(event: Event): void {
    void this.cleaner.cleanJSONHTML(event);
  }
}

/** Returns the groups that the user manages; none while a pupil uses the account. */
export function administeredGroups({ voucherGroups, userProfile }: UserDetails) {
  if (userProfile?.studentProfile) return [];
  return voucherGroups?.filter((group) => group.voucherAdmin === true) ?? [];
}
