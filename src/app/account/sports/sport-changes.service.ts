import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../../core/api.service';
import { UserAccountService } from '../user-account.service';
import {
  changesQuery,
  type SportInterestChange,
  type SportInterestsReply,
} from './sport-interest-change';

const PATH = 'ltad/UpdateSportInterest.do';

/** Sends changes of the user's sports; the record then holds all of them. Fails when they did not go. */
@Service()
export class SportChangesService {
  private readonly api = inject(ApiService);
  private readonly account = inject(UserAccountService);

  async change(change: SportInterestChange): Promise<void> {
    const request = this.api.getKv<SportInterestsReply>(PATH, changesQuery([change]), -1, true);
    this.take(await firstValueFrom(request));
  }

  async changeAll(list: SportInterestChange[]): Promise<void> {
    const request = this.api.postKv<SportInterestsReply>(PATH, changesQuery(list), 0, true);
    this.take(await firstValueFrom(request));
  }

  private take(reply: SportInterestsReply | null): void {
    if (reply?.userSportInterests) {
      this.account.nextCurrentUserSportInterests(reply.userSportInterests);
    }
  }
}
