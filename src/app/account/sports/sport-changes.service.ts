import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../../core/api.service';
import { accepted } from '../../core/http/accepted';
import { HttpFiltersService } from '../../core/http/http-filters.service';
import { SportChoiceService } from '../sport-choice.service';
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
  private readonly sportChoice = inject(SportChoiceService);
  private readonly filters = inject(HttpFiltersService);

  async change(change: SportInterestChange): Promise<void> {
    const request = this.api.getKv<SportInterestsReply>(PATH, changesQuery([change]));
    this.take(await firstValueFrom(request));
  }

  async changeAll(list: SportInterestChange[]): Promise<void> {
    const request = this.api.postKv<SportInterestsReply>(PATH, changesQuery(list), { ttl: 0 });
    this.take(await firstValueFrom(request));
  }

  private take(reply: SportInterestsReply | null): void {
    if (!accepted(reply)) {
      // As the user is told of a request that failed.
      this.filters.notify('Connection Error', 'try again');
      throw new Error('The sports were not saved.');
    }
    if (reply.userSportInterests) {
      this.sportChoice.nextCurrentUserSportInterests(reply.userSportInterests);
    }
  }
}
