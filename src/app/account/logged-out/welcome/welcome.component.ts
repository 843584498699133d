/*
 * Signs a user in with an email and password or through a social network. The constructor prepares
 * the networks on offer; login checks its arguments, passes them on with the current rememberMe,
 * and shows the service's reason after a refusal.
 */
import { Component, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonInput } from '@ionic/angular/ion-input';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { Platform } from '@ionic/angular/platform';
import { AlertService } from '../../../core/alert.service';
import { IconComponent } from '../../../ui/icon/icon.component';
import { SignInService } from '../../sign-in.service';
import type { SocialNetwork } from '../../social/social-identity';
import { SocialNetworks } from '../../social/social-networks.service';
import { SocialSignInService } from '../../social/social-sign-in.service';
import { PanelComponent } from '../panel/panel.component';
import { ShowPlatformDirective } from '../show-platform.directive';

/** The plain login page, which asks whether to remember the user. */
@Component({
  selector: 'app-welcome',
  imports: [
    IconComponent,
    IonContent,
    IonHeader,
    IonInput,
    IonTitle,
    IonToolbar,
    PanelComponent,
    ShowPlatformDirective,
  ],
  templateUrl: './welcome.component.html',
  styleUrl: './welcome.component.scss',
})
export class WelcomeComponent {
  private readonly signIn = inject(SignInService);
  private readonly alerts = inject(AlertService);
  protected readonly networks = inject(SocialNetworks);
  protected readonly social = inject(SocialSignInService);
  protected readonly showFacebook = !inject(Platform).is('android');
  protected readonly rememberMe = signal(true);

  constructor() {
    const networks: SocialNetwork[] = ['facebook', 'google', 'apple'];
    // Narrows the list to the networks on offer before preparing them. The result isn't awaited,
    // so the page doesn't wait for it.
    void this.networks.prepare(networks.filter((network) => this.networks.offers(network)));
  }

  protected textOf({ value }: IonInput): string {
    // An input's value can be a string, a number, null or undefined. Null and undefined become an
    // empty text, which login reports as missing, while 0 becomes "0" and is kept.
    return String(value ?? '');
  }

  protected async login(event: Event, userName: string, password: string): Promise<void> {
    event.preventDefault();
    if (!userName || !password) {
      return this.alerts.say('Did you enter both your email and password?');
    }
    const login = { userName, password, rememberMe: this.rememberMe() };
    const isIn = await this.signIn.login(login, '/app/home');
    // The inner call finishes first, so the alert opens with the complete reason.
    if (!isIn) await this.alerts.say(await this.signIn.loginError());
  }
}
