import { inject, Service } from '@angular/core';
import { type Observable, take } from 'rxjs';
import { ApiService } from '../core/api.service';
import type { PublicProfile } from './user-details';

export interface ProfileOptions {
  answers: boolean;
  followers: boolean;
  chalkBoards: boolean;
  userAccount: boolean;
  following: boolean;
  questions: boolean;
}

const EVERYTHING: ProfileOptions = {
  answers: true,
  followers: true,
  chalkBoards: true,
  userAccount: true,
  following: true,
  questions: true,
};

/** Fetches what everybody may see of a user. */
@Service()
export class UserProfileService {
  private readonly api = inject(ApiService);

  getUserProfile(userAccountId: number, options = EVERYTHING): Observable<PublicProfile> {
    const params = { uaId: userAccountId, options: JSON.stringify(options) };
    return this.api.getKv<PublicProfile>('drills/User.do', params, { ttl: 0 }).pipe(take(1));
  }
}
