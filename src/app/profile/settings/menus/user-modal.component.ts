/*
 * Shows the signed-in user and the actions of the settings menu, and leads on to the account
 * details. The details open as a separate dialog after this menu has closed, with their code
 * loaded on demand. The other actions are left to the menu service, which this component provides
 * for itself.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { capitalizeName } from '../../../account/person-name';
import { injectUser } from '../../../account/signed-in';
import type { UserAccount } from '../../../account/user-details';
import { ProfileThumbComponent } from '../../../ui/cards/profile-thumb.component';
import { IconComponent } from '../../../ui/icon/icon.component';
import { ModalBarComponent } from '../../../ui/modal/modal-bar.component';
import { OverlayService } from '../../../ui/modal/overlay.service';
import { AccountMenuService } from './account-menu.service';

/** The settings menu on phones. */
@Component({
  selector: 'app-user-modal',
  imports: [IconComponent, ModalBarComponent, ProfileThumbComponent, TranslatePipe],
  providers: [AccountMenuService],
  templateUrl: './user-modal.component.html',
  styleUrl: './user-modal.component.scss',
})
export class UserModalComponent {
  readonly user = input<UserAccount>();

  protected readonly menu = inject(AccountMenuService);
  private readonly overlays = inject(OverlayService);
  private readonly signedIn = injectUser();
  /**
   * Prefers the signed-in user to the one passed in. The spread turns a missing user into an empty
   * object, so `fullName` can be read either way.
   */
  protected readonly account = computed(() => ({ ...(this.signedIn().user ?? this.user()) }));
  protected readonly name = computed(() => capitalizeName(this.account().fullName ?? ''));

  protected async openDetailsModal(): Promise<void> {
    // Must come first: if the user stays because of unsaved text, nothing may open on top.
    if (!(await this.menu.close())) return;
    // Loads the dialog and its first page side by side, so the wait is only as long as the slower
    // of the two.
    const [{ EditModalNavComponent }, { DetailsModalComponent }] = await Promise.all([
      import('./edit-modal-nav.component'),
      import('../details/details-modal.component'),
    ]);
    // Read after the waiting, so that the dialog gets the user as of now. The page gets the same
    // user through `rootParams`.
    const user = this.signedIn().user;
    await this.overlays.open({
      component: EditModalNavComponent,
      componentProps: { user, rootPage: DetailsModalComponent, rootParams: { user } },
      cssClass: 'detailsModal',
    });
  }
}
