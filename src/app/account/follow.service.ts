import { inject, Service } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom, from, type Observable } from 'rxjs';
import { AlertService } from '../core/alert.service';
import { ApiService } from '../core/api.service';
import { accepted } from '../core/http/accepted';
import { queryOf } from '../core/http/query';
import type { Person } from '../core/records/person';
import { UserAccountService } from './user-account.service';

/** Somebody to follow; older records have the name in two parts. */
export interface Followed extends Person {
  firstName?: string;
  lastName?: string;
}

/** Follows other coaches, and asks before it stops. */
@Service()
export class FollowService {
  private readonly account = inject(UserAccountService);
  private readonly alerts = inject(AlertService);
  private readonly api = inject(ApiService);
  private readonly texts = inject(TranslateService);

  /** Tells whether the user follows that person from now on. */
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
    const isSure = await this.alerts.confirm(`${question} ${name}?`, header, yes, no);
    return isSure ? this.follow(user, false) : true;
  }

  /** What is refused stays as it was. */
  private async follow(user: Followed, wanted: boolean): Promise<boolean> {
    const { sportCodeId } = await firstValueFrom(this.account.sportService.currentSport);
    const scId = (wanted && sportCodeId) || undefined;
    const path = wanted ? 'drills/FollowUser.do' : 'drills/UnfollowUser.do';
    if (!(await this.isDone(path, queryOf({ postingId: user.userAccountId, scId })))) {
      void this.alerts.say(this.texts.instant('generalError'));
      // Only the reply may have been lost: the list then says otherwise.
      this.account.getFreshProfile();
      return !wanted;
    }
    if (wanted) this.account.pushFollower(user);
    else this.account.popFollower(user);
    return wanted;
  }

  /** The server tells a refusal by a header; the text beside it may be empty. */
  private async isDone(path: string, query: string): Promise<boolean> {
    const request = this.api.getTextResponse(this.api.getFullUrl(path, -1, query));
    const reply = await firstValueFrom(request).catch(() => undefined);
    return !!reply && !reply.headers.has('followError') && accepted(reply.body || 'done');
  }
}
