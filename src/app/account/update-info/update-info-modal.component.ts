import { Component, inject, input, linkedSignal, signal } from '@angular/core';
import { form, FormField, pattern, required } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { AlertService } from '../../core/alert.service';
import { ApiService } from '../../core/api.service';
import {
  sendAndConfirm,
  ChangeFailedError,
  failureMessage,
} from '../../core/http/send-and-confirm';
import { SETTINGS } from '../../core/settings';
import { ToastService } from '../../core/toast.service';
import { BusyTextComponent } from '../../ui/fields/busy-text.component';
import { TextFieldComponent } from '../../ui/fields/text-field.component';
import { DialogFootComponent } from '../../ui/modal/dialog-foot.component';
import { ModalBarComponent } from '../../ui/modal/modal-bar.component';
import { askBeforeLoss, closeByKey, injectClose } from '../../ui/modal/own-overlay';
import { AccountHeadComponent } from '../account-head/account-head.component';
import { EMAIL_PATTERN } from '../email-pattern';
import { nameRules } from '../person-name';
import { SignInService } from '../sign-in.service';
import type { UserAccount } from '../user-details';
import { ADDRESS_TAKEN, loginUpdate } from './login-update';

const HELP = 'Please contact the Kestrova team for assistance or try another email.';
const TAKEN = `The entered email is already in use by another account. ${HELP}`;
const FAILED = `There was an error in updating your email. ${HELP}`;

/**
 * Asks a user whose account came from a social network for a real e-mail address and other details.
 */
@Component({
  selector: 'update-info-modal',
  imports: [
    DialogFootComponent,
    AccountHeadComponent,
    FormField,
    BusyTextComponent,
    ModalBarComponent,
    TextFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './update-info-modal.component.html',
  styleUrl: './update-info-modal.component.scss',
})
export class UpdateInfoModalComponent {
  private readonly api = inject(ApiService);
  private readonly alerts = inject(AlertService);
  protected readonly closeDetails = injectClose<{ updated: true }>();
  private readonly signIn = inject(SignInService);
  private readonly toasts = inject(ToastService);
  private readonly productionServer = inject(SETTINGS).productionServer;

  /** The account in the signed-in user's own record, so that changes show everywhere. */
  readonly currentUser = input.required<UserAccount>();
  protected readonly showSpinner = signal(false);
  protected readonly details = linkedSignal(() => ({
    fullName: this.currentUser().fullName ?? '',
    email: '',
  }));
  protected readonly detailsForm = form(this.details, (fields) => {
    nameRules(fields.fullName);
    required(fields.email);
    pattern(fields.email, EMAIL_PATTERN, { message: 'Please enter a valid email address' });
  });

  constructor() {
    askBeforeLoss(() => this.detailsForm().dirty());
    closeByKey(() => this.closeDetails());
  }

  protected async updateEmail(event: Event): Promise<void> {
    event.preventDefault();
    if (this.detailsForm().invalid() || this.showSpinner()) return;
    this.showSpinner.set(true);
    const { fullName, email } = this.details();
    const path = `${this.productionServer}/drills/UpdateUNP.do`;
    const update = loginUpdate(this.currentUser(), fullName, email);
    try {
      await sendAndConfirm(this.api.getKvText(path, update), {
        refusal: ADDRESS_TAKEN,
        read: (reply) => reply.includes('success'),
        find: async () => (await this.signIn.readFromServer()).user?.userName === update['un'],
      });
    } catch (error) {
      this.showSpinner.set(false);
      this.details.update((typed) => ({ ...typed, email: '' }));
      const refused =
        error instanceof ChangeFailedError && error.reply.includes('taken') ? TAKEN : FAILED;
      const message = failureMessage(error, refused, 'your email was updated');
      return this.alerts.say(message, 'Update Email Failed');
    }
    void this.toasts.presentSuccess('Your account has been updated!');
    await this.closeDetails({ updated: true });
  }
}
