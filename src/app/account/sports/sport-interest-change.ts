import type { Values } from '../../core/http/query';
import type { UserSportInterest } from '../user-details';

/** One change of the user's sports, as the server takes it. */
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

/** The values that carry changes. */
export function changesQuery(changes: SportInterestChange[]): Values {
  return { sportInterestsString: JSON.stringify({ userSportInterests: changes }) };
}
