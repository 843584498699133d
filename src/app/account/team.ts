import type { Observable } from 'rxjs';
import { map } from 'rxjs';
import type { ApiService } from '../core/api.service';
import type { Person } from '../core/records/person';

/** Somebody whom the user coaches with, or will. */
export interface TeamMember {
  /** Links are made between roles; -1 for an invitation to somebody without an account. */
  roleId: number;
  userAccount: Person & { email?: string };
}

/** The user's colleagues, in the server's order. */
export interface MyTeam {
  /** Both sides have agreed. */
  confirmedTeam?: TeamMember[];
  /** Others ask the user. */
  unconfirmedTeam?: TeamMember[];
  /** The user asks others. */
  pendingInvites?: TeamMember[];
}

/** The one request for a user's team; nothing when the server has none to tell. */
export function readMyTeam(api: ApiService, userAccountId: number): Observable<MyTeam | undefined> {
  const query = { uaId: userAccountId, options: '{team:true}', refresh: true };
  return api
    .getKv<{ team?: MyTeam } | null>('drills/User.do', query, { ttl: 300 })
    .pipe(map((reply) => reply?.team));
}
