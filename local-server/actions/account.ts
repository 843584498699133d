import { json, jsonField, numberField, type Actions, type SignedInRequest } from '../action.ts';
import { accountById, accounts, personRecord, type SportInterest } from '../samples/accounts.ts';
import { newId } from '../store.ts';
import { sports } from './sports.ts';

interface Change extends SportInterest {
  isNew: boolean;
  isDelete: boolean;
}

/** Changes the person's own sports, one or several at once; the reply is the whole new list. */
function updateSports(request: SignedInRequest): unknown {
  const { account, store } = request;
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

/** What everybody may see of a person, with the people around them. */
function publicProfile(request: SignedInRequest): unknown {
  const { store } = request;
  const person = accountById(store, numberField(request, 'uaId'));
  if (!person) return {};
  const id = person.user.userAccountId;
  const followers = accounts(store).filter(({ following }) => following.includes(id));
  const following = accounts(store).filter(({ user }) =>
    person.following.includes(user.userAccountId),
  );
  return {
    userAccount: personRecord(person),
    followers: followers.map(personRecord),
    following: following.map(personRecord),
    questions: [],
    answers: [],
    chalkBoards: [],
  };
}

export const accountActions: Actions = {
  'ltad/UpdateSportInterest.do': json(updateSports),
  'drills/User.do': json(publicProfile),
};
