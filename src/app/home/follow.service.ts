/*
 * Changes whether the user follows a coach and reports the state that results, not whether the
 * request worked. Stopping goes through a confirmation first, and both directions then share one
 * request method. The account's own list of followed people is updated only after the server has
 * accepted.
 */
import { inject, Service } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom, from, type Observable } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import { AlertService } from '../core/alert.service';
import { ApiService } from '../core/api.service';
import { accepted } from '../core/http/accepted';
import type { Person } from '../core/records/person';
import { ToastService } from '../core/toast.service';

/** Follows other coaches, and asks before it stops. */
@Service()
export class FollowService {
  private readonly account = inject(UserAccountService);
  private readonly alerts = inject(AlertService);
  private readonly api = inject(ApiService);
  private readonly texts = inject(TranslateService);
  private readonly toasts = inject(ToastService);

  /** Tells whether the user follows that person from now on. */
  toggleFollowing(user: Person, isFollowing: boolean): Observable<boolean> {
    // `isFollowing` is the state before the press. The work starts with this call, not on
    // subscription, so subscribing twice sends nothing twice.
    return from(isFollowing ? this.checkUnfollow(user) : this.follow(user, true));
  }

  private async checkUnfollow(user: Person): Promise<boolean> {
    const [header, question, yes, no] = [
      'stopFollowingHeader',
      'stopFollowingAreYouSure',
      'yes',
      'no',
    ].map((key): string => this.texts.instant(`followService.${key}`));
    const isSure = await this.alerts.confirm(`${question} ${user.fullName}?`, header, yes, no);
    // Declining sends no request and returns true, because the user still follows.
    return isSure ? this.follow(user, false) : true;
  }

  /** What is refused stays as it was. */
  private async follow(user: Person, wanted: boolean): Promise<boolean> {
    const { sportCodeId } = await firstValueFrom(this.account.sportService.currentSport);
    // The sport's code goes along only when following, and a code of 0 is left out too.
    const scId = (wanted && sportCodeId) || undefined;
    const path = wanted ? 'drills/FollowUser.do' : 'drills/UnfollowUser.do';
    const query = { postingId: user.userAccountId, scId };
    // A failed request becomes an empty reply, so the caller gets a state and not an error.
    const reply = await firstValueFrom(this.api.getKvText(path, query)).catch(() => '');
    if (!accepted(reply)) {
      void this.toasts.presentToast(this.texts.instant('generalError'));
      return !wanted;
    }
    if (wanted) this.account.pushFollower(user);
    else this.account.popFollower(user);
    return wanted;
  }
}
