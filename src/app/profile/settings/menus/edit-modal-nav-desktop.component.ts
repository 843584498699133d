/*
 * Shows the signed-in user's name and picture data next to one settings page at a time. The opener
 * passes in the first page and its parameters, and a writable signal then holds the page on show.
 * Closing, opening the profile and logging out go through the menu service, which this component
 * provides for itself.
 */
import { Component, computed, inject, input, linkedSignal, type Type } from '@angular/core';
import { capitalizeName } from '../../../account/person-name';
import { injectUser } from '../../../account/signed-in';
import type { UserAccount } from '../../../account/user-details';
import { ProfileThumbComponent } from '../../../ui/cards/profile-thumb.component';
import { IconComponent } from '../../../ui/icon/icon.component';
import { BaseModalNavComponent } from '../../../ui/modal/base-modal-nav.component';
import { DetailsModalComponent } from '../details/details-modal.component';
import { SETTINGS_STACK } from '../settings-stack';
import { AccountMenuService } from './account-menu.service';

/** The settings menu on wide screens, with the settings pages beside it. */
@Component({
  selector: 'app-edit-modal-nav-desktop',
  imports: [BaseModalNavComponent, IconComponent, ProfileThumbComponent],
  providers: [AccountMenuService],
  templateUrl: './edit-modal-nav-desktop.component.html',
  styleUrls: ['../details-window.scss', './edit-modal-nav-desktop.component.scss'],
})
export class EditModalNavDesktopComponent {
  readonly user = input<UserAccount>();
  readonly rootPage = input.required<Type<unknown>>();
  readonly rootParams = input<Record<string, unknown>>();

  protected readonly menu = inject(AccountMenuService);
  protected readonly stack = SETTINGS_STACK;
  private readonly signedIn = injectUser();
  /**
   * The signed-in user wins over the one passed in. If both are undefined, the spread yields an
   * empty object, so reading `fullName` below can't fail and the name becomes that of an empty
   * string.
   */
  protected readonly account = computed(() => ({ ...(this.signedIn().user ?? this.user()) }));
  protected readonly name = computed(() => capitalizeName(this.account().fullName ?? ''));
  /**
   * Starts as the root page and can be set from here, but falls back to the root page whenever
   * that input changes.
   */
  protected readonly shownPage = linkedSignal(() => this.rootPage());

  /**
   * Shows the account details. Does nothing if they are already shown, so that a form opened over
   * them stays.
   */
  protected goToDetails(): void {
    // A signal that is set to the value it already holds notifies nobody, so the page isn't built
    // again.
    this.shownPage.set(DetailsModalComponent);
  }
}
