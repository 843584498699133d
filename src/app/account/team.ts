import type { Observable } from 'rxjs';
import { map } from 'rxjs';
import type { ApiService } from '../core/api.service';
import type { Person } from '../core/records/person';

/** A person who coaches with the user, or has been asked to. */
export interface TeamMember {
  /** Id of the linked role; -1 for an invitation to a person without an account. */
  roleId: number;
  userAccount: Person & { email?: string };
}

/** The user's colleagues, in the server's order. */
export interface MyTeam {
  /** Both sides have agreed. */
  confirmedTeam?: TeamMember[];
  /** People who have asked the user. */
  unconfirmedTeam?: TeamMember[];
  /** People whom the user has asked. */
  pendingInvites?: TeamMember[];
}

/** Requests the user's team; emits undefined if the server has none. */
export function readMyTeam(api: ApiService, userAccountId: number): Observable<MyTeam | undefined> {
  const query = { uaId: userAccountId, options: '{team:true}', refresh: true };
  return api
    .getKv<{ team?: MyTeam } | null>('drills/User.do', query, { ttl: 300 })
    .pipe(map((reply) => reply?.team));
}
