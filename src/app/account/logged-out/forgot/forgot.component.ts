/*
 * Lets a user who forgot the password ask for a link by email. Submitting sends the address under
 * an overlay and then opens the success page. A failure ends in an alert if the server knows no
 * such account, and otherwise in a toast, and the user stays on the form.
 */
import { Component, inject, signal } from '@angular/core';
import { form, FormField, pattern, required, submit } from '@angular/forms/signals';
import { RouterLink } from '@angular/router';
import { IonBackButton } from '@ionic/angular/ion-back-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRouterLinkWithHref } from '@ionic/angular/ion-router-link';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { AlertService } from '../../../core/alert.service';
import { ApiService } from '../../../core/api.service';
import { sendAndConfirm, ChangeFailedError } from '../../../core/http/send-and-confirm';
import { LoadingOverlayService } from '../../../core/loading-overlay.service';
import { ToastService } from '../../../core/toast.service';
import { TextFieldComponent } from '../../../ui/fields/text-field.component';
import { EMAIL_PATTERN } from '../../email-pattern';
import { dissolve } from '../fade';
import { PanelComponent } from '../panel/panel.component';

/**
 * Serves both to recognise the server's refusal and as the text of the alert, so rewording it for
 * users would break the recognition.
 */
const UNKNOWN = 'Unfortunately no accounts were found to match the given details.';

@Component({
  selector: 'app-forgot',
  imports: [
    FormField,
    IonBackButton,
    IonContent,
    IonRouterLinkWithHref,
    PanelComponent,
    RouterLink,
    TextFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './forgot.component.html',
  styleUrl: '../entry-page.scss',
})
export class ForgotComponent {
  private readonly alerts = inject(AlertService);
  private readonly api = inject(ApiService);
  private readonly nav = inject(NavController);
  private readonly overlay = inject(LoadingOverlayService);
  private readonly toasts = inject(ToastService);

  protected readonly dissolve = dissolve;
  protected readonly form = form(
    signal({ email: '' }),
    (fields) => {
      // These two supply messages for the field; they don't hold back a submit, see
      // `resetPassword`.
      required(fields.email, { message: 'Email is required' });
      pattern(fields.email, EMAIL_PATTERN, { message: 'Please enter a valid email address' });
    },
    { name: 'forgot' },
  );

  async resetPassword(event?: Event): Promise<void> {
    // Keeps the browser from submitting the form itself, which would reload the page.
    event?.preventDefault();
    await submit(this.form, { action: () => this.askForLink(), ignoreValidators: 'all' });
  }

  /** Asks the server to mail a link. The server checks the address itself. */
  private async askForLink(): Promise<void> {
    const params = { ea: this.form.email().value() };
    const request = this.api.getKvText('drills/SetTemporaryPassword.do', params, { page: true });
    try {
      // The overlay covers the request but not the change of page. `refusal` names the reply that
      // counts as a failure, so that it lands in the `catch` below.
      await this.overlay.during(() => sendAndConfirm(request, { refusal: new RegExp(UNKNOWN) }));
      await this.nav.navigateForward('/logged-out/forgot-success');
    } catch (error) {
      // A change that failed with another reply is no proof of an unknown address, so it gets the
      // general toast, as does a failed navigation. Neither branch throws again, so the submit
      // ends normally.
      if (error instanceof ChangeFailedError && error.reply.includes(UNKNOWN)) {
        await this.alerts.say(`${UNKNOWN}\n\nPlease try again`, 'No Account Found', 'Ok');
      } else await this.toasts.presentToast('Something went wrong, try again');
    }
  }
}
