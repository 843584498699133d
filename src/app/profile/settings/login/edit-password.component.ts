/*
 * Changes the user's password after checking the current one and comparing two entries of the new
 * one. The length and equality rules run locally, and the confirm service adds the server check of
 * the current password. A successful change shows a toast and takes the page off its navigation
 * stack; a failure shows an alert and keeps the page open. The fields are emptied in both cases.
 */
import { Component, ElementRef, inject, signal } from '@angular/core';
import { form, FormField, minLength, required, validate } from '@angular/forms/signals';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { AlertService } from '../../../core/alert.service';
import { failureMessage } from '../../../core/http/send-and-confirm';
import { ToastService } from '../../../core/toast.service';
import { BusyTextComponent } from '../../../ui/fields/busy-text.component';
import { TextFieldComponent } from '../../../ui/fields/text-field.component';
import { StackBarComponent } from '../../../ui/modal/stack-bar.component';
import { CurrentPasswordComponent } from './current-password.component';
import { LoginChangeService } from './login-change.service';
import { PasswordConfirmService, TOO_SHORT } from './password-confirm.service';

/**
 * The form starts from this value and returns to it after each attempt, so no typed password stays
 * in the form's model.
 */
const EMPTY = { currentPassword: '', newPassword: '', confirmPassword: '' };

/** The page for changing the user's password. */
@Component({
  selector: 'app-edit-password',
  imports: [
    CurrentPasswordComponent,
    FormField,
    BusyTextComponent,
    StackBarComponent,
    TextFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './edit-password.component.html',
  styleUrl: '../settings-page.scss',
})
export class EditPasswordComponent {
  private readonly alerts = inject(AlertService);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly logins = inject(LoginChangeService);
  private readonly passwords = inject(PasswordConfirmService);
  private readonly texts = inject(TranslateService);
  private readonly toasts = inject(ToastService);

  protected readonly showSpinner = signal(false);
  private readonly typed = signal(EMPTY);
  protected readonly passwordForm = form(this.typed, (fields) => {
    // Both entries follow the same length rule: five characters fail and six pass. The current
    // password shares the message, through the confirm service.
    for (const field of [fields.newPassword, fields.confirmPassword]) {
      required(field);
      minLength(field, 6, TOO_SHORT);
    }
    // Reading the other field through valueOf repeats this rule when the new password changes, so
    // a confirmation that matched earlier can't stay valid by mistake.
    validate(fields.confirmPassword, ({ value, valueOf }) =>
      value() === valueOf(fields.newPassword)
        ? undefined
        : { kind: 'passwordNotMatch', message: this.texts.instant('profile.password.noMatch') },
    );
    const incorrect = this.texts.instant('profile.password.incorrect');
    this.passwords.currentPasswordCheck(fields.currentPassword, incorrect);
  });

  protected async updatePassword(event: Event): Promise<void> {
    event.preventDefault();
    // A pending check of the current password makes valid() false, so the change can't be sent
    // before the server has accepted that password.
    if (!this.passwordForm().valid() || this.showSpinner()) return;
    this.showSpinner.set(true);
    try {
      await this.logins.changePassword(this.typed().newPassword);
      void this.toasts.presentSuccess('Your password has been updated!');
      // Reached only if the change went through. The pop isn't awaited, so the cleanup below
      // doesn't wait for the page to leave; outside an ion-nav nothing is popped.
      void this.host.closest('ion-nav')?.pop();
    } catch (error) {
      const refused = 'There was an error in updating your password.';
      const message = failureMessage(error, refused, 'your password was updated');
      await this.alerts.say(message, 'Update Password Failed');
    } finally {
      // The alert is awaited first, so after a failure the button is released and the fields are
      // emptied once its promise has settled.
      this.showSpinner.set(false);
      this.passwordForm().reset(EMPTY);
    }
  }
}
