import {
  Component,
  computed,
  effect,
  inject,
  input,
  signal,
  type Type,
  untracked,
} from '@angular/core';
import { form, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { AccountHeadComponent } from '../../../account/account-head/account-head.component';
import type { BasicDetails } from '../../../account/basic-details-update';
import { BasicDetailsService } from '../../../account/basic-details.service';
import { nameRules, splitName } from '../../../account/person-name';
import { SignInService } from '../../../account/sign-in.service';
import { injectUser } from '../../../account/signed-in';
import type { UserAccount } from '../../../account/user-details';
import { isNativeApp } from '../../../core/device/platform';
import { BusyTextComponent } from '../../../ui/fields/busy-text.component';
import { TextFieldComponent } from '../../../ui/fields/text-field.component';
import { IconComponent } from '../../../ui/icon/icon.component';
import { askBeforeLoss } from '../../../ui/modal/own-overlay';
import { StackBarComponent } from '../../../ui/modal/stack-bar.component';
import { DeleteAccountService } from './delete-account.service';

const pages = {
  email: () => import('../login/edit-email.component').then((m) => m.EditEmailComponent),
  password: () => import('../login/edit-password.component').then((m) => m.EditPasswordComponent),
  address: () =>
    import('../address/manage-address.component').then((m) => m.ManageAddressComponent),
  communications: () =>
    import('../communications/manage-comms.component').then((m) => m.ManageCommsComponent),
} satisfies Record<string, () => Promise<Type<unknown>>>;

/** The first settings page, with the user's account details. */
@Component({
  selector: 'app-details-modal',
  imports: [
    AccountHeadComponent,
    FormField,
    IconComponent,
    BusyTextComponent,
    StackBarComponent,
    TextFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './details-modal.component.html',
  styleUrls: ['../settings-page.scss', './details-modal.component.scss'],
})
export class DetailsModalComponent {
  /** The account to show until the signed-in user's record is available. */
  readonly user = input<UserAccount>();

  private readonly details = inject(BasicDetailsService);
  private readonly deletion = inject(DeleteAccountService);
  private readonly signedIn = injectUser();
  /** A copy, because the record itself is changed in place. */
  protected readonly account = computed(() => {
    const user = this.signedIn().user ?? this.user();
    return user && { ...user };
  });
  /** Changing the login needs a stored password in the phone app, which signs in again with it. */
  protected readonly hasPassword = computed(() => !isNativeApp() || !!this.account()?.password);
  protected readonly isSaving = signal(false);

  private readonly typed = signal({ fullName: '', postCode: '' });
  protected readonly detailsForm = form(this.typed, ({ fullName }) => nameRules(fullName));

  constructor() {
    // After the account was deleted, there is nothing to save.
    askBeforeLoss(() => !!this.signedIn().user && this.detailsForm().dirty());
    // Load the account again, because another device may have changed it.
    void inject(SignInService).getUserProperties(false, false);
    effect(() => {
      const { fullName = '', postCode = '' } = this.account() ?? {};
      untracked(() => this.fill({ fullName, postCode }));
    });
  }

  /** Shows the stored values, except in fields that the user has changed. */
  private fill(known: { fullName: string; postCode: string }): void {
    const { fullName, postCode } = this.detailsForm;
    if (!fullName().dirty()) fullName().value.set(known.fullName);
    if (!postCode().dirty()) postCode().value.set(known.postCode);
  }

  protected async open(page: keyof typeof pages, event: Event): Promise<void> {
    const stack = (event.target as HTMLElement).closest('ion-nav');
    await stack?.push(await pages[page]());
  }

  protected async saveProfile(event: Event): Promise<void> {
    event.preventDefault();
    if (this.detailsForm().invalid() || this.isSaving()) return;
    this.isSaving.set(true);
    const typed = this.typed();
    const isSaved = await this.details.save(this.changes(), {
      saved: 'Your account updates have been saved!',
      failed: '',
      heading: 'There was an error updating your account',
    });
    this.isSaving.set(false);
    // Keep what the user has typed while it was saving.
    if (isSaved && typed === this.typed()) this.detailsForm().reset();
  }

  /**
   * Returns only what the user has changed. An unchanged name keeps its stored first and last name,
   * and another device may have changed the postcode.
   */
  private changes(): BasicDetails {
    const { fullName, postCode } = this.typed();
    const known = this.account();
    return {
      ...(postCode !== (known?.postCode ?? '') && { postCode }),
      ...(fullName !== (known?.fullName ?? '') && splitName(fullName.trim())),
    };
  }

  protected deleteAccount(): void {
    void this.deletion.ask();
  }
}
