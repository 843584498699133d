/*
 * Signs a user in by email and password or through a social network. A submitted form goes through
 * login, which keeps it in its submitting state while logIn checks the values and asks
 * SignInService; a refusal is then reported separately. A user who turns out to be signed in is
 * led away by LastRouteService. Entering the view disables the menu and tells the frame through
 * LoginStateService that the login page is open, and leaving the view undoes both.
 */
import { Component, inject, type OnDestroy, signal, viewChild } from '@angular/core';
import { form, FormField, required, submit } from '@angular/forms/signals';
import { RouterLink } from '@angular/router';
import type { ViewDidEnter, ViewDidLeave } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRouterLinkWithHref } from '@ionic/angular/ion-router-link';
import { MenuController } from '@ionic/angular/menu-controller';
import { TranslatePipe } from '@ngx-translate/core';
import type { Subscription } from 'rxjs';
import { AlertService } from '../../../core/alert.service';
import { focusedField } from '../../../core/focus/in-use';
import { KeyboardService } from '../../../core/keyboard.service';
import { LoadingOverlayService } from '../../../core/loading-overlay.service';
import { TextFieldComponent } from '../../../ui/fields/text-field.component';
import { SignInService } from '../../sign-in.service';
import { SocialButtonsComponent } from '../../social/social-buttons.component';
import type { SocialNetwork } from '../../social/social-identity';
import { SocialSignInService } from '../../social/social-sign-in.service';
import { dissolve } from '../fade';
import { LastRouteService } from '../last-route.service';
import { LoginStateService } from '../login-state.service';
import { PanelComponent } from '../panel/panel.component';

@Component({
  selector: 'app-login',
  imports: [
    FormField,
    IonContent,
    IonRouterLinkWithHref,
    PanelComponent,
    RouterLink,
    SocialButtonsComponent,
    TextFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './login.component.html',
  styleUrl: '../entry-page.scss',
  styles: `
    /* When this animation starts, the browser has filled a field in. */
    ::ng-deep app-login input:is(:autofill, :-webkit-autofill) {
      animation: filled-in 1ms;
    }
    @keyframes filled-in {
      to {
        opacity: 1;
      }
    }
  `,
})
export class LoginComponent implements ViewDidEnter, ViewDidLeave, OnDestroy {
  private readonly signIn = inject(SignInService);
  private readonly alerts = inject(AlertService);
  private readonly keyboard = inject(KeyboardService);
  private readonly loginState = inject(LoginStateService);
  private readonly menus = inject(MenuController);
  private readonly overlay = inject(LoadingOverlayService);
  private readonly social = inject(SocialSignInService);
  private keyboardHides: Subscription | undefined;

  private readonly password = viewChild.required<TextFieldComponent>('password');
  protected readonly dissolve = dissolve;
  protected readonly networks: SocialNetwork[] =
    this.social.platformType === 'iOsApp'
      ? ['facebook', 'apple', 'google']
      : ['facebook', 'google'];
  /** Whether the browser has filled in both fields. It hides their values until the first press. */
  protected readonly isFilledIn = signal(false);
  protected readonly form = form(
    signal({ email: '', password: '' }),
    (fields) => {
      required(fields.email);
      required(fields.password);
    },
    { name: 'login' },
  );

  constructor() {
    // The lookahead wants the address part to end after "login": "/welcome/login" and
    // "/logged-out/login?x=1" match, but "/login-help" doesn't. The call belongs in the
    // constructor because takeUntilDestroyed needs an injection context.
    inject(LastRouteService).redirectSignedIn(/\/login(?![^?#;])/);
  }

  ionViewDidEnter(): void {
    void this.menus.enable(false, 'm1');
    this.loginState.setLoginState(true);
    // Ionic can enter the same page instance again, so an earlier subscription is dropped first to
    // keep just one.
    this.keyboardHides?.unsubscribe();
    this.keyboardHides = this.keyboard.keyboardState.subscribe((state) => {
      if (state !== 'keyboardDidHide') return;
      document.documentElement.style.setProperty('--app-keyboard-height', '0px');
    });
  }

  ionViewDidLeave(): void {
    this.loginState.setLoginState(false);
    // Leaving a page that stays in the outlet's stack doesn't destroy it, so the clean-up is
    // called by hand. It runs again at the real destruction, which is why its steps must bear
    // repeating.
    this.ngOnDestroy();
  }

  ngOnDestroy(): void {
    void this.menus.enable(true, 'm1');
    this.keyboardHides?.unsubscribe();
  }

  protected async login(event: Event): Promise<void> {
    event.preventDefault();
    // Ignoring the validators lets the action run with empty fields too, so that logIn can answer
    // with an alert. Otherwise an invalid form would end the submit without a word from here.
    await submit(this.form, { action: () => this.logIn(), ignoreValidators: 'all' });
  }

  private async logIn(): Promise<void> {
    const { email: userName, password } = this.form().value();
    // Takes the place of the required rules that the submit skips. An empty value stops here
    // before any request, while a password made of spaces passes.
    if (!userName || !password) {
      return this.alerts.say('Did you enter both your email and password?');
    }
    const login = { userName, password, rememberMe: true };
    const isIn = await this.overlay.during(() => this.signIn.login(login, '/app/home'));
    // Not awaited: until the action ends, the form ignores a second press on its button.
    if (!isIn) void this.reportFailure();
  }

  private async reportFailure(): Promise<void> {
    // Opens an overlay of its own, because the one around the login has ended by now.
    const message = await this.overlay.during(() => this.signIn.loginError());
    await this.alerts.open({ message, buttons: ['OK'] });
    // The user may already be typing, or trying again.
    if (!focusedField() && !this.form().submitting()) this.password().focus();
  }

  protected signInBy(network: SocialNetwork): void {
    void this.social.signIn(network, true, '/');
  }
}
