import { Component, inject, input, linkedSignal, signal } from '@angular/core';
import { form, FormField, maxLength, minLength, pattern, required } from '@angular/forms/signals';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { AlertController } from '@ionic/angular/alert-controller';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { AlertService } from '../../core/alert.service';
import { ApiService } from '../../core/api.service';
import { accepted } from '../../core/http/accepted';
import { SETTINGS } from '../../core/settings';
import { ToastService } from '../../core/toast.service';
import { CropperService } from '../../ui/cropper/cropper.service';
import { IconComponent } from '../../ui/icon/icon.component';
import { ModalBarComponent } from '../../ui/modal/modal-bar.component';
import { ProfileThumbComponent } from '../../ui/cards/profile-thumb.component';
import { TextFieldComponent } from '../../ui/fields/text-field.component';
import { ADDRESS } from '../address-rule';
import { type BasicDetails, basicDetailsUpdate } from '../basic-details-update';
import { roles } from '../roles';
import { SignInService } from '../sign-in.service';
import { UserAccountService } from '../user-account.service';
import type { UserAccount } from '../user-details';
import { loginUpdate } from './login-update';

const HELP = 'Please contact the Kestrova team for assistance or try another email.';
const TAKEN = `The entered email is already in use by another account. ${HELP}`;
const FAILED = `There was an error in updating your email. ${HELP}`;

/** Asks a user whose account came from a social network for a real address, and for the rest. */
@Component({
  selector: 'update-info-modal',
  imports: [
    FormField,
    IconComponent,
    IonSpinner,
    ModalBarComponent,
    ProfileThumbComponent,
    TextFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './update-info-modal.component.html',
  styleUrl: './update-info-modal.component.scss',
})
export class UpdateInfoModalComponent {
  private readonly account = inject(UserAccountService);
  private readonly signIn = inject(SignInService);
  private readonly api = inject(ApiService);
  private readonly alerts = inject(AlertService);
  private readonly choices = inject(AlertController);
  private readonly cropper = inject(CropperService);
  private readonly modals = inject(ModalController);
  private readonly sheets = inject(ActionSheetController);
  private readonly texts = inject(TranslateService);
  private readonly toasts = inject(ToastService);
  private readonly productionServer = inject(SETTINGS).productionServer;

  /** The account part of the signed-in record itself: what is saved here shows everywhere. */
  readonly currentUser = input.required<UserAccount>();
  protected readonly user = linkedSignal(() => this.currentUser(), { equal: () => false });
  protected readonly showSpinner = signal(false);
  protected readonly details = linkedSignal(() => ({
    fullName: this.currentUser().fullName ?? '',
    email: '',
  }));
  protected readonly detailsForm = form(this.details, (fields) => {
    required(fields.fullName, { message: 'Name is required' });
    maxLength(fields.fullName, 100, { message: 'Name cant be longer than 100 characters' });
    minLength(fields.fullName, 3, { message: 'Name must be longer than 2 characters' });
    required(fields.email);
    pattern(fields.email, ADDRESS, { message: 'Please enter a valid email address' });
  });

  protected async getImage(file: HTMLInputElement): Promise<void> {
    const picture = this.user().portraitSrc;
    if (!picture) return this.getNewImage(file);
    const text = (key: string) => this.texts.instant(key);
    const remove = {
      text: text('profile.removeImage'),
      role: 'destructive',
      handler: () => void this.removeImage(),
    };
    const sheet = await this.sheets.create({
      header: text('profile.changeImage'),
      buttons: [
        { text: text('profile.newProfileImage'), handler: () => void this.getNewImage(file) },
        ...(picture.includes('noImage.gif') ? [] : [remove]),
        { text: text('cancel'), role: 'cancel' },
      ],
    });
    await sheet.present();
  }

  private async getNewImage(file: HTMLInputElement): Promise<void> {
    const { userAccountId } = this.user();
    const title = 'profile.newProfileImage';
    const result = await this.cropper.getImage(
      file,
      userAccountId,
      title,
      300,
      300,
      'profile',
      true,
    );
    if (typeof result !== 'object' || !result.data) return;
    this.user().portraitSrc = result.data;
    await this.refresh();
  }

  private async removeImage(): Promise<void> {
    const path = 'corvane/UserProfile/S3SetProfileImage.do';
    const body = { userAccountId: this.user().userAccountId, clearImage: true };
    const request = this.api.postKv<Partial<UserAccount>>(path, body);
    Object.assign(this.user(), await firstValueFrom(request).catch(() => undefined));
    await this.refresh();
  }

  /** The refreshed record has an account part of its own, which the next changes belong to. */
  private async refresh(): Promise<void> {
    await this.signIn.getUserProperties(false, false);
    const { user } = this.account.currentUser();
    this.user.set(user ?? this.user());
  }

  protected async openEditCountry(): Promise<void> {
    const { EditCountryComponent } = await import('../edit-country/edit-country.component');
    const modal = await this.modals.create({
      component: EditCountryComponent,
      componentProps: { user: this.user() },
      cssClass: 'editCountry',
    });
    await modal.present();
    await modal.onDidDismiss();
    this.user.set(this.user());
  }

  protected async organisationAlert(): Promise<void> {
    const value = this.user().organisation ?? '';
    const placeholder = 'Enter your organisation...';
    const alert = await this.choices.create({
      header: 'Organisation Name',
      inputs: [{ name: 'organisation', type: 'text', placeholder, value }],
      cssClass: 'normal-alert',
      buttons: [
        { text: 'Cancel', role: 'cancel' },
        {
          text: 'Save',
          handler: ({ organisation }: { organisation: string }) =>
            void this.save({ organisation }, 'organisation'),
        },
      ],
    });
    await alert.present();
  }

  protected async openEditRole(): Promise<void> {
    const inputs = roles.map((value) => ({
      type: 'radio' as const,
      label: this.texts.instant(`involvementType.${value}`),
      value,
      checked: value === this.user().referrersRaw,
    }));
    const alert = await this.choices.create({
      header: 'Edit Role',
      inputs,
      cssClass: 'normal-alert',
      buttons: [
        { text: 'Cancel', role: 'cancel' },
        {
          text: 'Save',
          handler: (referrers?: string) => void (referrers && this.save({ referrers }, 'role')),
        },
      ],
    });
    await alert.present();
  }

  private async save(change: BasicDetails, what: string): Promise<void> {
    const account = this.user();
    const params = basicDetailsUpdate(account, change);
    const request = this.api.getKvText('drills/UpdateBasicUserDetails.do', params);
    if (!accepted(await firstValueFrom(request).catch(() => undefined))) {
      await this.alerts.say(`There was an error updating your ${what}`, 'Account Update Failed');
      return;
    }
    const { referrers, ...others } = change;
    Object.assign(account, others, referrers && { referrersRaw: referrers });
    this.user.set(account);
    void this.toasts.presentSuccess(`Your ${what} has been saved!`);
  }

  protected async updateEmail(event: Event): Promise<void> {
    event.preventDefault();
    if (this.detailsForm().invalid() || this.showSpinner()) return;
    this.showSpinner.set(true);
    const { fullName, email } = this.details();
    const path = `${this.productionServer}/drills/UpdateUNP.do`;
    const request = this.api.getKvText(path, loginUpdate(this.user(), fullName, email));
    const reply = await firstValueFrom(request).catch(() => '');
    this.showSpinner.set(false);
    if (reply.includes('success')) {
      void this.toasts.presentSuccess('Your account has been updated!');
      await this.modals.dismiss({ updated: true });
      return;
    }
    this.details.update((typed) => ({ ...typed, email: '' }));
    await this.alerts.say(reply.includes('taken') ? TAKEN : FAILED, 'Update Email Failed');
  }

  protected closeDetails(): void {
    void this.modals.dismiss();
  }
}
