import type { UserDetails } from './user-details';

/** Who uses the server's session: the account and, in a school class, the pupil once chosen. */
export interface SessionOwner {
  account: number;
  pupil?: number;
  /** Changes with the user's name and password. */
  login?: string;
}

export const NOBODY: SessionOwner = { account: 0 };

/** Name of the channel on which a tab sends the others the session's current user. */
export const OWNER_CHANNEL = 'kestrova-user';

export function sessionOwner({ user, userProfile }: UserDetails): SessionOwner {
  const account = Number(user?.userAccountId ?? 0);
  const login = user && `${user.uniqueIdentifier} ${user.userName}`;
  return { account, pupil: userProfile?.userProfileId, login };
}

/**
 * Whether another account or pupil uses the session. A pupil who isn't chosen yet doesn't count as
 * another one.
 */
export function isSomebodyElse(shown: SessionOwner, next: SessionOwner): boolean {
  const isOtherPupil = !!shown.pupil && !!next.pupil && shown.pupil !== next.pupil;
  return shown.account !== next.account || isOtherPupil;
}
