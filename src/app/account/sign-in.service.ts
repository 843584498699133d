import type { HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../core/api.service';
import { USER_PAGE } from '../core/http/addresses';
import { refusesLogin, saysNoRole } from '../core/http/lost-session';
import { type CachedResponse, type LoginRecord, StorageService } from '../core/storage.service';
import { sleep } from '../core/timing';
import { ToastService } from '../core/toast.service';
import { DeviceMemoryService } from './device-memory.service';
import { hasOlderSiteCookie, writeOlderSiteCookie } from './older-site-cookie';
import { SignOutService } from './sign-out.service';
import { UserAccountService } from './user-account.service';
import { UserConnectionService } from './user-connection.service';
import type { UserAccount, UserDetails } from './user-details';
import { isSameUser, keepPassword, parseUserRecord } from './user-record';

/** Id of the toast that asks the user to sign in again. */
const EXPIRED = 'details-expired';

/** How long a page waits for the server if this device knows the user. */
const KNOWN_USER_TIMEOUT_MS = 3000;
/** How much longer it waits if the user is unknown, and the page shows only the logo. */
const UNKNOWN_USER_TIMEOUT_MS = 5000;

/** Signs the user in, with the session that the server still knows or with a password. */
@Service()
export class SignInService {
  private readonly account = inject(UserAccountService);
  private readonly api = inject(ApiService);
  private readonly connection = inject(UserConnectionService);
  private readonly memory = inject(DeviceMemoryService);
  private readonly signOut = inject(SignOutService);
  private readonly storage = inject(StorageService);
  private readonly texts = inject(TranslateService);
  private readonly toasts = inject(ToastService);

  /** A request that was sent early; null once it was used or is no longer needed. */
  private earlyRequest: ReturnType<SignInService['readUser']> | null | undefined;

  /**
   * Whether the server answered the last request for the signed-in user; undefined before the first
   * one.
   */
  isAnswered: boolean | undefined;

  /** Whether the server refused the name or password of the last login. */
  private wasRefused = false;

  // --- Reading who is signed in -------------------------------------------------------------

  async getUserProperties(
    rememberMe: boolean,
    cacheFirst: boolean,
    socialType?: string,
    socialIdent?: string,
    forward?: string,
    secondPass = false,
  ): Promise<boolean> {
    const hasLeft = this.account.watchDepartures();
    const isOpening = !cacheFirst && !socialType && !this.account.currentUser().user;
    let network: [string | undefined, string | undefined] = [socialType, socialIdent];
    const { reply, record } = await (this.useEarlyRequest(cacheFirst) ??
      (isOpening || secondPass ? this.readUserSoon(...network) : this.readUser(cacheFirst)));
    if (record) await this.deleteFormerUsersData(record);
    if (hasLeft() || !record || !this.loginSuccess(record, false, rememberMe)) return false;
    if (rememberMe && (socialIdent || !cacheFirst)) {
      // Some replies leave out the password, but the next start needs it to sign in.
      const known = this.account.currentUser().user;
      if (isSameUser(known?.userName, record.user?.userName)) keepPassword(record, known?.password);
      const { userName, password, userAccountId } = record.user ?? {};
      const isRenamed = !!known && known.userAccountId === userAccountId;
      if (await this.isIdOfAnother(socialIdent, isRenamed ? known.userName : userName))
        network = [undefined, undefined];
      const login = { isSocialLogin: network[0], userName, rememberMe, socialIdent: network[1] };
      await this.memory.keepLogin({ ...login, ...(password?.trim() && { password }) });
    }
    const unconfirmed = !secondPass && cacheFirst && !!reply.callTimestamp;
    if (!unconfirmed) void this.connection.openWebsocket(record);
    this.account.nextUser(record, forward);
    if (!unconfirmed) return true;
    return this.getUserProperties(rememberMe, false, ...network, undefined, true);
  }

  /**
   * Whether this device remembers the id at a social network for another user. The older site may
   * have signed this one in meanwhile.
   */
  private async isIdOfAnother(socialIdent = '', userName = ''): Promise<boolean> {
    const login = socialIdent ? await this.storage.getLogin() : undefined;
    return login?.socialIdent === socialIdent && !isSameUser(login.userName, userName);
  }

  /** Requests the user for a guarded page while the code of that page is still loading. */
  askEarly(): void {
    if (this.earlyRequest === undefined) this.earlyRequest = this.readUserSoon();
  }

  /** Returns the early request, but only once: a second call needs a new answer. */
  private useEarlyRequest(cacheFirst: boolean): ReturnType<SignInService['readUser']> | undefined {
    const { earlyRequest } = this;
    this.earlyRequest = null;
    return cacheFirst ? undefined : (earlyRequest ?? undefined);
  }

  /**
   * Reads the signed-in user. If the server is slow, resolves to the user whom this device knows,
   * and uses the server's answer when it comes.
   */
  private async readUserSoon(
    ...network: [socialType?: string, socialIdent?: string]
  ): ReturnType<SignInService['readUser']> {
    const hasLeft = this.account.watchDepartures();
    const asked = this.readUser(false);
    const known = sleep(KNOWN_USER_TIMEOUT_MS).then(async () =>
      this.preferShownUser(await this.rememberedUser()),
    );
    const record = await Promise.race([asked.then(() => undefined), known]);
    // Only the first request gives up after a while; later ones may take their time.
    if (!record?.user)
      return this.isAnswered === undefined ? Promise.race([asked, this.giveUp()]) : asked;
    void asked.then((late) => {
      if (late.record && !late.reply.wasCached && !hasLeft())
        void this.getUserProperties(true, false, ...network);
    });
    return { reply: { wasCached: 'cacheFirst' }, record };
  }

  private async giveUp(): ReturnType<SignInService['readUser']> {
    await sleep(UNKNOWN_USER_TIMEOUT_MS);
    this.isAnswered ??= false;
    return { reply: {} };
  }

  /**
   * Returns the user who is signed in on the server; without an answer, the one who is shown or whom
   * this device knows.
   */
  async readUser(
    cacheFirst: boolean,
  ): Promise<{ reply: CachedResponse<string>; record?: UserDetails }> {
    const params = { t: Date.now() };
    const request = this.api.getApiData<string>(USER_PAGE, params, {
      cacheFirst,
      isGood: (body) => saysNoRole(String(body)) || !!parseUserRecord(body)?.user,
      responseType: 'text',
    });
    const reply = await firstValueFrom(request).catch((): CachedResponse<string> => ({}));
    const signedOut = !reply.body || saysNoRole(String(reply.body));
    const record = signedOut ? undefined : this.parseCachedProps(reply);
    if (record && !reply.wasCached && this.signOut.isUnfinished(record)) {
      await this.memory.forgetUser();
      if (await this.signOut.finish()) return this.readUser(cacheFirst);
      this.isAnswered = false;
      return { reply: {} };
    }
    this.isAnswered = !!reply.body;
    return { reply, record: reply.wasCached ? this.preferShownUser(record) : record };
  }

  /**
   * Resolves to true if the server answers, else to nothing. Shows no error, because the server may
   * be away for long.
   */
  async isReachable(): Promise<true | undefined> {
    const request = this.api.getKv(USER_PAGE, { t: Date.now() }, { sessionHandling: false });
    // The reply "no role" contains no record, but it is an answer.
    const status = await firstValueFrom(request).then(
      () => 200,
      (error: HttpErrorResponse) => error.status,
    );
    return status === 200 || undefined;
  }

  /** Returns the message after a failed login. Without a refusal, the password may be right. */
  async loginError(): Promise<string> {
    if (this.wasRefused) return 'Login failed, are your details correct?';
    return (await this.isReachable())
      ? 'Kestrova could not log you in just now. Please try again.'
      : 'Kestrova could not be reached. Check your connection, then try again.';
  }

  /**
   * Returns the user's current record from the server; rejects if there is no answer or nobody is
   * signed in.
   */
  async readFromServer(): Promise<UserDetails> {
    const { reply, record } = await this.readUser(false);
    if (reply.wasCached || !record?.user)
      throw new Error('The server did not return a signed-in user.');
    return record;
  }

  /** Returns the user whom this device knows, without asking the server. */
  async rememberedUser(): Promise<UserDetails | undefined> {
    const options = { storedOnly: true, responseType: 'text' } as const;
    const reply = await firstValueFrom(this.api.getApiData<string>(USER_PAGE, {}, options));
    return reply.body ? this.parseCachedProps(reply) : undefined;
  }

  /**
   * Returns the user who is already shown in place of a stored record, which may be older or
   * describe somebody else.
   */
  private preferShownUser(stored: UserDetails | undefined): UserDetails | undefined {
    const shown = this.account.currentUser();
    return stored && shown.user ? { ...shown } : stored;
  }

  parseCachedProps(reply: CachedResponse): UserDetails | undefined {
    return parseUserRecord(reply.body);
  }

  /** Returns whether a reply is a signed-in user, and signs out if not. */
  loginSuccess(reply: unknown, showToast: boolean, rememberMe = false): boolean {
    const user = typeof reply === 'object' ? (reply as UserDetails | null)?.user : undefined;
    if (!user) {
      if (showToast) void this.sayDetailsExpired();
      void this.signOut.drop('/logged-out/login');
      return false;
    }
    this.toasts.takeBack(EXPIRED);
    if (rememberMe || hasOlderSiteCookie()) this.setDrillsDetailsCookie(user);
    return true;
  }

  private sayDetailsExpired(): Promise<unknown> {
    const [title, message, ok]: string[] = ['title', 'message', 'buttons.ok'].map((key) =>
      this.texts.instant(`login.failed.${key}`),
    );
    const buttons = [{ text: ok, role: 'cancel' }];
    return this.toasts.presentLasting({ header: title, message, buttons, id: EXPIRED });
  }

  setDrillsDetailsCookie(account: UserAccount): void {
    writeOlderSiteCookie(account);
  }

  // --- Signing in ---------------------------------------------------------------------------

  async autoLogin(): Promise<LoginRecord | undefined> {
    const record = await this.storage.getLogin().catch(() => undefined);
    if (!record) this.account.setLoggingIn('no');
    return record;
  }

  /**
   * Signs the user in. Without `forward`, the login is a remembered one, and whoever has a session
   * on the server keeps it. The state "logging in" ends in any case, because every guarded page
   * waits for that. With `isPersistent`, the session outlives the browser.
   */
  async login(
    credentials: LoginRecord,
    forward?: string,
    isPersistent = credentials.rememberMe,
  ): Promise<boolean> {
    this.account.setLoggingIn('yes');
    this.earlyRequest = null;
    this.wasRefused = false;
    try {
      return (
        (await this.useExistingSession(credentials, forward)) ||
        (await this.askServer(credentials, forward, isPersistent))
      );
    } finally {
      this.account.setLoggingIn('no');
    }
  }

  private async askServer(
    credentials: LoginRecord,
    forward: string | undefined,
    isPersistent: boolean | undefined,
  ): Promise<boolean> {
    const { userName = '', password = '', rememberMe } = credentials;
    const forwardPage = `/${USER_PAGE}`;
    const params = { userName, password, rememberMe: isPersistent, forwardPage, t: Date.now() };
    // Read as text, to distinguish a refusal from a failed connection or server.
    const request = this.api.getApiData<string>('Login.do', params, {
      isRefresh: true,
      isGood: () => true,
      noCache: true,
      responseType: 'text',
    });
    const reply = await firstValueFrom(request).catch((): CachedResponse<string> => ({}));
    const body = parseUserRecord(reply.body);
    const isRefused = !body?.user && refusesLogin(reply.body ?? '');
    this.wasRefused = isRefused;
    // Keep the login for the next start unless the server has accepted or refused it.
    if (body?.user || isRefused) await this.forgetLogin();
    if (isRefused) await this.dropRefusedUser();
    if (!body?.user) return false;
    this.signOut.forgetEarlier();
    if (!(await this.enter(body, { password, rememberMe }, forward))) return false;
    // Stores a copy of the record, so that the next start knows the user without a network.
    if (rememberMe) void this.readUser(false);
    return true;
  }

  /** Shows the user whom the server has signed in. Returns false if the record has no user. */
  private async enter(
    record: UserDetails,
    { isSocialLogin, password, rememberMe }: LoginRecord,
    forward?: string,
  ): Promise<boolean> {
    if (!this.loginSuccess(record, false, rememberMe)) return false;
    await this.deleteFormerUsersData(record);
    const { userName } = record.user ?? {};
    if (rememberMe) await this.memory.keepLogin({ isSocialLogin, userName, rememberMe, password });
    keepPassword(record, password);
    void this.connection.openWebsocket(record);
    this.account.nextUser(record, forward);
    return true;
  }

  private async forgetLogin(): Promise<void> {
    await this.storage.clearLogin().catch((error) => console.error('The login stays', error));
  }

  /**
   * Signs in with a session that the server still knows. If it belongs to another user, it counts
   * only against a remembered login, not against a typed one. Before the server answers, the user
   * whom this device knows is shown; only a login form waits for the answer.
   */
  private async useExistingSession(
    { userName, rememberMe, isSocialLogin, password }: LoginRecord,
    forward: string | undefined,
  ): Promise<boolean> {
    const atOnce = !forward;
    const { reply, record } = await this.readUser(true);
    if (!record) return false;
    if (!isSameUser(record.user?.userName, userName))
      return forward === undefined && this.useOtherUsersSession();
    keepPassword(record, password);
    if (reply.callTimestamp && atOnce) this.account.nextUser(record);
    const fresh = reply.callTimestamp
      ? (await (atOnce ? this.readUserSoon() : this.readUser(false))).record
      : record;
    if (!fresh) return false;
    if (!isSameUser(fresh.user?.userName, userName))
      return forward === undefined && this.useOtherUsersSession();
    const latest = fresh.user?.password || password;
    return this.enter(fresh, { isSocialLogin, password: latest, rememberMe });
  }

  /**
   * Shows the user whom the older site has signed in, if the server confirms that. Without an answer,
   * whoever is shown stays.
   */
  private async useOtherUsersSession(): Promise<boolean> {
    const { reply, record } = await this.readUser(false);
    if (reply.wasCached) return !!this.account.currentUser().user;
    return !!record && this.getUserProperties(true, false);
  }

  /**
   * Deletes the device's data if another user has signed in. That includes the copy of the new
   * record, so it is read again.
   */
  private async deleteFormerUsersData({ user }: UserDetails): Promise<void> {
    if (await this.memory.changeHands(user?.userAccountId)) void this.readUser(false);
  }

  /**
   * Shows whoever is signed in on the server after a refused login. If it doesn't answer, the known
   * user stays.
   */
  private async dropRefusedUser(): Promise<void> {
    const { reply, record } = await this.readUser(false);
    const { user } = this.account.currentUser();
    if (reply.wasCached) return;
    if (user && record?.user && !isSameUser(user.userName, record.user.userName)) {
      // The older site has signed another user in.
      await this.getUserProperties(true, false);
    } else if (saysNoRole(String(reply.body ?? ''))) {
      await this.memory.forgetUser();
      if (!user) return;
      void this.sayDetailsExpired();
      await this.signOut.leave();
    }
  }
}
