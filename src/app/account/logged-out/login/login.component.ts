import { Component, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { form, FormField, required } from '@angular/forms/signals';
import { RouterLink } from '@angular/router';
import {
  AlertController,
  IonContent,
  IonRouterLinkWithHref,
  MenuController,
  type ViewDidEnter,
  type ViewDidLeave,
} from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadingOverlayService } from '../../../core/loading-overlay.service';
import { TextFieldComponent } from '../../../frame/shared/components/text-field.component';
import { UserAccountService } from '../../user-account.service';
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
    TextFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './login.component.html',
  styleUrl: './login.component.scss',
})
export class LoginComponent implements ViewDidEnter, ViewDidLeave {
  private readonly account = inject(UserAccountService);
  private readonly alerts = inject(AlertController);
  private readonly loginState = inject(LoginStateService);
  private readonly menus = inject(MenuController);
  private readonly overlay = inject(LoadingOverlayService);

  protected readonly form = form(
    signal({ email: '', password: '' }),
    (fields) => {
      required(fields.email);
      required(fields.password);
    },
    { name: 'login' },
  );

  constructor() {
    const lastRoute = inject(LastRouteService);
    this.account.loggedInUser.pipe(takeUntilDestroyed()).subscribe(({ user }) => {
      if (user) void lastRoute.loadLastNow();
    });
  }

  ionViewDidEnter(): void {
    void this.menus.enable(false, 'm1');
    this.loginState.setLoginState(true);
  }

  ionViewDidLeave(): void {
    this.loginState.setLoginState(false);
    void this.menus.enable(true, 'm1');
  }

  protected async login(event: Event): Promise<void> {
    event.preventDefault();
    const { email: userName, password } = this.form().value();
    if (!userName || !password) return this.say('Did you enter both your email and password?');
    const login = { userName, password, rememberMe: true };
    const isIn = await this.overlay.during(() => this.account.login(login, '/app/home'));
    if (!isIn) await this.say('Login failed, are your details correct?');
  }

  private async say(message: string): Promise<void> {
    const alert = await this.alerts.create({ message, buttons: ['OK'] });
    await alert.present();
  }
}
