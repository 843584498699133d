import { inject, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import {
  BehaviorSubject,
  distinctUntilChanged,
  filter,
  map,
  type Observable,
  startWith,
  Subject,
  take,
  tap,
} from 'rxjs';
import { pageLoad } from '../core/device/page-load';
import { HttpQueueService } from '../core/http/http-queue.service';
import { JsonParserService } from '../core/json-parser.service';
import type { Person } from '../core/records/person';
import { SportService } from '../core/sports/sport.service';
import { DeviceMemoryService } from './device-memory.service';
import { FolderSportsService } from './folder-sports.service';
import { type SessionOwner, sessionOwner } from './session-owner';
import { UserConnectionService } from './user-connection.service';
import type {
  AccountProfile,
  PublicProfile,
  UserAccount,
  UserDetails,
  UserSportInterest,
} from './user-details';
import { UserProfileService } from './user-profile.service';
import { asksForPupil, isPupil, keepPassword, uniqueBy } from './user-record';

export type LoggingIn = 'notTried' | 'yes' | 'no';

/**
 * Holds the record of the signed-in user. All sections share this one object. It is edited in place
 * and published again after each change.
 */
@Service()
export class UserAccountService {
  private readonly connection = inject(UserConnectionService);
  private readonly folderSports = inject(FolderSportsService);
  private readonly json = inject(JsonParserService);
  private readonly memory = inject(DeviceMemoryService);
  private readonly nav = inject(NavController);
  private readonly profiles = inject(UserProfileService);
  private readonly requests = inject(HttpQueueService);
  readonly sportService = inject(SportService);

  private readonly user = new BehaviorSubject<UserDetails>({});
  /** The signed-in user, `{}` when signed out. Emits the same object again after an edit. */
  readonly loggedInUser = this.user.asObservable();
  private readonly state = new BehaviorSubject<LoggingIn>('notTried');
  /** State of the login; "no" once it is clear who is signed in. */
  readonly loggingIn = this.state.pipe(distinctUntilChanged());
  private readonly left = new Subject<(lastWork: Promise<unknown>) => void>();
  /**
   * Emits when the user leaves. Pass a promise to the emitted function, and the session ends only
   * after that.
   */
  readonly signingOut = this.left.asObservable();
  private departures = 0;

  constructor() {
    this.connection.watch(this.loggedInUser);
  }

  currentUser(): UserDetails {
    return this.user.value;
  }

  get isLoggingIn(): boolean {
    return this.state.value === 'yes';
  }

  setLoggingIn(state: 'yes' | 'no'): void {
    this.state.next(state);
  }

  // --- Signing in and out -------------------------------------------------------------------

  nextUser(record: UserDetails, forward?: string): void {
    const interests = record.usi?.userSportInterests;
    if (interests?.length) this.json.strictAll(interests);
    if (!record.user?.userAccountId) return;
    const former = this.user.value.user;
    if (former && !isSameAccount(former, record.user))
      return void this.reloadForNewUser(sessionOwner(record), forward);
    // The session still names the last pupil. The current one has to choose their name first.
    if (asksForPupil(record)) delete record.userProfile;
    this.keepLoadedDetails(record, record.user);
    this.user.next(record);
    if (interests?.length) this.folderSports.check(interests, () => this.user.value);
    if (forward) void this.nav.navigateRoot(forward, { replaceUrl: true });
    this.connection.setAppLogins(record);
  }

  /** Keeps what other requests have added to the record when the same user is read again. */
  private keepLoadedDetails(record: UserDetails, account: UserAccount): void {
    const { profile, user, userProfile } = this.user.value;
    if (!user || !isSameAccount(user, account)) return;
    if (profile) record.profile ??= profile;
    if (userProfile) record.userProfile ??= userProfile;
    keepPassword(record, user.password);
    if (user.userName !== account.userName)
      void this.memory.changeLogin(user.userName, { userName: account.userName });
  }

  setUser(record: UserDetails, forward?: string): void {
    this.nextUser(record, forward);
  }

  /** Tells the app that nobody is signed in; returns the work to wait for. */
  leave(): Promise<unknown>[] {
    this.departures++;
    const lastWork: Promise<unknown>[] = [];
    this.left.next((work) => lastWork.push(work));
    this.user.next({});
    return lastWork;
  }

  /**
   * Another user has the session: stops all requests and reloads the page, or opens `forward`. First
   * forgets the old user on this device, or the reloaded page would sign them in again.
   */
  async reloadForNewUser(next: SessionOwner, forward?: string): Promise<void> {
    const { user } = this.user.value;
    this.departures++;
    this.requests.close();
    // Another pupil uses the same account, so keep its login then.
    if (user && Number(user.userAccountId) !== next.account) await this.memory.forget(user);
    await pageLoad.reload(forward);
  }

  /**
   * Returns a function that returns whether a user has signed out since. A late reply must not sign them in
   * again.
   */
  watchDepartures(): () => boolean {
    const { departures } = this;
    return () => departures !== this.departures;
  }

  // --- The record ---------------------------------------------------------------------------

  /** Publishes the record again after an edit in place. */
  private republish(): void {
    this.user.next(this.user.value);
  }

  /** Writes saved changes into the record, unless another user has signed in meanwhile. */
  changeAccount(userAccountId: number, changes: Partial<UserAccount>): void {
    const { user } = this.user.value;
    if (!user || Number(user.userAccountId) !== Number(userAccountId)) return;
    Object.assign(user, changes);
    this.republish();
  }

  /** Uses a new name or password from now on, also for the login that this device remembers. */
  async changeLogin(changes: { userName?: string; password?: string }): Promise<void> {
    const { user } = this.user.value;
    if (!user) return;
    const { userName, userAccountId } = user;
    this.changeAccount(userAccountId, changes);
    await this.memory.changeLogin(userName, changes);
  }

  setSportInterests(userSportInterests: UserSportInterest[]): void {
    this.user.value.usi = { userSportInterests };
    this.republish();
  }

  setUserClipId(clipboardId: number): void {
    const { user } = this.user.value;
    if (!user?.clipboardId || isPupil(this.user.value)) return;
    if (Number(user.clipboardId) === clipboardId) return;
    user.clipboardId = String(clipboardId);
    this.republish();
  }

  setProfile(profile: PublicProfile): void {
    this.user.value.profile = profile;
    this.republish();
  }

  setUserProfile(userProfile: AccountProfile): void {
    this.user.value.userProfile = userProfile;
    this.republish();
  }

  pushFollower(person: Person): void {
    const following = this.user.value.profile?.following;
    if (!following || following.some((one) => isSameAccount(one, person))) return;
    following.push(person);
    this.republish();
  }

  popFollower(person: Person): void {
    const { profile } = this.user.value;
    if (!profile?.following) return;
    profile.following = profile.following.filter((one) => !isSameAccount(one, person));
    this.republish();
  }

  pushWatch(threadId: number): void {
    const watchedThreads = (this.user.value.watchedThreads ??= []);
    if (watchedThreads.includes(threadId)) return;
    watchedThreads.push(threadId);
    this.republish();
  }

  popWatch(threadId: number): void {
    const record = this.user.value;
    if (!record.watchedThreads) return;
    record.watchedThreads = record.watchedThreads.filter((id) => id !== threadId);
    this.republish();
  }

  /** Fetches the user's own public profile into the record. */
  getFreshProfile(): void {
    const id = this.user.value.user?.userAccountId;
    if (!id) return;
    this.profiles.getUserProfile(id).subscribe({
      // Another user may have signed in meanwhile, or nobody.
      next: (profile) => {
        if (profile && this.user.value.user?.userAccountId === id) this.setProfile(profile);
      },
      error: () => undefined,
    });
  }

  /** Emits the user's own profile each time it changes; at first undefined. */
  getCurrentUserProfile(refresh = false): Observable<PublicProfile | undefined> {
    let askedFor = refresh ? this.user.value.user?.userAccountId : undefined;
    if (refresh) this.getFreshProfile();
    return this.user.pipe(
      tap(({ user, profile }) => {
        if (profile || !user || user.userAccountId === askedFor) return;
        askedFor = user.userAccountId;
        this.getFreshProfile();
      }),
      map(({ profile }) => profile),
      filter((profile) => !!profile),
      tap((profile) => {
        profile.followers &&= uniqueBy(profile.followers, (one) => Number(one.userAccountId));
        profile.following &&= uniqueBy(profile.following, (one) => Number(one.userAccountId));
      }),
      startWith(undefined),
    );
  }

  amIFollowing(userAccountId: number): Observable<boolean | undefined> {
    const answer = new BehaviorSubject<boolean | undefined>(undefined);
    const known = !!this.user.value.profile;
    this.user
      .pipe(
        filter(({ profile }) => !!profile),
        take(1),
      )
      .subscribe(({ profile }) =>
        answer.next(!!profile?.following?.some((one) => isSameAccount(one, { userAccountId }))),
      );
    if (!known) this.getFreshProfile();
    return answer.asObservable();
  }
}

/** Compares ids as numbers, because some lists have them as texts. */
function isSameAccount(one: Person, other: Person): boolean {
  return Number(one.userAccountId) === Number(other.userAccountId);
}
