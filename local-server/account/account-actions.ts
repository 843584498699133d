import { json, jsonField, text, type Actions, type SignedInRequest } from '../action.ts';
import { accessToAccount, isOwner } from '../person.ts';
import type { SportInterest } from '../samples/accounts.ts';
import { findSession, pupilRecord } from '../sessions.ts';
import { newId } from '../store.ts';
import { sports } from '../core/sports.ts';
import { isShort } from './registration.ts';

interface Change extends SportInterest {
  isNew: boolean;
  isDelete: boolean;
}

/**
 * Adds or removes sports of the user and returns the whole new list. The account of a class may
 * only do so while it has none, because the app can't start without a sport.
 */
function updateSports(request: SignedInRequest): unknown {
  const { account, person, store } = request;
  const isOwn = isOwner(accessToAccount(person, account.user.userAccountId));
  if (!isOwn && account.sports.length) return 'error';
  const sent = jsonField<{ userSportInterests: Change[] }>(request, 'sportInterestsString');
  for (const { sportCodeId, interestId, isDelete, isNew } of sent?.userSportInterests ?? []) {
    const known = account.sports.find((interest) => interest.sportCodeId === sportCodeId);
    const sport = sports(store).find(({ SportCodeId }) => SportCodeId === sportCodeId);
    if (isDelete) {
      account.sports = account.sports.filter((interest) => interest.interestId !== interestId);
    } else if (isNew && sport && !known) {
      const sportName = sport.PracticeSportName;
      account.sports.push({ interestId: newId(store), sportCodeId, sportName });
    }
  }
  return { userSportInterests: account.sports };
}

const sameName = (a: string, b: string) => a.toLowerCase() === b.toLowerCase();

/** Binds the session to one pupil of the shared account. */
function logPupilIn({ account, fields, sessionId, store }: SignedInRequest): string {
  const name = fields.get('userName') ?? '';
  const pupil = account.profiles.find(({ userName }) => sameName(userName, name));
  const session = findSession(store, sessionId);
  if (!pupil || !session || pupil.phrase !== fields.get('password')) return 'invalid';
  session.pupilId = pupil.userProfileId;
  return JSON.stringify(pupilRecord(pupil));
}

function addPupil({ account, fields, store }: SignedInRequest): string {
  const userName = (fields.get('userName') ?? '').trim();
  const phrase = fields.get('password') ?? '';
  if (!account.user['isStudentUser'] || !userName || !phrase || !isShort(userName)) return '';
  if (account.profiles.some((pupil) => sameName(pupil.userName, userName))) return 'duplicate';
  const studentProfile = fields.get('student') === 'true';
  const userProfileId = newId(store);
  account.profiles.push({ userProfileId, userName, phrase, clipboardId: 0, studentProfile });
  return 'created';
}

export const accountActions: Actions = {
  'ltad/UpdateSportInterest.do': json(updateSports),
  /** The app sets `signsPupilOut` when it starts, because another pupil may be using the device. */
  'drills/GetUsersProfiles.do': json(({ account, fields, sessionId, store }) => {
    if (fields.has('signsPupilOut')) delete findSession(store, sessionId)?.pupilId;
    return account.profiles.map(pupilRecord);
  }),
  'drills/UserProfile/Login.do': text(logPupilIn),
  'drills/UserProfile/Create.do': text(addPupil),
};
