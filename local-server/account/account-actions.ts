import { json, jsonField, text, type Actions, type SignedInRequest } from '../action.ts';
import { sports } from '../core/sports.ts';
import { isPupil } from '../person.ts';
import type { SportInterest } from '../samples/accounts.ts';
import { findSession, pupilRecord } from '../sessions.ts';
import { newId } from '../store.ts';
import { isShort } from './registration.ts';

interface Change extends SportInterest {
  isNew: boolean;
  isDelete: boolean;
}

/**
 * Adds or removes sports of the user and returns the whole new list. A class can't remove its last
 * sport, because its pupils would then have to choose one.
 */
function updateSports(request: SignedInRequest): unknown {
  const { account, person, store } = request;
  let list = [...account.sports];
  const sent = jsonField<{ userSportInterests: Change[] }>(request, 'sportInterestsString');
  for (const { sportCodeId, interestId, isDelete, isNew } of sent?.userSportInterests ?? []) {
    const known = list.find((interest) => interest.sportCodeId === sportCodeId);
    const sport = sports(store).find(({ SportCodeId }) => SportCodeId === sportCodeId);
    if (isDelete) {
      list = list.filter((interest) => interest.interestId !== interestId);
    } else if (isNew && sport && !known) {
      const sportName = sport.PracticeSportName;
      list.push({ interestId: newId(store), sportCodeId, sportName });
    }
  }
  if (isPupil(person) && !list.length && account.sports.length) return 'error';
  account.sports = list;
  return { userSportInterests: list };
}

const sameName = (a: string, b: string) => a.toLowerCase() === b.toLowerCase();

/** Binds the session to one pupil of the shared account. */
function logPupilIn({ account, fields, sessionId, store }: SignedInRequest): string {
  const name = fields.get('userName') ?? '';
  const pupil = account.profiles.find(({ userName }) => sameName(userName, name));
  const session = findSession(store, sessionId);
  // Older phrases may end in a blank that a phone's keyboard has added.
  const isRight = pupil?.phrase.trim() === fields.get('password')?.trim();
  if (!pupil || !session || !isRight) return 'invalid';
  session.pupilId = pupil.userProfileId;
  return JSON.stringify(pupilRecord(pupil));
}

function addPupil({ account, fields, store }: SignedInRequest): string {
  const userName = (fields.get('userName') ?? '').trim();
  const phrase = (fields.get('password') ?? '').trim();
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
    const byName = account.profiles.toSorted((a, b) => a.userName.localeCompare(b.userName));
    return byName.map(pupilRecord);
  }),
  'drills/UserProfile/Login.do': text(logPupilIn),
  'drills/UserProfile/Create.do': text(addPupil),
};
