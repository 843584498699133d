import { inject, Service } from '@angular/core';
import type { AlertButton } from '@ionic/angular';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { AlertService } from '../../core/alert.service';
import { ApiService } from '../../core/api.service';
import type { Values } from '../../core/http/query';
import { LoadingOverlayService } from '../../core/loading-overlay.service';
import { SignInService } from '../sign-in.service';
import { SignOutService } from '../sign-out.service';
import { UserAccountService } from '../user-account.service';
import { UserActionService } from '../user-action.service';
import {
  byIdQuery,
  connectQuery,
  readSocialReply,
  reasonKey,
  registrationQuery,
  type SocialIdentity,
} from './social-identity';

const TAIL = { forwardPage: 'properties' };

/**
 * Signs in with accounts at social networks, registers new users, and links such accounts to
 * existing ones.
 */
@Service()
export class SocialAccounts {
  private readonly account = inject(UserAccountService);
  private readonly signInService = inject(SignInService);
  private readonly signOut = inject(SignOutService);
  private readonly actions = inject(UserActionService);
  private readonly alerts = inject(AlertService);
  private readonly api = inject(ApiService);
  private readonly overlay = inject(LoadingOverlayService);
  private readonly texts = inject(TranslateService);

  /**
   * Signs in with an account at a social network: by its id alone if that is given, else with all
   * that is known of the person. Resolves to false only if the server refuses, and to nothing if it
   * gives no answer or an odd one.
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
    const { rememberMe, token } = identity;
    const sent = { ...query, rememberMe, token };
    const answer = await this.overlay.during(() => this.ask(path, sent));
    this.account.setLoggingIn('no');
    if (answer === undefined) return undefined;
    const reply = readSocialReply(answer);
    if (reply.errorReason !== undefined) {
      const exit = { text: this.texts.instant('socialRegLogin.exit'), role: 'cancel' };
      if (showErrors) await this.say(reasonKey(reply.errorReason), exit);
      return false;
    }
    if (!reply.signedIn || !(await this.enter(identity))) return undefined;
    this.actions.recordUserAction(`${identity.type}Reg`);
    if (innerWidth < 500) this.actions.recordUserAction('registeredOnMobile');
    this.actions.recordUserAction('newUserNS');
    return true;
  }

  /** Links a new identity to the account with the same e-mail address, if there is one. */
  async checkConnectUser(identity: SocialIdentity): Promise<boolean> {
    if (!(await this.isUser(identity.email))) return false;
    const reply = await this.ask('drills/FBConnect/ConnectUser.do', connectQuery(identity));
    if (reply?.includes('loggedInHomeSports2010')) return this.enter(identity);
    return !!reply?.includes('Account linked') && !!(await this.loginUserById(identity, true));
  }

  /**
   * Links a new Facebook identity to the account with the same e-mail address; refuses it if there
   * is none.
   */
  async connectFacebook(identity: SocialIdentity): Promise<boolean> {
    if (!(await this.isUser(identity.email))) {
      await this.say('socialRegLogin.pleaseTryAgain');
      return false;
    }
    const reply = await this.ask('drills/FBConnect/ConnectUser.do', connectQuery(identity));
    if (reply?.includes('loggedInHomeSports2010')) return this.enter(identity);
    await this.alerts.say('error with FBConnect');
    return false;
  }

  private async isUser(email = ''): Promise<boolean> {
    const reply = await this.ask('CheckUser.do', { u: email });
    return !!reply?.includes('Invalid User Name');
  }

  /**
   * Returns the server's answer, which may be a page of the site; nothing if the request failed.
   */
  private ask(path: string, query: Values): Promise<string | undefined> {
    return firstValueFrom(this.api.getKvText(path, query, { ttl: 0, page: true })).catch(
      () => undefined,
    );
  }

  private enter({ rememberMe, type, identityToken, forward }: SocialIdentity): Promise<boolean> {
    this.signOut.forgetEarlier();
    return this.signInService.getUserProperties(rememberMe, false, type, identityToken, forward);
  }

  private say(key: string, button?: AlertButton): Promise<void> {
    const header = this.texts.instant('socialRegLogin.sorry');
    return this.alerts.say(this.texts.instant(key), header, button);
  }
}
