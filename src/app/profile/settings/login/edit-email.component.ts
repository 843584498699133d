/*
 * Collects a new e-mail address twice plus the current password, and changes the address once all
 * three pass validation. The address rules run locally, while the password rule comes from the
 * confirm service and waits for the server. Submitting hands the new address to the login service,
 * and the result appears as a toast or an alert. Either way the form is emptied afterwards and the
 * page stays open.
 */
import { Component, inject, signal } from '@angular/core';
import { form, FormField, pattern, required, validate } from '@angular/forms/signals';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { EMAIL_PATTERN } from '../../../account/email-pattern';
import { AlertService } from '../../../core/alert.service';
import { ChangeFailedError, failureMessage } from '../../../core/http/send-and-confirm';
import { ToastService } from '../../../core/toast.service';
import { BusyTextComponent } from '../../../ui/fields/busy-text.component';
import { TextFieldComponent } from '../../../ui/fields/text-field.component';
import { StackBarComponent } from '../../../ui/modal/stack-bar.component';
import { CurrentPasswordComponent } from './current-password.component';
import { LoginChangeService } from './login-change.service';
import { PasswordConfirmService } from './password-confirm.service';

/**
 * Serves as both the starting value and the value after each attempt, so its keys must match the
 * fields used in the form rules.
 */
const EMPTY = { newEmail: '', confirmEmail: '', currentPassword: '' };

const TAKEN =
  'The entered email is already in use by another account. Please try another email or contact Kestrova';
const FAILED = 'There was an error in updating your email.';
const HELP = 'Please contact the Kestrova team for assistance or try another email.';

/** The page for changing the user's e-mail address, which is also their login name. */
@Component({
  selector: 'app-edit-email',
  imports: [
    CurrentPasswordComponent,
    FormField,
    BusyTextComponent,
    StackBarComponent,
    TextFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './edit-email.component.html',
  styleUrl: '../settings-page.scss',
})
export class EditEmailComponent {
  private readonly alerts = inject(AlertService);
  private readonly logins = inject(LoginChangeService);
  private readonly passwords = inject(PasswordConfirmService);
  private readonly texts = inject(TranslateService);
  private readonly toasts = inject(ToastService);

  protected readonly showSpinner = signal(false);
  private readonly typed = signal(EMPTY);
  protected readonly emailForm = form(this.typed, (fields) => {
    for (const field of [fields.newEmail, fields.confirmEmail]) {
      required(field);
      pattern(field, EMAIL_PATTERN, { message: 'Please enter a valid email address' });
    }
    // The error belongs to the confirmation field, but valueOf also makes the rule depend on the
    // new address, so editing either field repeats the comparison. It is exact: a difference in
    // case alone is a mismatch.
    validate(fields.confirmEmail, ({ value, valueOf }) =>
      value() === valueOf(fields.newEmail)
        ? undefined
        : { kind: 'emailNotMatch', message: this.texts.instant('profile.email.noMatch') },
    );
    // This text is looked up once, when the form is created, unlike the mismatch text, which is
    // looked up when that rule fails.
    const incorrect = this.texts.instant('profile.email.incorrect');
    this.passwords.currentPasswordCheck(fields.currentPassword, incorrect);
  });

  protected async updateEmail(event: Event): Promise<void> {
    event.preventDefault();
    // Tests valid() rather than invalid(), because both are false while the password check is
    // pending. A submit during the check therefore does nothing.
    if (!this.emailForm().valid() || this.showSpinner()) return;
    this.showSpinner.set(true);
    try {
      await this.logins.changeEmail(this.typed().newEmail);
      void this.toasts.presentSuccess('Your email has been updated!');
    } catch (error) {
      // Only a ChangeFailedError carries the server's reply. One containing "taken" selects the
      // message about another account, other text adds the advice to get in touch, and an empty
      // reply leaves the plain failure text.
      const reply = error instanceof ChangeFailedError ? error.reply : '';
      const refused = reply.includes('taken') ? TAKEN : reply ? `${FAILED} ${HELP}` : FAILED;
      const message = failureMessage(error, refused, 'your email was updated');
      await this.alerts.say(message, 'Update Email Failed');
    } finally {
      // Runs after the alert's promise has settled, so the spinner state lasts until then. The
      // reset also clears the current password, which must be typed and checked again for another
      // attempt.
      this.showSpinner.set(false);
      this.emailForm().reset(EMPTY);
    }
  }
}
