import { inject, Service } from '@angular/core';
import { BehaviorSubject, type Observable } from 'rxjs';
import { ApiService } from '../core/api.service';
import { UserAccountService } from './user-account.service';

/** A named value that the server stores for a user; times are epoch ms. */
export interface UserAttribute {
  /** -1 for a new one. */
  attributeId: number;
  userAccountId: number;
  created: number;
  edited: number;
  name: string;
  value: string;
}

@Service()
export class UserAttributesService {
  private readonly api = inject(ApiService);
  private readonly account = inject(UserAccountService);

  /**
   * Emits the user's values with this name; undefined until the server answers. Returns no stream
   * when signed out.
   */
  hasKvAttribute(name: string): Observable<UserAttribute[] | 'none found' | undefined> | undefined {
    const userAccountId = this.account.currentUser().user?.userAccountId;
    if (!userAccountId) return undefined;
    const answer = new BehaviorSubject<UserAttribute[] | 'none found' | undefined>(undefined);
    const params = { userAccountId, refresh: true };
    this.api
      .getKv<{ attributes?: UserAttribute[] } | null>('drills/User/GetAttributes.do', params)
      .subscribe({
        next: (reply) => {
          const found = reply?.attributes?.filter((attribute) => attribute.name === name);
          answer.next(found?.length ? found : 'none found');
        },
        error: () => undefined,
      });
    return answer.asObservable();
  }

  /** Emits false if the server hasn't stored the value. */
  setAttribute(
    name: string,
    value: string,
    attributeId = -1,
  ): Observable<{ attribute: UserAttribute } | false | undefined> {
    const answer = new BehaviorSubject<{ attribute: UserAttribute } | false | undefined>(undefined);
    const userAccountId = this.account.currentUser().user?.userAccountId;
    const attribute = { attributeId, userAccountId, created: -1, edited: -1, name, value };
    const params = { attribute: JSON.stringify(attribute) };
    this.api
      .getKv<{ attribute: UserAttribute } | null>('drills/User/SetAttribute.do', params)
      .subscribe({ next: (reply) => answer.next(reply || false), error: () => answer.next(false) });
    return answer.asObservable();
  }
}
