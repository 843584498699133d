import { inject } from '@angular/core';
import { BehaviorSubject, filter, type Observable, take } from 'rxjs';
import { ApiService } from '../core/api.service';
import { JsonParserService } from '../core/json-parser.service';
import type { Person } from '../core/records/person';
import type { AccountProfile, PublicProfile, UserDetails, UserSportInterest } from './user-details';
import { UserProfileService } from './user-profile.service';
import { uniqueBy } from './user-record';

/**
 * Holds the signed-in user's record and changes it in place. Every section shares the one object;
 * publishing it again tells them to look again.
 */
export abstract class SignedInRecord {
  protected readonly api = inject(ApiService);
  protected readonly json = inject(JsonParserService);
  private readonly profiles = inject(UserProfileService);
  protected readonly user = new BehaviorSubject<UserDetails>({});
  /** The signed-in user, `{}` when signed out. The same object comes again when it was edited. */
  readonly loggedInUser = this.user.asObservable();

  abstract setSport(sportCodeId: number, reroute?: boolean): Promise<void>;

  currentUser(): UserDetails {
    return this.user.value;
  }

  /** Publishes the record again after an edit in place. */
  private republish(): void {
    this.user.next(this.user.value);
  }

  nextCurrentUserSportInterests(list: UserSportInterest[]): void {
    const interests = uniqueBy(this.json.strictAll(list), (entry) => entry.sportCodeId);
    this.user.value.usi = { userSportInterests: interests };
    if (interests.length === 1) void this.setSport(interests[0].sportCodeId);
    this.republish();
  }

  setUserClipId(clipboardId: number): void {
    const { user } = this.user.value;
    if (!user?.clipboardId || user.isStudentUser || Number(user.clipboardId) === clipboardId)
      return;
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
    if (!following || following.some((one) => one.userAccountId === person.userAccountId)) return;
    following.push(person);
    this.republish();
  }

  popFollower(person: Person): void {
    const { profile } = this.user.value;
    if (!profile?.following) return;
    const { userAccountId } = person;
    profile.following = profile.following.filter((one) => one.userAccountId !== userAccountId);
    this.republish();
  }

  pushWatch(threadId: number): void {
    const { watchedThreads } = this.user.value;
    if (!watchedThreads || watchedThreads.includes(threadId)) return;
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
      // Somebody else may have signed in meanwhile, or nobody.
      next: (profile) => {
        if (profile && this.user.value.user?.userAccountId === id) this.setProfile(profile);
      },
      error: () => undefined,
    });
  }

  getCurrentUserProfile(refresh = false): Observable<PublicProfile | undefined> {
    const profiles = new BehaviorSubject<PublicProfile | undefined>(undefined);
    let askedFor = refresh ? this.user.value.user?.userAccountId : undefined;
    if (refresh) this.getFreshProfile();
    this.user.subscribe(({ user, profile }) => {
      if (profile) {
        profile.followers &&= uniqueBy(profile.followers, (one) => one.userAccountId);
        profile.following &&= uniqueBy(profile.following, (one) => one.userAccountId);
        profiles.next(profile);
      } else if (user && user.userAccountId !== askedFor) {
        askedFor = user.userAccountId;
        this.getFreshProfile();
      }
    });
    return profiles.asObservable();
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
        answer.next(!!profile?.following?.some((one) => one.userAccountId === userAccountId)),
      );
    if (!known) this.getFreshProfile();
    return answer.asObservable();
  }
}
