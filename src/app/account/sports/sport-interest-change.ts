import type { Values } from '../../core/http/query';
import type { UserSportInterest } from '../user-details';

/** A change of one of the user's sports, in the server's format. */
export interface SportInterestChange {
  /** 0 for a new interest. */
  interestId: number;
  sportCodeId: number;
  updateEmailRequested: true;
  isNew: boolean;
  isDelete: boolean;
}

export interface SportInterestsReply {
  /** All of the user's sports after the change. */
  userSportInterests?: UserSportInterest[];
}

export function adding(sportCodeId: number): SportInterestChange {
  return { interestId: 0, sportCodeId, updateEmailRequested: true, isNew: true, isDelete: false };
}

export function removing({ interestId, sportCodeId }: UserSportInterest): SportInterestChange {
  return { interestId, sportCodeId, updateEmailRequested: true, isNew: false, isDelete: true };
}

/** Returns the parameters for sending changes. */
export function changesQuery(changes: SportInterestChange[]): Values {
  return { sportInterestsString: JSON.stringify({ userSportInterests: changes }) };
}
