import { inject, Service } from '@angular/core';
import { firstValueFrom, type Observable, take } from 'rxjs';
import { ApiService } from '../core/api.service';
import { readJson } from '../core/read-json';
import type { Person } from '../core/records/person';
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

/** Fetches what everybody can see of a user. */
@Service()
export class UserProfileService {
  private readonly api = inject(ApiService);

  getUserProfile(
    userAccountId: number,
    options: Partial<ProfileOptions> = EVERYTHING,
  ): Observable<PublicProfile> {
    const params = { uaId: userAccountId, options: JSON.stringify(options) };
    return this.api.getKv<PublicProfile>('drills/User.do', params, { ttl: 0 }).pipe(take(1));
  }

  /**
   * Returns an author whose id is all that a record has; nothing if the server doesn't know them.
   */
  async authorOf(userAccountId: number): Promise<Person | undefined> {
    const params = { uaId: userAccountId, options: '{"userAccount":true}' };
    const request = this.api.getKvText('drills/User.do', params, { ttl: 30_000 });
    const reply = await firstValueFrom(request).catch(() => '');
    return readJson<{ userAccount?: Person } | null>(reply)?.userAccount;
  }
}
