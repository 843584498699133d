import { inject, Service } from '@angular/core';
import { firstValueFrom, Subject } from 'rxjs';
import { isNativeApp } from '../core/device/platform';
import { HttpQueueService } from '../core/http/http-queue.service';
import { type LoginRecord, StorageService } from '../core/storage.service';
import { ReloginService } from './relogin.service';
import { withSessionLock } from './session-turn';
import { SignInService } from './sign-in.service';
import { SignOutService } from './sign-out.service';
import { UserAccountService } from './user-account.service';
import { UserConnectionService } from './user-connection.service';
import { mayRenew } from './user-record';

/** Storage key for the time when a tab last renewed a lost session; epoch ms. */
const RENEWED = 'sessionRenewed';
const RENEWAL_VALID_MS = 30_000;

export interface Credentials extends LoginRecord {
  callBack?: () => void;
}

/**
 * Gets the user a new session when the server has lost the old one. Listens as soon as it is
 * created.
 */
@Service()
export class LostSessionService {
  private readonly account = inject(UserAccountService);
  private readonly connection = inject(UserConnectionService);
  private readonly relogin = inject(ReloginService);
  private readonly signIn = inject(SignInService);
  private readonly signOut = inject(SignOutService);
  private readonly storage = inject(StorageService);
  private readonly serverVersions = new Subject<{ ios: string; android: string }>();
  /** The newest versions in the app stores; emits after each renewal in the phone app. */
  readonly appVersions = this.serverVersions.asObservable();
  private getFreshConnectionOnce = false;

  constructor() {
    inject(HttpQueueService)
      .getFiredAutoLogin()
      .subscribe(({ trigger, requirePassword, isSocial }) => {
        const isOwnSocial = isSocial && mayRenew(isSocial, this.account.currentUser());
        if (trigger && !isOwnSocial) void this.answerLostSession(requirePassword);
      });
  }

  private async answerLostSession(requirePassword: boolean): Promise<void> {
    if (requirePassword) return this.getFreshConnection(undefined, true);
    // A logout now would end the session that the current sign-in is about to get.
    const isSettling = this.signOut.isUnderWay || this.account.isLoggingIn;
    if (isSettling || this.getFreshConnectionOnce) return;
    const { user } = this.account.currentUser();
    const mustAsk = !!user && !user.password?.trim();
    const isRenewed = await withSessionLock(async () => {
      if (await this.hasNewSession()) return true;
      await firstValueFrom(this.signOut.logoutAction()).catch(() => undefined);
      // Ask for the password later, so that the other tabs don't have to wait for it.
      if (mustAsk) return false;
      await this.renewSession(false);
      return true;
    });
    // Ask for the password, because without a session nothing loads or is saved.
    if (!isRenewed) await this.renewSession(true);
  }

  /**
   * Whether another tab has just renewed the session. All tabs share it, so a logout here would end
   * it for both.
   */
  private async hasNewSession(): Promise<boolean> {
    const renewed = (await this.storage.getItem<number>(RENEWED)) ?? 0;
    if (Date.now() - renewed > RENEWAL_VALID_MS) return false;
    const { reply, record } = await this.signIn.readUser(false);
    return !!record && !reply.wasCached;
  }

  private async renewSession(requirePassword: boolean): Promise<void> {
    await this.getFreshConnection(undefined, requirePassword);
    // Write this before the next tab's turn, or that tab would end the new session.
    await this.storage.updateItem(RENEWED, () => Date.now());
  }

  /**
   * Signs the current user in again, also to reload the record after a change. Asks for the
   * password only with `requirePassword`.
   */
  async getFreshConnection(credentials: Credentials = {}, requirePassword = false): Promise<void> {
    if (this.getFreshConnectionOnce) return;
    this.getFreshConnectionOnce = true;
    const hasLeft = this.account.watchDepartures();
    const reply = await this.relogin
      .signIn(this.account.currentUser().user, credentials, requirePassword)
      .finally(() => (this.getFreshConnectionOnce = false));
    if (!reply) return;
    if (hasLeft()) {
      // The user has signed out meanwhile, so end the new session too.
      if (reply.record && !this.account.currentUser().user)
        this.signOut.logoutAction().subscribe({ error: () => undefined });
      return;
    }
    const { record } = reply;
    if (!this.signIn.loginSuccess(record, true, credentials.rememberMe) || !record) return;
    void this.connection.openWebsocket(record);
    if (isNativeApp() && record.versionNumIOS) {
      const versions = { ios: record.versionNumIOS, android: record.androidVersionNum ?? '' };
      this.serverVersions.next(versions);
    }
    this.account.nextUser(record);
    credentials.callBack?.();
  }
}
