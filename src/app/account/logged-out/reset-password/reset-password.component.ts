/*
 * Lets a user set a new password through a mailed link. Entering the view takes two values from
 * the address and asks the server about them, which fills in the person or marks the link as
 * refused. Submitting the form sends both passwords with those values, and the resulting account
 * goes into fullUser, from which loginAndOpen signs in before it loads the app. The link and the
 * last unconfirmed password are kept between attempts, because a repeated try is judged by them.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, signal } from '@angular/core';
import { form, FormField, minLength, required, submit, validate } from '@angular/forms/signals';
import { RouterLink } from '@angular/router';
import type { ViewDidEnter } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRouterLinkWithHref } from '@ionic/angular/ion-router-link';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { tap } from 'rxjs';
import { AlertService } from '../../../core/alert.service';
import { ApiService } from '../../../core/api.service';
import { AppPlatformLocation } from '../../../core/app-platform-location';
import { isNativeApp } from '../../../core/device/platform';
import { sendAndConfirm, isUnconfirmed, failureMessage } from '../../../core/http/send-and-confirm';
import { LoadingOverlayService } from '../../../core/loading-overlay.service';
import { readJson } from '../../../core/read-json';
import type { Person } from '../../../core/records/person';
import { SETTINGS } from '../../../core/settings';
import { ToastService } from '../../../core/toast.service';
import { ProfileThumbComponent } from '../../../ui/cards/profile-thumb.component';
import { TextFieldComponent } from '../../../ui/fields/text-field.component';
import { IconComponent } from '../../../ui/icon/icon.component';
import { SignInService } from '../../sign-in.service';
import type { UserAccount } from '../../user-details';
import { PanelComponent } from '../panel/panel.component';
import { linkValues, successParts } from './success-parts';

const OVERLAY = { translucent: true, cssClass: 'blackOnWhite' };
const TOO_SHORT = 'Password must be longer than 5 characters';

/**
 * The page that the mailed link opens. It shows whose account it is, asks for a new password, and
 * then leads on to the app.
 */
@Component({
  selector: 'app-reset-password',
  imports: [
    FormField,
    IconComponent,
    IonContent,
    IonRouterLinkWithHref,
    IonSpinner,
    NgTemplateOutlet,
    PanelComponent,
    ProfileThumbComponent,
    RouterLink,
    TextFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './reset-password.component.html',
  styleUrls: ['../entry-page.scss', './reset-password.component.scss'],
})
export class ResetPasswordComponent implements ViewDidEnter {
  private readonly address = inject(AppPlatformLocation);
  private readonly signIn = inject(SignInService);
  private readonly alerts = inject(AlertService);
  private readonly api = inject(ApiService);
  private readonly overlay = inject(LoadingOverlayService);
  private readonly platform = inject(Platform);
  private readonly settings = inject(SETTINGS);
  private readonly texts = inject(TranslateService);
  private readonly toasts = inject(ToastService);

  private link: { ui: string; e: string } | undefined;
  /** The server refused the link, or couldn't be asked. */
  protected readonly isRefused = signal(false);
  protected readonly user = signal<Person | undefined>(undefined);
  /** A password that the server may have stored without confirming it. */
  private tried = '';
  /** The account with its new password, once that is stored. */
  protected readonly fullUser = signal<Partial<UserAccount> | undefined>(undefined);
  protected readonly storeLink = signal('');
  protected readonly siteLink = this.settings.publicSite;
  /**
   * The native check comes first, so the app counts as "phone app" whatever the platform says
   * about its window; only browsers are split by "mobileweb".
   */
  protected readonly parts = successParts(
    isNativeApp()
      ? 'phone app'
      : this.platform.is('mobileweb')
        ? 'phone browser'
        : 'desktop browser',
  );

  private readonly passwords = signal({ newPassword: '', confirmPassword: '' });
  protected readonly form = form(
    this.passwords,
    (fields) => {
      for (const field of [fields.newPassword, fields.confirmPassword]) {
        required(field, { error: { kind: 'required' } });
        // With a limit of 6, "abcde" is refused and "abcdef" accepted. An empty value is left to
        // the required rule.
        minLength(field, 6, { message: TOO_SHORT });
      }
      // The error belongs to the second field, but the rule reads the signal with both passwords,
      // so a change to either one runs it again.
      validate(fields.confirmPassword, () => this.passwordMatch(this.passwords()));
    },
    { name: 'reset' },
  );
  protected readonly isValid = computed(() => this.form().valid());

  /** Returns an error if the passwords differ. */
  passwordMatch({ newPassword, confirmPassword }: ReturnType<typeof this.passwords>) {
    if (newPassword === confirmPassword) return undefined;
    const message = this.texts.instant('profile.password.noMatch');
    return { kind: 'passwordNotMatch', message };
  }

  async ionViewDidEnter(): Promise<void> {
    // Falls back on the values read earlier, because the view may be entered again when the
    // address no longer holds them: storePassword has another address shown after a success.
    this.link = linkValues(location.search) ?? this.link;
    // Turns every doubt into a refusal for the display: a missing link gives false without a
    // request, and so does a rejected check.
    const isGood = () => !!this.link && this.isGood().catch(() => false);
    this.isRefused.set(!(await this.overlay.during(async () => isGood(), OVERLAY)));
    if (this.isRefused()) await this.toasts.presentToast('Unable to verify url');
  }

  /** Reads whose link it is, and returns whether it still works; rejects if that is unknown. */
  private isGood(): Promise<boolean> {
    const request = this.api
      .getKvText('/SetupResetPassword.do', this.link)
      .pipe(tap((reply) => this.user.set(readJson(reply))));
    // A definite error resolves to false, and an unconfirmed one rejects again. The two must stay
    // apart, because storePassword takes false as a sign that the link is used up.
    return sendAndConfirm(request).catch((error) => isUnconfirmed(error) && Promise.reject(error));
  }

  async updatePassword(event?: Event): Promise<void> {
    event?.preventDefault();
    // Here the validators count, unlike on the login page: the action doesn't run while a rule
    // reports an error.
    await submit(this.form, () => this.storePassword());
  }

  private async storePassword(): Promise<void> {
    const { newPassword, confirmPassword } = this.passwords();
    const body = { p1: newPassword, p2: confirmPassword, confirmEmail: false, ...this.link };
    const address = `${this.settings.productionServer}/ResetPassword.do`;
    const request = this.api.postKv<UserAccount>(address, body);
    try {
      // The result is either the account that the server returns or, if only the link check shows
      // that the password was stored, an empty object. For a link already refused on entry, the
      // last two options are left out, since another refusal would prove nothing about this
      // request.
      const storing = sendAndConfirm<UserAccount, Partial<UserAccount>>(request, {
        read: (account) => account,
        // A link works only once. If it worked before and doesn't now, the password was stored.
        ...(!this.isRefused() && {
          // A link that still works gives false, so nothing counts as found; a refused link gives
          // {}. If the check itself stays unconfirmed, it rejects and claims neither.
          find: async () => !(await this.isGood()) && {},
          isRepeated: newPassword === this.tried,
        }),
      });
      this.fullUser.set(await this.overlay.during(() => storing, OVERLAY));
      // The link works only once, and signing in may reload the page.
      this.address.show('/app/home');
      const { androidStorePage, iosStorePage } = this.settings;
      // Every platform but Android gets the iOS address, even a desktop browser, for which
      // successParts sets storeButton to false.
      this.storeLink.set(this.platform.is('android') ? androidStorePage : iosStorePage);
    } catch (error) {
      // Keeps only a password whose fate is unknown, so that sending the same one again counts as
      // repeated. A definite refusal clears it.
      this.tried = isUnconfirmed(error) ? newPassword : '';
      const refused = 'There was an error in updating your password.';
      const message = failureMessage(error, refused, 'your password was updated');
      await this.alerts.say(message, 'Update Password Failed');
    }
    // Reached after success and failure alike, so a new attempt starts with empty fields.
    this.form().reset({ newPassword: '', confirmPassword: '' });
  }

  async loginAndOpen(): Promise<void> {
    const account = this.fullUser();
    if (!account) return;
    const { userName, password } = account;
    const login = { userName: String(userName), password: String(password), rememberMe: false };
    // An account of {} has no userName, so the sign-in is skipped. The test must use the original
    // value, because String() has already turned a missing name into the text "undefined".
    if (userName) await this.overlay.during(() => this.signIn.login(login, '', true), OVERLAY);
    // Loads a new document instead of navigating in the router, whatever login returned; only a
    // rejection above prevents it.
    location.assign(`${this.settings.productionServer}/kv/app/home`);
  }
}
