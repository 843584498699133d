import { inject, Service } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { NavController } from '@ionic/angular/nav-controller';
import {
  BehaviorSubject,
  distinctUntilChanged,
  finalize,
  firstValueFrom,
  type Observable,
  Subject,
} from 'rxjs';
import { TranslateService } from '@ngx-translate/core';
import { isNativeApp } from '../core/device/platform';
import { inTurn } from '../core/device/tabs';
import { USER_PAGE } from '../core/http/addresses';
import { HttpQueueService } from '../core/http/http-queue.service';
import type { SportDefinition } from '../core/sports/sport-definition';
import { type NamedSport, SportDefinitionsService } from '../core/sports/sport-definitions.service';
import { SportService } from '../core/sports/sport.service';
import { type CachedResponse, type LoginRecord, StorageService } from '../core/storage.service';
import { ToastService } from '../core/toast.service';
import { DeviceMemoryService } from './device-memory.service';
import { FolderSportsService } from './folder-sports.service';
import { hasOlderSiteCookie, writeOlderSiteCookie } from './older-site-cookie';
import { ReloginService } from './relogin.service';
import { SignedInRecord } from './signed-in-record';
import { SportChoiceService } from './sport-choice.service';
import { UserConnectionService } from './user-connection.service';
import type { UserAccount, UserDetails } from './user-details';
import { keepPassword, parseUserRecord } from './user-record';

/** What the tabs of a browser do in turn: end their common session, or renew it. */
const SESSION = 'kestrova-session';
/** Under this key the device keeps when a tab last renewed a lost session; epoch ms. */
const RENEWED = 'sessionRenewed';
const A_MOMENT = 30_000;
/** The toast that asks to sign in again, by its id. */
const EXPIRED = 'details-expired';

export type LoggingIn = 'notTried' | 'yes' | 'no';

export interface Credentials extends LoginRecord {
  callBack?: () => void;
}

/** Owns the sign-in state: who is signed in, by which road, and their current sport. */
@Service()
export class UserAccountService extends SignedInRecord {
  private readonly storage = inject(StorageService);
  private readonly queue = inject(HttpQueueService);
  private readonly connection = inject(UserConnectionService);
  private readonly nav = inject(NavController);
  private readonly modals = inject(ModalController);
  private readonly relogin = inject(ReloginService);
  private readonly memory = inject(DeviceMemoryService);
  private readonly toasts = inject(ToastService);
  private readonly texts = inject(TranslateService);
  readonly sportService = inject(SportService);
  private readonly sportChoice = inject(SportChoiceService);
  private readonly sportDefinitions = inject(SportDefinitionsService);
  private readonly folderSports = inject(FolderSportsService);

  private readonly state = new BehaviorSubject<LoggingIn>('notTried');
  readonly loggingIn = this.state.pipe(distinctUntilChanged());
  private readonly left = new Subject<((lastWork: Promise<unknown>) => void) | undefined>();
  /**
   * Tells that the user signs out, so that others drop what belongs to them. The session ends after
   * the last work that they hand to the function; there is none when another user has taken it over.
   */
  readonly signingOut = this.left.asObservable();
  private readonly gone = new Subject<void>();
  /** Tells that the server has ended the session and that this device knows nobody any more. */
  readonly signedOut = this.gone.asObservable();

  /** Grows with each sign-out: a reply that was on its way then must not sign the user in again. */
  private departures = 0;
  private loggingOut = false;
  private getFreshConnectionOnce = false;

  constructor() {
    super();
    this.queue.getFiredAutoLogin().subscribe(({ trigger, requirePassword, isSocial }) => {
      if (trigger && !isSocial) void this.answerLostSession(requirePassword);
    });
    this.connection.watch(this.loggedInUser);
  }

  setLoggingIn(state: 'yes' | 'no'): void {
    this.state.next(state);
  }

  // --- Reading who is signed in -------------------------------------------------------------

  async getUserProperties(
    rememberMe: boolean,
    cacheFirst: boolean,
    socialType?: string,
    socialIdent?: string,
    forward?: string,
    secondPass = false,
  ): Promise<boolean> {
    const { departures } = this;
    const { reply, record } = await this.readUser(cacheFirst);
    if (record) await this.takeDevice(record);
    if (departures !== this.departures) return false;
    if (!record || !this.loginSuccess(record, false, rememberMe)) return false;
    if (rememberMe && (socialIdent || !cacheFirst)) {
      const { userName, password } = record.user ?? {};
      const isSocialLogin = socialType;
      const login = { isSocialLogin, userName, rememberMe, socialIdent };
      await this.memory.keepLogin({ ...login, ...(password?.trim() && { password }) });
    }
    const unconfirmed = !secondPass && cacheFirst && !!reply.callTimestamp;
    if (!unconfirmed) void this.connection.openWebsocket(record);
    this.nextUser(record, forward);
    if (!unconfirmed) return true;
    return this.getUserProperties(rememberMe, false, socialType, socialIdent, undefined, true);
  }

  private async readUser(
    cacheFirst: boolean,
  ): Promise<{ reply: CachedResponse<string>; record?: UserDetails }> {
    const params = { t: Date.now() };
    const request = this.api.getApiData<string>(USER_PAGE, params, {
      cacheFirst,
      responseType: 'text',
    });
    const reply = await firstValueFrom(request).catch((): CachedResponse<string> => ({}));
    const signedOut = !reply.body || String(reply.body).includes('no role');
    return { reply, record: signedOut ? undefined : this.parseCachedProps(reply) };
  }

  parseCachedProps(reply: CachedResponse): UserDetails | undefined {
    return parseUserRecord(reply.body);
  }

  /** Whether a reply is a signed-in user; anything else signs out. */
  loginSuccess(reply: unknown, showToast: boolean, rememberMe = false): boolean {
    const user = typeof reply === 'object' ? (reply as UserDetails | null)?.user : undefined;
    if (!user) {
      if (showToast) void this.sayDetailsExpired();
      this.logout('/logged-out/login').catch(() => undefined);
      return false;
    }
    this.toasts.takeBack(EXPIRED);
    if (rememberMe || hasOlderSiteCookie()) this.setDrillsDetailsCookie(user);
    return true;
  }

  private sayDetailsExpired(): Promise<unknown> {
    const message = this.texts.instant('login.failed.message');
    const title = this.texts.instant('login.failed.title');
    const rest = [undefined, undefined, undefined, undefined, EXPIRED] as const;
    return this.toasts.presentToastWithOptions(message, title, ...rest);
  }

  setDrillsDetailsCookie(account: UserAccount): void {
    writeOlderSiteCookie(account);
  }

  // --- Signing in ---------------------------------------------------------------------------

  async autoLogin(): Promise<LoginRecord | undefined> {
    const record = await this.storage.getLogin().catch(() => undefined);
    if (!record) this.state.next('no');
    return record;
  }

  /** Whatever comes in between, the sign-in settles in the end: every guarded page waits for it. */
  async login(credentials: Credentials, forward?: string): Promise<boolean> {
    this.state.next('yes');
    try {
      return (
        (await this.takeLiveSession(credentials, !forward)) ||
        (await this.askServer(credentials, forward))
      );
    } finally {
      this.state.next('no');
    }
  }

  private async askServer(credentials: Credentials, forward?: string): Promise<boolean> {
    await this.storage.clearLogin().catch((error) => console.error('The login stays', error));
    const { userName = '', password = '', rememberMe } = credentials;
    const params = { userName, password, forwardPage: `/${USER_PAGE}`, t: Date.now() };
    const request = this.api.getApiData<UserDetails>('Login.do', params, { noCache: true });
    const { body } = await firstValueFrom(request).catch((): CachedResponse<UserDetails> => ({}));
    if (!body) {
      await this.dropRefusedUser();
      return false;
    }
    parseUserRecord(body);
    if (!this.loginSuccess(body, false, rememberMe)) return false;
    await this.memory.changeHands(body.user?.userAccountId);
    if (rememberMe) {
      await this.memory.keepLogin({ userName: body.user?.userName, rememberMe, password });
      // Keeps a copy of the record, by which the next start knows the user without a network.
      void this.readUser(false);
    }
    keepPassword(body, password);
    void this.connection.openWebsocket(body);
    this.nextUser(body, forward);
    return true;
  }

  /**
   * A living session serves, but only that of the person who is signing in. At a start the user whom
   * this device knows is shown `atOnce`; a form waits for the server before it is left.
   */
  private async takeLiveSession(
    { userName, rememberMe, isSocialLogin, password }: Credentials,
    atOnce: boolean,
  ): Promise<boolean> {
    const { reply, record } = await this.readUser(true);
    if (!record || !isSameUser(record.user?.userName, userName)) return false;
    keepPassword(record, password);
    if (reply.callTimestamp && atOnce) this.nextUser(record);
    const fresh = reply.callTimestamp ? (await this.readUser(false)).record : record;
    if (!fresh || !isSameUser(fresh.user?.userName, userName)) return false;
    if (!this.loginSuccess(fresh, false, rememberMe)) return false;
    await this.takeDevice(fresh);
    if (rememberMe) {
      const login = { isSocialLogin, userName: fresh.user?.userName, rememberMe };
      await this.memory.keepLogin({ ...login, password: fresh.user?.password || password });
    }
    keepPassword(fresh, password);
    void this.connection.openWebsocket(fresh);
    this.nextUser(fresh);
    return true;
  }

  /** The copy of the record just read goes with what the device knew of others: it is read again. */
  private async takeDevice({ user }: UserDetails): Promise<void> {
    if (await this.memory.changeHands(user?.userAccountId)) void this.readUser(false);
  }

  /** After a refusal the server says who is signed in; without an answer the known user stays. */
  private async dropRefusedUser(): Promise<void> {
    const { reply } = await this.readUser(false);
    const refused = !reply.wasCached && String(reply.body ?? '').includes('no role');
    if (!refused) return;
    await this.memory.forgetUser();
    if (this.user.value.user) this.leave();
  }

  nextUser(record: UserDetails, forward?: string): void {
    const interests = record.usi?.userSportInterests;
    if (interests?.length) this.json.strictAll(interests);
    if (!record.user?.userAccountId) return;
    const former = this.user.value.user;
    if (former && !isSameAccount(former, record.user)) this.left.next(undefined);
    this.keepWhatIsKnown(record, record.user);
    this.user.next(record);
    if (interests?.length) this.folderSports.check(interests, () => this.user.value);
    if (forward) void this.nav.navigateRoot(forward);
    this.connection.setAppLogins(record);
  }

  /** What only this device knows of a user outlasts a new reading of the record. */
  private keepWhatIsKnown(record: UserDetails, account: UserAccount): void {
    const { user, userProfile } = this.user.value;
    if (!user || !isSameAccount(user, account)) return;
    if (userProfile) record.userProfile ??= userProfile;
    keepPassword(record, user.password);
    if (user.userName !== account.userName)
      void this.memory.renameLogin(user.userName, account.userName);
  }

  setUser(record: UserDetails, forward?: string): void {
    this.nextUser(record, forward);
  }

  // --- A lost session -----------------------------------------------------------------------

  private async answerLostSession(requirePassword: boolean): Promise<void> {
    if (requirePassword) return this.getFreshConnection(undefined, true);
    // A logout now would end the session that a sign-in under way is about to bring.
    if (this.loggingOut || this.getFreshConnectionOnce || this.state.value === 'yes') return;
    // The question for a password must not keep the other tabs waiting.
    if (!this.user.value.user?.password?.trim()) return this.renewSession();
    return inTurn(SESSION, async () => {
      if (await this.hasNewSession()) return;
      await this.renewSession();
      // Written before the next tab has its turn: it would end this session otherwise.
      await this.storage.updateItem(RENEWED, () => Date.now());
    });
  }

  /** What another tab got a moment ago serves this one too: a logout would end it for both. */
  private async hasNewSession(): Promise<boolean> {
    const renewed = (await this.storage.getItem<number>(RENEWED)) ?? 0;
    if (Date.now() - renewed > A_MOMENT) return false;
    const { reply, record } = await this.readUser(false);
    return !!record && !reply.wasCached;
  }

  private async renewSession(): Promise<void> {
    await firstValueFrom(this.logoutAction()).catch(() => undefined);
    // Without a known password the user is asked: from here on nothing would load or be saved.
    const { user } = this.user.value;
    return this.getFreshConnection(undefined, !!user && !user.password?.trim());
  }

  /** Signs the current user in again without asking; also reloads the record after a change. */
  async getFreshConnection(credentials: Credentials = {}, requirePassword = false): Promise<void> {
    if (this.getFreshConnectionOnce) return;
    this.getFreshConnectionOnce = true;
    const { departures } = this;
    const reply = await this.relogin
      .signIn(this.user.value.user, credentials, requirePassword)
      .finally(() => (this.getFreshConnectionOnce = false));
    if (!reply) return;
    if (departures !== this.departures) {
      // The user has left: the session that they just got must not stay behind.
      if (reply.record && !this.user.value.user)
        this.logoutAction().subscribe({ error: () => undefined });
      return;
    }
    const { record } = reply;
    if (!this.loginSuccess(record, true, credentials.rememberMe) || !record) return;
    void this.connection.openWebsocket(record);
    if (isNativeApp() && record.versionNumIOS) {
      const versions = { ios: record.versionNumIOS, android: record.androidVersionNum ?? '' };
      this.serverVersions.next(versions);
    }
    this.nextUser(record);
    credentials.callBack?.();
  }

  private readonly serverVersions = new Subject<{ ios: string; android: string }>();
  /** The newest versions in the app stores, told after each sign-in of the phone app. */
  readonly appVersions = this.serverVersions.asObservable();

  // --- Signing out --------------------------------------------------------------------------

  logoutAction(): Observable<string> {
    this.loggingOut = true;
    return this.api
      .getKvText('drills/LogoutAction.do', {}, { ttl: 0 })
      .pipe(finalize(() => (this.loggingOut = false)));
  }

  /** Fails when the server did not confirm: the session then still lives there. */
  async logout(path?: string): Promise<string> {
    const emptied = this.storage
      .loggingOut()
      .catch((error) => console.error('The login stays', error));
    const lastWork = this.leave();
    this.state.next('no');
    if (lastWork.length) await Promise.all(lastWork);
    // To another tab the session would seem lost meanwhile: it would sign the user in again.
    const reply = await inTurn(SESSION, () => this.endSession(emptied));
    if (path) {
      if (isNativeApp() || location.href.includes('localhost')) void this.nav.navigateRoot(path);
      else location.assign(new URL('./', document.baseURI));
    }
    return reply;
  }

  private async endSession(emptied: Promise<void>): Promise<string> {
    const reply = await firstValueFrom(this.logoutAction());
    if (!this.user.value.user) {
      await emptied;
      // Replies that were on their way have been kept meanwhile, for the next person to find.
      await this.storage.invalidateCache();
      this.gone.next();
    }
    return reply;
  }

  /** Nothing more may be sent for the user: another tab has ended the session, or taken it over. */
  giveWay(): void {
    this.departures++;
    this.user.next({});
  }

  /** Takes the user off the screen, with what is open for them; gives what needs the session still. */
  private leave(): Promise<unknown>[] {
    const open = this.modals.getTop();
    setTimeout(async () => {
      // Who signs in meanwhile keeps what has opened for them.
      const modal = await (this.user.value.user ? open : this.modals.getTop());
      await modal?.dismiss();
    }, 800);
    this.departures++;
    const lastWork: Promise<unknown>[] = [];
    this.left.next((work) => lastWork.push(work));
    this.user.next({});
    return lastWork;
  }

  // --- The current sport --------------------------------------------------------------------

  setSport(sportCodeId: number, reroute = false): Promise<void> {
    return this.sportChoice.choose(sportCodeId, reroute, () => this.user.value);
  }

  /** Follows a link or a notification; a sport that nobody knows changes nothing. */
  async setNamedSport(named: NamedSport): Promise<void> {
    const sport = await this.sportDefinitions.findSport(named);
    if (sport) await this.setSport(sport.sportCodeId);
  }

  getSOW(sport: Partial<SportDefinition>): Observable<unknown> {
    return this.folderSports.getSOW(sport);
  }
}

function isSameAccount(one: UserAccount, other: UserAccount): boolean {
  return Number(one.userAccountId) === Number(other.userAccountId);
}

function isSameUser(known: string | undefined, typed: string | undefined): boolean {
  return !!known && String(known).toLowerCase() === typed?.trim().toLowerCase();
}
