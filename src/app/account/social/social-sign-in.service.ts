import { inject, Service } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { withLatestFrom } from 'rxjs';
import { AlertService } from '../../core/alert.service';
import { isAndroidApp, isIosApp } from '../../core/device/platform';
import { HttpQueueService } from '../../core/http/http-queue.service';
import type { LoginRecord } from '../../core/storage.service';
import { SignInService } from '../sign-in.service';
import { SignOutService } from '../sign-out.service';
import { UserAccountService } from '../user-account.service';
import { mayRenew } from '../user-record';
import { SocialAccounts } from './social-accounts.service';
import { registrationQuery, type SocialIdentity, type SocialNetwork } from './social-identity';
import { SocialNetworks } from './social-networks.service';

export type PlatformType = 'web' | 'iOsApp' | 'droidApp';

/**
 * Signs people in with their account at a social network, also again later, and registers new
 * users.
 */
@Service()
export class SocialSignInService {
  private readonly account = inject(UserAccountService);
  private readonly accounts = inject(SocialAccounts);
  private readonly networks = inject(SocialNetworks);
  private readonly signOutService = inject(SignOutService);
  private readonly signInService = inject(SignInService);
  private readonly alerts = inject(AlertService);
  private readonly platform = inject(Platform);
  private readonly queue = inject(HttpQueueService);

  readonly platformType: PlatformType = isIosApp() ? 'iOsApp' : isAndroidApp() ? 'droidApp' : 'web';
  /** Apple sends the e-mail address only at the first sign-in. */
  private lastAppleEmail: string | undefined;

  constructor() {
    this.queue
      .getFiredAutoLogin()
      .pipe(withLatestFrom(this.account.loggingIn))
      .subscribe(([{ trigger, isSocial }, loggingIn]) => {
        if (!trigger || !isSocial || loggingIn === 'yes') return;
        // Another user is asked for the password instead.
        if (mayRenew(isSocial, this.account.currentUser())) void this.autoSocial(isSocial, false);
      });
    this.account.signingOut.subscribe((waitFor) => waitFor(this.networks.signOut()));
  }

  /**
   * Signs in with a social network, and registers a new user; shows a message if something goes
   * wrong.
   */
  signIn(network: SocialNetwork, rememberMe: boolean, forward?: string): Promise<boolean> {
    if (network === 'google') return this.googleSignIn(rememberMe, forward);
    if (network === 'apple') return this.appleSignIn(rememberMe, forward);
    return this.signInWithFB(rememberMe, forward);
  }

  async googleSignIn(rememberMe: boolean, forward?: string): Promise<boolean> {
    await this.platform.ready();
    if (!(await this.networks.isKnownAt('google'))) return false;
    let google, profile;
    try {
      google = await this.networks.provider('google');
      profile = await google.signIn();
    } catch (error) {
      console.log('Google sign-in', error);
      await this.sayLoginFailed();
    }
    if (!profile?.identityToken) return false;
    const identity: SocialIdentity = { type: 'google', ...profile, rememberMe, forward };
    if ((await this.accounts.loginUserById(identity, false)) || (await this.register(identity)))
      return true;
    await google?.signOut?.().catch(() => undefined);
    return false;
  }

  async signInWithFB(rememberMe: boolean, forward?: string): Promise<boolean> {
    await this.networks.isKnownAt('facebook');
    const profile = await this.networks
      .provider('facebook')
      .then((provider) => provider.signIn())
      .catch((error) => console.log('Facebook sign-in', error));
    if (!profile) {
      await this.sayLoginFailed();
      return false;
    }
    if (!profile.email) return false;
    const identity: SocialIdentity = { type: 'facebook', ...profile, rememberMe, forward };
    if (await this.accounts.loginUserById(identity, false, identity.identityToken)) return true;
    return this.accounts.connectFacebook(identity);
  }

  async appleSignIn(rememberMe: boolean, forward?: string): Promise<boolean> {
    const apple = await this.networks.provider('apple');
    let profile;
    try {
      profile = await apple.signIn();
    } catch (error) {
      console.log('Apple sign-in', error);
      await this.sayLoginFailed();
    }
    if (!profile?.identityToken) return false;
    const email = (this.lastAppleEmail = profile.email || this.lastAppleEmail);
    const identity: SocialIdentity = { type: 'apple', ...profile, email, rememberMe, forward };
    return (await this.accounts.loginUserById(identity, false)) || this.register(identity);
  }

  /** Signs a remembered user of a social network in again; signs out if the server refuses. */
  async autoSocial(record: LoginRecord, cacheFirst: boolean): Promise<boolean> {
    const { rememberMe, isSocialLogin, socialIdent } = record;
    if (rememberMe !== true || !isSocialLogin) return false;
    const type = isSocialLogin as SocialNetwork;
    this.account.setLoggingIn('yes');
    if (await this.signInService.getUserProperties(true, cacheFirst, type, socialIdent)) {
      this.account.setLoggingIn('no');
      return true;
    }
    if (!mayRenew(record, this.account.currentUser())) {
      this.account.setLoggingIn('no');
      return false;
    }
    const identity: SocialIdentity = { type, rememberMe, identityToken: socialIdent };
    const isIn = await this.accounts.loginUserById(identity, false, socialIdent);
    if (isIn) return true;
    this.queue.abandonRelogin();
    // A server that failed or can't be reached hasn't refused the user.
    if (isIn === undefined) return false;
    await this.signOutService.drop('/welcome');
    return false;
  }

  private async register(identity: SocialIdentity): Promise<boolean> {
    if (identity.email && (await this.accounts.checkConnectUser(identity))) return true;
    return this.accounts.registerAction(registrationQuery(identity), identity, true);
  }

  private sayLoginFailed(): Promise<void> {
    return this.alerts.say('Please try again', 'Login Failed');
  }
}
