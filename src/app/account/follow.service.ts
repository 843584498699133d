import { inject, Service } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom, from, map, type Observable, Subject } from 'rxjs';
import { AlertService } from '../core/alert.service';
import { ApiService } from '../core/api.service';
import { queryOf } from '../core/http/query';
import { sendAndConfirm } from '../core/http/send-and-confirm';
import { inBold } from '../core/ionic/in-bold';
import type { Person } from '../core/records/person';
import { UserAccountService } from './user-account.service';
import { UserProfileService } from './user-profile.service';

/** A person to follow. Older records have the name in two parts. */
export interface Followed extends Person {
  firstName?: string;
  lastName?: string;
}

/** Follows and unfollows other coaches; asks before it unfollows one. */
@Service()
export class FollowService {
  private readonly account = inject(UserAccountService);
  private readonly alerts = inject(AlertService);
  private readonly api = inject(ApiService);
  private readonly profiles = inject(UserProfileService);
  private readonly texts = inject(TranslateService);

  private readonly changed = new Subject<void>();
  /** Emits when the user has followed or unfollowed somebody. */
  readonly changes = this.changed.asObservable();

  /** Emits whether the user follows the person afterwards. */
  toggleFollowing(user: Followed, isFollowing: boolean): Observable<boolean> {
    return from(isFollowing ? this.checkUnfollow(user) : this.follow(user, true));
  }

  private async checkUnfollow(user: Followed): Promise<boolean> {
    const [header, question, yes, no] = [
      'stopFollowingHeader',
      'stopFollowingAreYouSure',
      'yes',
      'no',
    ].map((key): string => this.texts.instant(`followService.${key}`));
    const name = user.fullName || `${user.firstName} ${user.lastName}`;
    const isSure = await this.alerts.confirm(`${question} ${inBold(name)}?`, header, yes, no);
    return isSure ? this.follow(user, false) : true;
  }

  /** Follows or unfollows a person. Returns the new state, or the old one if the server refuses. */
  private async follow(user: Followed, wanted: boolean): Promise<boolean> {
    const { sportCodeId } = await firstValueFrom(this.account.sportService.currentSport);
    const scId = (wanted && sportCodeId) || undefined;
    const path = wanted ? 'drills/FollowUser.do' : 'drills/UnfollowUser.do';
    const query = queryOf({ postingId: user.userAccountId, scId });
    try {
      const find = async () => (await this.isFollowed(user)) === wanted;
      await sendAndConfirm(this.ask(path, query), { find });
    } catch {
      void this.alerts.say(this.texts.instant('generalError'));
      return !wanted;
    }
    if (wanted) this.account.pushFollower(user);
    else this.account.popFollower(user);
    this.changed.next();
    return wanted;
  }

  /** Sends the request. The server reports a refusal in a header, and the text may be empty. */
  private ask(path: string, query: string): Observable<string | null> {
    const request = this.api.getTextResponse(this.api.getFullUrl(path, -1, query));
    return request.pipe(map(({ headers, body }) => (headers.has('followError') ? 'error' : body)));
  }

  private async isFollowed({ userAccountId }: Followed): Promise<boolean> {
    const me = Number(this.account.currentUser().user?.userAccountId);
    const { following } = await firstValueFrom(this.profiles.getUserProfile(me));
    if (!following) throw new Error('The profile has no list of followed people.');
    return following.some((one) => Number(one.userAccountId) === Number(userAccountId));
  }
}
