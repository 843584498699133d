import { ApplicationRef, Component, ElementRef, inject, signal } from '@angular/core';
import { form, FormField, submit } from '@angular/forms/signals';
import { IonBackButton } from '@ionic/angular/ion-back-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { AlertService } from '../../../core/alert.service';
import { AnalyticsService } from '../../../core/analytics.service';
import { ApiService } from '../../../core/api.service';
import { sendAndConfirm, failureMessage } from '../../../core/http/send-and-confirm';
import { LoadingOverlayService } from '../../../core/loading-overlay.service';
import { SETTINGS } from '../../../core/settings';
import { ToastService } from '../../../core/toast.service';
import { FieldMessagesComponent } from '../../../ui/fields/field-messages.component';
import { TextFieldComponent } from '../../../ui/fields/text-field.component';
import { IconComponent } from '../../../ui/icon/icon.component';
import { OverlayService } from '../../../ui/modal/overlay.service';
import type { ChosenCountry } from '../../edit-country/edit-country.component';
import { BackdropComponent } from '../../logged-out/backdrop/backdrop.component';
import { PanelComponent } from '../../logged-out/panel/panel.component';
import { ReturnUrlService } from '../../return-url.service';
import { SignInService } from '../../sign-in.service';
import { EMPTY_REGISTRATION, registerQuery, registrationRules } from '../registration';

const REGISTERED = 'Thank you for registering your Kestrova account';
/** Uncovers the form after 5 s, however long the server takes. */
const BRIEFLY = { duration: 5000 };
const FAILED = 'Error creating account';
const TAKEN = `Email already in use.

This email address is already in use with Kestrova or one of it's related products. Please use a different email address or click Reset, to be emailed a password reset link to verify the email address and reset the password then login to Kestrova`;

@Component({
  selector: 'app-register-page',
  imports: [
    BackdropComponent,
    FieldMessagesComponent,
    FormField,
    IconComponent,
    IonBackButton,
    IonContent,
    PanelComponent,
    TextFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './register-page.component.html',
  styleUrls: [
    '../../logged-out/entry-page.scss',
    '../../../ui/fields/field-box.scss',
    './register-page.component.scss',
  ],
})
export class RegisterPageComponent {
  private readonly app = inject(ApplicationRef);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly signIn = inject(SignInService);
  private readonly alerts = inject(AlertService);
  private readonly analytics = inject(AnalyticsService);
  private readonly api = inject(ApiService);
  private readonly returnUrl = inject(ReturnUrlService);
  private readonly dialogs = inject(OverlayService);
  private readonly overlay = inject(LoadingOverlayService);
  private readonly settings = inject(SETTINGS);
  private readonly toasts = inject(ToastService);

  protected readonly roles = ['Coach', 'Player', 'Parent', 'Other'];
  protected readonly form = form(signal(EMPTY_REGISTRATION), registrationRules, {
    name: 'register',
  });
  private countryId = '';
  /** The last address for which this form has requested an account. */
  private tried = '';

  /** Opens the terms. If the user accepts them there, submits the form at once. */
  async readTNc(): Promise<void> {
    const { TermsComponent } = await import('../terms/terms.component');
    const { data } = await this.dialogs.open<string>({ component: TermsComponent });
    if (data !== 'agree') return;
    this.form.agree().value.set(true);
    await this.submit();
  }

  async editCountry(event: Event): Promise<void> {
    event.stopPropagation();
    const { EditCountryComponent } = await import('../../edit-country/edit-country.component');
    const { data } = await this.dialogs.open<ChosenCountry>({
      component: EditCountryComponent,
      componentProps: { saveToDB: false, finishedButton: 'Ok' },
      cssClass: 'editCountry',
    });
    this.form.where().markAsTouched();
    if (!data?.id) return;
    this.countryId = data.id;
    this.form.where().value.set(data.name);
  }

  async submit(event?: Event): Promise<void> {
    event?.preventDefault();
    await submit(this.form, {
      action: () => this.continue(),
      onInvalid: () => event && this.goToMissing(),
    });
  }

  /** Moves the focus to the first field that needs a change. Its message appears below it. */
  private goToMissing(): void {
    this.app.tick();
    const field = '.wrong :is(input, select, button)';
    this.host.querySelector<HTMLElement>(field)?.focus();
  }

  /**
   * Registers if the address is free. If that can't be checked, tries anyway, and the server decides.
   */
  private async continue(): Promise<void> {
    const { email } = this;
    const isTaken = await this.overlay.during(() => this.isTaken().catch(() => undefined), BRIEFLY);
    if (isTaken === undefined) void this.toast(FAILED);
    // An earlier try without an answer may have created the account. Then the user can sign in.
    const isOwn = isTaken && email === this.tried && (await this.login());
    if (isTaken && !isOwn) return this.offerReset();
    this.tried = email;
    try {
      if (!isOwn) await this.overlay.during(() => this.doRegister(isTaken === false), BRIEFLY);
    } catch (error) {
      return this.toast(failureMessage(error, FAILED, 'your account was created'));
    }
    void this.toast(REGISTERED, 3000);
    this.analytics.logEvent('registered_from_form');
    if (isOwn || (await this.login())) return;
    await this.alerts.say(await this.overlay.during(() => this.signIn.loginError()));
  }

  private get email(): string {
    return this.form.email().value().toLowerCase();
  }

  private async isTaken(): Promise<boolean> {
    const params = { u: this.email, json: true };
    const request = this.api.getKv<{ forward?: string } | null>('/CheckUser.do', params, {
      ttl: 0,
    });
    return (await firstValueFrom(request))?.forward === 'bad';
  }

  /**
   * Registers the user. If there is no clear reply, an address that was free before and is taken
   * now proves the new account.
   */
  private doRegister(wasFree: boolean): Promise<true> {
    const params = registerQuery(this.form().value(), this.countryId);
    const options = { ttl: 0, page: true };
    const request = this.api.postKvText('/drills/RegisterNewUser.do', params, options);
    const read = (reply: string) => reply.includes(REGISTERED) as true;
    return sendAndConfirm(request, {
      read,
      ...(wasFree && { find: () => this.isTaken() as Promise<true> }),
    });
  }

  private login(): Promise<boolean> {
    const password = this.form.password().value();
    const login = { userName: this.email, password, rememberMe: true };
    const page = this.returnUrl.address ?? '/app/home';
    return this.overlay.during(() => this.signIn.login(login, page));
  }

  /** Offers a page of the older web site that mails a reset link to the address. */
  private async offerReset(): Promise<void> {
    const page = `${this.settings.productionServer}/drills/utils/login.jsp`;
    const address = `${page}?kv21&iforgot=${encodeURIComponent(this.email)}`;
    // Browsers only open a window while they handle a press.
    const handler = () => void window.open(address, '_blank', 'noopener');
    await this.alerts.open({
      header: 'Unable to create account',
      message: TAKEN,
      buttons: [
        { text: 'Cancel', role: 'cancel' },
        { text: 'Reset', handler },
      ],
    });
  }

  /** The page reloads after the sign-in if somebody else was signed in before. */
  private toast(message: string, duration = 5000): Promise<void> {
    return this.toasts.presentLasting({ message, position: 'top', duration });
  }
}
