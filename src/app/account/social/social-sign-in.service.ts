import { inject, Injector, Service } from '@angular/core';
import type { AlertButton } from '@ionic/angular';
import { Platform } from '@ionic/angular/platform';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom, withLatestFrom } from 'rxjs';
import { AlertService } from '../../core/alert.service';
import { ApiService } from '../../core/api.service';
import { isAndroidApp, isIosApp, isNativeApp } from '../../core/device/platform';
import { hasSocialPlugin } from '../../core/device/social-plugins';
import { HttpQueueService } from '../../core/http/http-queue.service';
import type { Values } from '../../core/http/query';
import { LoadingOverlayService } from '../../core/loading-overlay.service';
import { SETTINGS } from '../../core/settings';
import type { LoginRecord } from '../../core/storage.service';
import { SignInService } from '../sign-in.service';
import { SignOutService } from '../sign-out.service';
import { UserAccountService } from '../user-account.service';
import { UserActionService } from '../user-action.service';
import { SOCIAL_PROVIDERS } from './load-providers';
import {
  byIdQuery,
  connectQuery,
  readSocialReply,
  reasonKey,
  registrationQuery,
  type SocialIdentity,
  type SocialNetwork,
} from './social-identity';
import type { SocialProvider } from './social-providers';

export type PlatformType = 'web' | 'iOsApp' | 'droidApp';

const TAIL = { forwardPage: 'properties' };

/** Signs people in, registers them and signs them in again by their account at a network. */
@Service()
export class SocialSignInService {
  private readonly account = inject(UserAccountService);
  private readonly signOutService = inject(SignOutService);
  private readonly signInService = inject(SignInService);
  private readonly actions = inject(UserActionService);
  private readonly alerts = inject(AlertService);
  private readonly api = inject(ApiService);
  private readonly injector = inject(Injector);
  private readonly loadProviders = inject(SOCIAL_PROVIDERS);
  private readonly overlay = inject(LoadingOverlayService);
  private readonly platform = inject(Platform);
  private readonly queue = inject(HttpQueueService);
  private readonly settings = inject(SETTINGS);
  private readonly texts = inject(TranslateService);

  readonly platformType: PlatformType = isIosApp() ? 'iOsApp' : isAndroidApp() ? 'droidApp' : 'web';
  private providers: ReturnType<typeof this.loadProviders> | undefined;
  /** Apple tells the e-mail at the first sign-in only. */
  private lastAppleEmail: string | undefined;

  constructor() {
    this.queue
      .getFiredAutoLogin()
      .pipe(withLatestFrom(this.account.loggingIn))
      .subscribe(([{ trigger, isSocial }, loggingIn]) => {
        if (trigger && isSocial && loggingIn !== 'yes') void this.autoSocial(isSocial, false);
      });
    this.account.signingOut.subscribe(() => void this.signOut());
  }

  /** Whether a network's sign-in can work here. */
  offers(network: SocialNetwork): boolean {
    if (isNativeApp()) return hasSocialPlugin(network);
    const { googleClientId, facebookAppId, appleServiceId } = this.settings;
    return !!{ google: googleClientId, facebook: facebookAppId, apple: appleServiceId }[network];
  }

  /** Loads the sign-ins that a page offers, before anybody taps on them. */
  async prepare(networks: SocialNetwork[]): Promise<void> {
    for (const network of networks) {
      await this.provider(network)
        .then((provider) => provider.prepare?.())
        .catch((error) => console.log('No sign-in by', network, error));
    }
  }

  private async provider(network: SocialNetwork): Promise<SocialProvider> {
    this.providers ??= this.loadProviders(this.injector);
    return (await this.providers)[network];
  }

  /** The whole sign-in by one network, registration included; tells the user what goes wrong. */
  signIn(network: SocialNetwork, rememberMe: boolean, forward?: string): Promise<boolean> {
    if (network === 'google') return this.googleSignIn(rememberMe, forward);
    if (network === 'apple') return this.appleSignIn(rememberMe, forward);
    return this.signInWithFB(rememberMe, forward);
  }

  async googleSignIn(rememberMe: boolean, forward?: string): Promise<boolean> {
    await this.platform.ready();
    if (!(await this.isRightOrigin(this.settings.googleOrigins))) return false;
    const google = await this.provider('google');
    const profile = await google.signIn().catch(() => undefined);
    if (!profile?.identityToken) return false;
    const identity: SocialIdentity = { type: 'google', ...profile, rememberMe, forward };
    if ((await this.loginUserById(identity, false)) || (await this.register(identity))) return true;
    await google.signOut?.().catch(() => undefined);
    return false;
  }

  async signInWithFB(rememberMe: boolean, forward?: string): Promise<boolean> {
    await this.isRightOrigin(this.settings.facebookOrigins);
    const profile = await this.provider('facebook')
      .then((provider) => provider.signIn())
      .catch((error) => console.log('Facebook sign-in', error));
    if (!profile) {
      await this.sayLoginFailed();
      return false;
    }
    if (!profile.email) return false;
    const identity: SocialIdentity = { type: 'facebook', ...profile, rememberMe, forward };
    if (await this.loginUserById(identity, false, identity.identityToken)) return true;
    return this.connectFacebook(identity);
  }

  /** A new Facebook identity joins the account that has its e-mail; without one it is refused. */
  private async connectFacebook(identity: SocialIdentity): Promise<boolean> {
    if (!(await this.isUser(identity.email))) {
      await this.say('socialRegLogin.pleaseTryAgain');
      return false;
    }
    const reply = await this.ask('drills/FBConnect/ConnectUser.do', connectQuery(identity));
    if (reply?.includes('loggedInHomeSports2010')) return this.enter(identity);
    await this.alerts.say('error with FBConnect');
    return false;
  }

  async appleSignIn(rememberMe: boolean, forward?: string): Promise<boolean> {
    const apple = await this.provider('apple');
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
    return (await this.loginUserById(identity, false)) || this.register(identity);
  }

  /** Signs a remembered social user in again, without a word unless it fails. */
  async autoSocial(record: LoginRecord, cacheFirst: boolean): Promise<boolean> {
    const { rememberMe, isSocialLogin, socialIdent } = record;
    if (rememberMe !== true || !isSocialLogin) return false;
    const type = isSocialLogin as SocialNetwork;
    this.account.setLoggingIn('yes');
    if (await this.signInService.getUserProperties(true, cacheFirst, type, socialIdent)) {
      this.account.setLoggingIn('no');
      return true;
    }
    const identity: SocialIdentity = { type, rememberMe, identityToken: socialIdent };
    const isIn = await this.loginUserById(identity, false, socialIdent);
    if (isIn) return true;
    this.queue.abandonRelogin();
    // A server in trouble, or none in reach, has refused nobody: the user stays.
    if (isIn === undefined && this.account.currentUser().user) return false;
    await this.signOutService.logout('/welcome').catch(() => undefined);
    return false;
  }

  /**
   * Signs an identity in: by its id alone when that is given, else with all that is known of it.
   * Gives nothing when the server did not answer.
   */
  async loginUserById(
    identity: SocialIdentity,
    showErrors: boolean,
    networkId?: string,
  ): Promise<boolean | undefined> {
    if (!networkId && !identity.identityToken) {
      this.account.setLoggingIn('no');
      return false;
    }
    const query = networkId ? byIdQuery(identity.type, networkId) : registrationQuery(identity);
    const path = 'drills/FBConnect/SetupRegistration.do';
    return this.enterBy(path, { ...query, ...TAIL }, identity, showErrors);
  }

  async registerAction(
    query: Values,
    identity: SocialIdentity,
    showErrors: boolean,
  ): Promise<boolean> {
    const path = 'drills/FBConnect/Register.do';
    return !!(await this.enterBy(path, { ...query, ...TAIL }, identity, showErrors));
  }

  private async enterBy(
    path: string,
    query: Values,
    identity: SocialIdentity,
    showErrors: boolean,
  ): Promise<boolean | undefined> {
    this.account.setLoggingIn('yes');
    const answer = await this.overlay.during(() => this.ask(path, query));
    this.account.setLoggingIn('no');
    if (answer === undefined) return undefined;
    const reply = readSocialReply(answer);
    if (reply.errorReason !== undefined && showErrors) {
      const exit = { text: this.texts.instant('socialRegLogin.exit'), role: 'cancel' };
      await this.say(reasonKey(reply.errorReason), exit);
    }
    if (!reply.signedIn || !(await this.enter(identity))) return false;
    this.actions.recordUserAction(`${identity.type}Reg`);
    if (innerWidth < 500) this.actions.recordUserAction('registeredOnMobile');
    this.actions.recordUserAction('newUserNS');
    return true;
  }

  /** Links a new identity to the account that has its e-mail, if there is one. */
  async checkConnectUser(identity: SocialIdentity): Promise<boolean> {
    if (!(await this.isUser(identity.email))) return false;
    const reply = await this.ask('drills/FBConnect/ConnectUser.do', connectQuery(identity));
    if (reply?.includes('loggedInHomeSports2010')) return this.enter(identity);
    return !!reply?.includes('Account linked') && !!(await this.loginUserById(identity, true));
  }

  private async register(identity: SocialIdentity): Promise<boolean> {
    if (identity.email && (await this.checkConnectUser(identity))) return true;
    return this.registerAction(registrationQuery(identity), identity, true);
  }

  /** Ends the networks' own sign-in, so that the next person on this phone is asked. */
  async signOut(): Promise<void> {
    if (!this.providers) return;
    await (await this.provider('google')).signOut?.().catch(() => undefined);
  }

  private async isUser(email = ''): Promise<boolean> {
    const reply = await this.ask('CheckUser.do', { u: email });
    return !!reply?.includes('Invalid User Name');
  }

  /** The server's answer; none when the request failed. */
  private ask(path: string, query: Values): Promise<string | undefined> {
    return firstValueFrom(this.api.getKvText(path, query, { ttl: 0 })).catch(() => undefined);
  }

  private enter({ rememberMe, type, identityToken, forward }: SocialIdentity): Promise<boolean> {
    return this.signInService.getUserProperties(rememberMe, false, type, identityToken, forward);
  }

  private async isRightOrigin(origins: string[]): Promise<boolean> {
    const { origin } = location;
    if (isNativeApp() || !origins.length || origins.some((one) => origin.includes(one))) {
      return true;
    }
    await this.alerts.say(`Only: ${origins.join()}`, 'Sign in will fail');
    return false;
  }

  private sayLoginFailed(): Promise<void> {
    return this.alerts.say('Please try again', 'Login Failed');
  }

  private say(key: string, button?: AlertButton): Promise<void> {
    const header = this.texts.instant('socialRegLogin.sorry');
    return this.alerts.say(this.texts.instant(key), header, button);
  }
}
