/*
 * Sends changes of the user's sports to the server and passes the list that comes back to
 * SportChoiceService. One change goes out with getKv, a list with postKv, and both requests run
 * through the same private step. That step gives sendAndConfirm a way to look in the user's record
 * whether the changes are stored.
 */
import { inject, Service } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiService } from '../../core/api.service';
import { HttpFiltersService } from '../../core/http/http-filters.service';
import { sendAndConfirm } from '../../core/http/send-and-confirm';
import { SignInService } from '../sign-in.service';
import { SportChoiceService } from '../sport-choice.service';
import {
  changesQuery,
  type SportInterestChange,
  type SportInterestsReply,
} from './sport-interest-change';

const PATH = 'ltad/UpdateSportInterest.do';

/**
 * Saves changes of the user's sports, and then updates the record. Rejects if they could not be
 * saved.
 */
@Service()
export class SportChangesService {
  private readonly api = inject(ApiService);
  private readonly signIn = inject(SignInService);
  private readonly sportChoice = inject(SportChoiceService);
  private readonly filters = inject(HttpFiltersService);

  change(change: SportInterestChange): Promise<void> {
    return this.send(this.api.getKv(PATH, changesQuery([change])), [change]);
  }

  changeAll(list: SportInterestChange[]): Promise<void> {
    return this.send(this.api.postKv(PATH, changesQuery(list), { ttl: 0 }), list);
  }

  private async send(
    request: Observable<SportInterestsReply>,
    changes: SportInterestChange[],
  ): Promise<void> {
    try {
      const { userSportInterests } = await sendAndConfirm(request, {
        read: (reply) => reply,
        find: () => this.findStored(changes),
      });
      // An empty list is truthy and is passed on, so removing the last sport reaches the app.
      // Without a list, the known sports stay as they are.
      if (userSportInterests) this.sportChoice.nextCurrentUserSportInterests(userSportInterests);
    } catch (error) {
      this.filters.notify('Connection Error', 'try again');
      throw error;
    }
  }

  private async findStored(changes: SportInterestChange[]): Promise<SportInterestsReply | false> {
    const { userSportInterests = [] } = (await this.signIn.readFromServer()).usi ?? {};
    // The record can hold an id as text, such as "1001", while a change holds the number 1001.
    // Set.has does not convert, so without Number an added sport would never be found.
    const ids = new Set(userSportInterests.map(({ sportCodeId }) => Number(sportCodeId)));
    // An added sport must be in the record and a removed one must be absent: with isDelete true,
    // has() must return false. One mismatch makes the whole result false.
    const isStored = changes.every(
      ({ sportCodeId, isDelete }) => ids.has(sportCodeId) !== isDelete,
    );
    return isStored && { userSportInterests };
  }
}
