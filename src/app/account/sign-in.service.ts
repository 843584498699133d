import type { HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../core/api.service';
import { USER_PAGE } from '../core/http/addresses';
import { refusesLogin, saysNoRole } from '../core/http/lost-session';
import { pause } from '../core/pause';
import { type CachedResponse, type LoginRecord, StorageService } from '../core/storage.service';
import { ToastService } from '../core/toast.service';
import { DeviceMemoryService } from './device-memory.service';
import { hasOlderSiteCookie, writeOlderSiteCookie } from './older-site-cookie';
import { SignOutService } from './sign-out.service';
import { UserAccountService } from './user-account.service';
import { UserConnectionService } from './user-connection.service';
import type { UserAccount, UserDetails } from './user-details';
import { keepPassword, parseUserRecord } from './user-record';

/** The toast that asks to sign in again, by its id. */
const EXPIRED = 'details-expired';

/** How long a page waits for the server where this device knows who is there; ms. */
const SOON = 3000;
/** How much longer where it knows nobody, and there is nothing to show but the logo; ms. */
const LOGO = 5000;

/** Signs the user in: by the session that the server still knows, or by a password. */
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

  /** Null once somebody has asked. */
  private early: ReturnType<SignInService['readUser']> | null | undefined;

  /** Whether the server has said who is signed in, or that nobody is, when it was last asked, if it was. */
  isAnswered: boolean | undefined;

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
    const network = [socialType, socialIdent] as const;
    const { reply, record } = await (this.takeEarly(cacheFirst) ??
      (isOpening || secondPass ? this.readUserSoon(...network) : this.readUser(cacheFirst)));
    if (record) await this.takeDevice(record);
    if (hasLeft() || !record || !this.loginSuccess(record, false, rememberMe)) return false;
    if (rememberMe && (socialIdent || !cacheFirst)) {
      // Not every reply tells the password, without which the next start could not sign in.
      const known = this.account.currentUser().user;
      if (isSameUser(known?.userName, record.user?.userName)) keepPassword(record, known?.password);
      const { userName, password } = record.user ?? {};
      const isSocialLogin = socialType;
      const login = { isSocialLogin, userName, rememberMe, socialIdent };
      await this.memory.keepLogin({ ...login, ...(password?.trim() && { password }) });
    }
    const unconfirmed = !secondPass && cacheFirst && !!reply.callTimestamp;
    if (!unconfirmed) void this.connection.openWebsocket(record);
    this.account.nextUser(record, forward);
    if (!unconfirmed) return true;
    return this.getUserProperties(rememberMe, false, socialType, socialIdent, undefined, true);
  }

  /** Asks for a user whom a guarded page will need, while the code of the page is still on its way. */
  askEarly(): void {
    if (this.early === undefined) this.early = this.readUserSoon();
  }

  /** It answers the first question alone: who asks again wants to know it anew. */
  private takeEarly(cacheFirst: boolean): ReturnType<SignInService['readUser']> | undefined {
    const { early } = this;
    this.early = null;
    return cacheFirst ? undefined : (early ?? undefined);
  }

  /** Where this device knows the user, no page waits for a silent server: its word counts later. */
  private async readUserSoon(
    ...network: [socialType?: string, socialIdent?: string]
  ): ReturnType<SignInService['readUser']> {
    const hasLeft = this.account.watchDepartures();
    const asked = this.readUser(false);
    const known = pause(SOON).then(() => this.rememberedUser());
    const record = await Promise.race([asked.then(() => undefined), known]);
    // Where the first question got no answer, the next ones may take their time.
    if (!record?.user)
      return this.isAnswered === undefined ? Promise.race([asked, this.giveUp()]) : asked;
    void asked.then((late) => {
      if (late.record && !late.reply.wasCached && !hasLeft())
        void this.getUserProperties(true, false, ...network);
    });
    return { reply: { wasCached: 'cacheFirst' }, record };
  }

  private async giveUp(): ReturnType<SignInService['readUser']> {
    await pause(LOGO);
    this.isAnswered ??= false;
    return { reply: {} };
  }

  /** Who is signed in for the server, or else for this device. */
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
    this.isAnswered = !!reply.body;
    const signedOut = !reply.body || String(reply.body).includes('no role');
    return { reply, record: signedOut ? undefined : this.parseCachedProps(reply) };
  }

  /** Asks without a word about a failure: it may be one for long. Nothing while there is no answer. */
  async isReachable(): Promise<true | undefined> {
    const request = this.api.getKv(USER_PAGE, { t: Date.now() }, { sessionHandling: false });
    // "no role" is no record, but an answer.
    const status = await firstValueFrom(request).then(
      () => 200,
      (error: HttpErrorResponse) => error.status,
    );
    return status === 200 || undefined;
  }

  /** The user's record as the server has it now; fails where the server doesn't say. */
  async readFromServer(): Promise<UserDetails> {
    const { reply, record } = await this.readUser(false);
    if (reply.wasCached || !record?.user) throw new Error('The server tells of nobody.');
    return record;
  }

  /** The user whom this device knows, whether the server still does or not. */
  async rememberedUser(): Promise<UserDetails | undefined> {
    const options = { storedOnly: true, responseType: 'text' } as const;
    const reply = await firstValueFrom(this.api.getApiData<string>(USER_PAGE, {}, options));
    return reply.body ? this.parseCachedProps(reply) : undefined;
  }

  parseCachedProps(reply: CachedResponse): UserDetails | undefined {
    return parseUserRecord(reply.body);
  }

  /** Whether a reply is a signed-in user; anything else signs out. */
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

  /** Whatever comes in between, the sign-in settles in the end: every guarded page waits for it. */
  async login(credentials: LoginRecord, forward?: string): Promise<boolean> {
    this.account.setLoggingIn('yes');
    this.early = null;
    try {
      return (
        (await this.takeLiveSession(credentials, !forward)) ||
        (await this.askServer(credentials, forward))
      );
    } finally {
      this.account.setLoggingIn('no');
    }
  }

  private async askServer(credentials: LoginRecord, forward?: string): Promise<boolean> {
    const { userName = '', password = '', rememberMe } = credentials;
    const params = { userName, password, forwardPage: `/${USER_PAGE}`, t: Date.now() };
    // As a text: only so can a refusal be told from a line or a server in trouble.
    const request = this.api.getApiData<string>('Login.do', params, {
      anew: true,
      isGood: () => true,
      noCache: true,
      responseType: 'text',
    });
    const reply = await firstValueFrom(request).catch((): CachedResponse<string> => ({}));
    const body = parseUserRecord(reply.body);
    const isRefused = !body?.user && refusesLogin(reply.body ?? '');
    // What nobody has judged is still worth a try at the next start.
    if (body?.user || isRefused) await this.forgetLogin();
    if (isRefused) await this.dropRefusedUser();
    if (!body?.user) return false;
    if (!this.loginSuccess(body, false, rememberMe)) return false;
    await this.memory.changeHands(body.user?.userAccountId);
    if (rememberMe) {
      await this.memory.keepLogin({ userName: body.user?.userName, rememberMe, password });
      // Keeps a copy of the record, by which the next start knows the user without a network.
      void this.readUser(false);
    }
    keepPassword(body, password);
    void this.connection.openWebsocket(body);
    this.account.nextUser(body, forward);
    return true;
  }

  private async forgetLogin(): Promise<void> {
    await this.storage.clearLogin().catch((error) => console.error('The login stays', error));
  }

  /**
   * A living session serves, but only that of the person who is signing in. At a start the user whom
   * this device knows is shown `atOnce`; a form waits for the server before it is left.
   */
  private async takeLiveSession(
    { userName, rememberMe, isSocialLogin, password }: LoginRecord,
    atOnce: boolean,
  ): Promise<boolean> {
    const { reply, record } = await this.readUser(true);
    if (!record || !isSameUser(record.user?.userName, userName)) return false;
    keepPassword(record, password);
    if (reply.callTimestamp && atOnce) this.account.nextUser(record);
    const fresh = reply.callTimestamp
      ? (await (atOnce ? this.readUserSoon() : this.readUser(false))).record
      : record;
    if (!fresh || !isSameUser(fresh.user?.userName, userName)) return false;
    if (!this.loginSuccess(fresh, false, rememberMe)) return false;
    await this.takeDevice(fresh);
    if (rememberMe) {
      const login = { isSocialLogin, userName: fresh.user?.userName, rememberMe };
      await this.memory.keepLogin({ ...login, password: fresh.user?.password || password });
    }
    keepPassword(fresh, password);
    void this.connection.openWebsocket(fresh);
    this.account.nextUser(fresh);
    return true;
  }

  /** The copy of the record just read goes with what the device knew of others: it is read again. */
  private async takeDevice({ user }: UserDetails): Promise<void> {
    if (await this.memory.changeHands(user?.userAccountId)) void this.readUser(false);
  }

  /** After a refusal the server says who is signed in; without an answer the known user stays. */
  private async dropRefusedUser(): Promise<void> {
    const { reply, record } = await this.readUser(false);
    const { user } = this.account.currentUser();
    if (reply.wasCached) return;
    if (user && record?.user && !isSameUser(user.userName, record.user.userName)) {
      // The older site has signed somebody else in.
      await this.getUserProperties(true, false);
    } else if (String(reply.body ?? '').includes('no role')) {
      await this.memory.forgetUser();
      if (user) await this.signOut.leave();
    }
  }
}

function isSameUser(known: string | undefined, typed: string | undefined): boolean {
  return !!known && String(known).toLowerCase() === typed?.trim().toLowerCase();
}
