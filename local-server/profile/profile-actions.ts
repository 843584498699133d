import { json, numberField, type Actions, type SignedInRequest, jsonField } from '../action.ts';
import { threadRecord, threads } from '../answers/answers.ts';
import { teamOf } from '../home/team.ts';
import { accessToAccount, isOwner } from '../person.ts';
import { publishedOf } from '../plans/published-plans.ts';
import { type Account, accountById, accounts, personRecord } from '../samples/accounts.ts';
import { isListed, sketches, sketchRecord } from '../sketches/sketch.ts';

/** The account whose profile shows a prebuilt list of plans. */
export const PLANS_AUTHOR = 4107;

/** Returns a person's public profile, with followers and published content. */
function publicProfile(request: SignedInRequest): unknown {
  const { account, fields, store } = request;
  const person = accountById(store, numberField(request, 'uaId'));
  if (!person) return {};
  const { organisation, madeDateTimestamp, profileStatus, userAccountId: id } = person.user;
  const options = fields.get('options') ?? '';
  // Users can see only their own team.
  const wantsTeam = id === account.user.userAccountId && options.includes('team:true');
  const followers = accounts(store).filter(({ following }) => following.includes(id));
  const following = person.following.flatMap((one) => accountById(store, one) ?? []);
  const list = threads(store).toSorted((a, b) => b.question.posted - a.question.posted);
  const asked = list.filter(({ question }) => question.authorId === id);
  const answered = list.filter(({ answers }) => answers.some(({ authorId }) => authorId === id));
  const record = (thread: (typeof list)[0]) => threadRecord(store, thread, request);
  return {
    userAccount: { ...personRecord(person), profileStatus, organisation, madeDateTimestamp },
    followers: followers.map(personRecord),
    following: following.map(personRecord),
    questions: asked.map(record),
    answers: answered.map(record),
    chalkBoards: sketches(store)
      .filter((sketch) => sketch.authorId === id && isListed(sketch))
      .sort((a, b) => b.created - a.created)
      .map((sketch) => sketchRecord(store, sketch)),
    ...(wantsTeam && { team: teamOf(request.person) }),
  };
}

/** Saves how users describe themselves. Fields of other products are stored as they were sent. */
function saveStatus(request: SignedInRequest): unknown {
  const { account, person } = request;
  const profileStatus = jsonField<Account['user']['profileStatus']>(request, 'profileStatus');
  const access = accessToAccount(person, numberField(request, 'userAccountId'));
  if (!isOwner(access) || !profileStatus) return 'error';
  account.user.profileStatus = profileStatus;
  return { userAccount: { ...personRecord(account), profileStatus } };
}

export const profileActions: Actions = {
  'drills/User.do': json(publicProfile),
  'drills/User/ProfileStatus.do': json(saveStatus),
  [`drills/iphone/userPlans/cached-${PLANS_AUTHOR}.jsp`]: json(({ store }) => {
    const plans = publishedOf(store, 1001).filter((plan) => plan['authorId'] === PLANS_AUTHOR);
    return { sessions: plans.slice(0, 7) };
  }),
};
