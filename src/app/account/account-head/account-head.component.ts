/*
 * Shows the head of the account page and opens a dialog for each detail that can be changed. The
 * account's record arrives as a signal, from which the template's values are computed.
 * Organisation and role go through one save method to the details service, while the country
 * dialog gets the record itself and the picture has a service of its own.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { AlertService } from '../../core/alert.service';
import { ProfileThumbComponent } from '../../ui/cards/profile-thumb.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { OverlayService } from '../../ui/modal/overlay.service';
import type { BasicDetails } from '../basic-details-update';
import { BasicDetailsService } from '../basic-details.service';
import { roles } from '../roles';
import { UserAccountService } from '../user-account.service';
import type { UserAccount } from '../user-details';
import { OwnPictureService } from './own-picture.service';

const NOBODY: Partial<UserAccount> = {};

/** The signed-in user's picture, country, role and organisation; a tap changes each of them. */
@Component({
  selector: 'app-account-head',
  imports: [IconComponent, ProfileThumbComponent, TranslatePipe],
  templateUrl: './account-head.component.html',
  styleUrl: './account-head.component.scss',
})
export class AccountHeadComponent {
  private readonly alerts = inject(AlertService);
  private readonly details = inject(BasicDetailsService);
  private readonly overlays = inject(OverlayService);
  private readonly picture = inject(OwnPictureService);
  private readonly texts = inject(TranslateService);
  /**
   * The account must emit as soon as it is subscribed to, or `requireSync` throws. In return, the
   * signal has a value from the start.
   */
  private readonly signedIn = toSignal(inject(UserAccountService).loggedInUser, {
    requireSync: true,
    // The same object can come again with other contents. The default comparison would take it for
    // unchanged, and the computed values would stay old.
    equal: () => false,
  });
  /** A copy, because the record is edited in place. */
  protected readonly user = computed(() => ({ ...(this.signedIn().user ?? NOBODY) }));
  /** Without the badge for people who look for work, because the button is in the same position. */
  protected readonly portrait = computed(() => ({ ...this.user(), profileStatus: undefined }));

  /** An organisation name that could not be saved; the dialog offers it again. */
  private unsaved: string | undefined;

  protected getImage(file: HTMLInputElement): void {
    void this.picture.change(file);
  }

  protected async openEditCountry(): Promise<void> {
    const { EditCountryComponent } = await import('../edit-country/edit-country.component');
    await this.overlays.open({
      component: EditCountryComponent,
      componentProps: { user: this.signedIn().user },
      cssClass: 'editCountry',
    });
  }

  /**
   * Offers the name that failed to save, then the stored one, then an empty field. Because of
   * `??`, a failed attempt to empty the name is offered again as empty, too.
   */
  protected async organisationAlert(): Promise<void> {
    const value = this.unsaved ?? this.user().organisation ?? '';
    const placeholder = 'Enter your organisation...';
    const { data } = await this.alerts.open<{ organisation: string }>({
      header: 'Organisation Name',
      inputs: [{ name: 'organisation', type: 'text', placeholder, value }],
      buttons: [{ text: 'Cancel', role: 'cancel' }, 'Save'],
    });
    // Without data nothing is saved, and a name kept from an earlier failure stays. An emptied
    // field still gives an object, so it goes on to be saved.
    if (!data) return;
    const { organisation } = data;
    const isSaved = await this.save({ organisation }, 'organisation');
    this.unsaved = isSaved ? undefined : organisation;
  }

  protected async openEditRole(): Promise<void> {
    const inputs = roles.map((value) => ({
      type: 'radio' as const,
      label: this.texts.instant(`involvementType.${value}`),
      value,
      checked: value === this.user().referrersRaw,
    }));
    const buttons = [{ text: 'Cancel', role: 'cancel' }, 'Save'];
    const { data: referrers } = await this.alerts.open<string>({
      header: 'Edit Role',
      inputs,
      buttons,
    });
    // A radio alert gives the chosen value itself, not an object with fields as the text input
    // does. Cancelling gives none.
    if (referrers) await this.save({ referrers }, 'role');
  }

  /**
   * Resolves to whether the change was saved. `what` completes both messages: "role" gives "Your
   * role has been saved!".
   */
  private save(change: BasicDetails, what: string): Promise<boolean> {
    return this.details.save(change, {
      saved: `Your ${what} has been saved!`,
      failed: `There was an error updating your ${what}`,
    });
  }
}
