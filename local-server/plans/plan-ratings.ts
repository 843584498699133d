import { STARS } from '../../src/app/ui/stars.ts';
import { type Actions, json, numberField, type SignedInRequest, text } from '../action.ts';
import { sampleSports } from '../core/sample-sports.ts';
import { notify, notifyOthers } from '../notifications/notifications.ts';
import { isPupil, type SignedInPerson, owns, pupilIdOf } from '../person.ts';
import type { PlanRecord } from '../planner/plan-record.ts';
import { planFor } from '../planner/rights.ts';
import { accountById, personById, personRecord } from '../samples/accounts.ts';
import { collection, newId, type Store } from '../store.ts';
import type { PlanRating, PlanComment } from './plan-rating.ts';
import { publishedPlans } from './sample-plans.ts';
import { sampleRatingsOf } from './sample-ratings.ts';

export const planRatings = collection<PlanRating>('planRatings', () => {
  let lastId = 800_000;
  return Object.entries(publishedPlans).flatMap(([name, list]) => {
    const sport = sampleSports().find(({ PracticeSportName }) => PracticeSportName === name);
    return list.flatMap((_, index) =>
      sampleRatingsOf(sport!.SportCodeId * 100 + index, index, name === 'Hockey', () => ++lastId),
    );
  });
});

/** Time of a rating's comment, or of its stars if it has none; epoch ms. */
const writtenAt = ({ comments, made, rootCommentId }: PlanRating): number =>
  comments.find(({ commentId }) => commentId === rootCommentId)?.made ?? made;

const ratingsOf = (store: Store, sessionEntityId: number) =>
  planRatings(store).filter((one) => one.sessionEntityId === sessionEntityId);

/** Returns a person's rating of a plan. Pupils of a class each have their own. */
export const planRatingOf = (
  person: SignedInPerson,
  sessionEntityId: number,
): PlanRating | undefined =>
  ratingsOf(person.store, sessionEntityId).find((one) =>
    owns(person, one.userAccountId, one.userProfileId),
  );

function record(store: Store, rating: PlanRating): object {
  const { comments, ...rest } = rating;
  const own = comments.find(({ commentId }) => commentId === rating.rootCommentId);
  return {
    ...rest,
    user: personById(store, rating.userAccountId),
    commentText: own && !own.deletorDate ? own.comment : '',
    comments: comments.map(({ userAccountId, ...comment }) => ({
      ...comment,
      user: personById(store, userAccountId),
    })),
  };
}

/** Notifies the author of a plan of a new rating or comment. */
function notifyAuthor(person: SignedInPerson, plan: PlanRecord, did: string): void {
  const { account, store } = person;
  const { userAccountId } = account.user;
  const author = Number(plan['authorId']);
  if (author === userAccountId || !accountById(store, author)) return;
  const planId = Number(plan['sessionEntityId']);
  const rating = did === 'rated' ? planRatingOf(person, planId)?.rating : undefined;
  notify(store, author, {
    did,
    contentType: 'SessionEntity',
    by: [userAccountId],
    planId,
    rating,
  });
}

function rate(request: SignedInRequest): string {
  const { account, person, store } = request;
  const plan = planFor(person, numberField(request, 'seId'));
  const rating = numberField(request, 'rating');
  if (!plan || !Number.isInteger(rating) || rating < 1 || rating > STARS.length) return 'error';
  const sessionEntityId: number = plan['sessionEntityId'];
  const own = planRatingOf(person, sessionEntityId);
  if (own) Object.assign(own, { rating, made: Date.now() });
  else
    planRatings(store).push({
      sessionRatingId: newId(store),
      sessionEntityId,
      userAccountId: account.user.userAccountId,
      userProfileId: pupilIdOf(person),
      rating,
      made: Date.now(),
      rootCommentId: -1,
      comments: [],
    });
  const list = ratingsOf(store, sessionEntityId);
  plan['ratingCount'] = list.length;
  plan['rating'] = list.reduce((sum, one) => sum + one.rating, 0) / list.length;
  notifyAuthor(person, plan, 'rated');
  return 'success';
}

/** Whether a person may write below a plan. Pupils may not where all coaches read it. */
const mayComment = (person: SignedInPerson, plan: PlanRecord): boolean =>
  !plan['openToPublic'] || !isPupil(person);

/** Saves a comment. Users can only comment after they have given stars. */
function comment(request: SignedInRequest): string {
  const { account, fields, person, store } = request;
  const plan = planFor(person, numberField(request, 'seId'));
  const text = fields.get('comment')?.trim();
  const own = plan && planRatingOf(person, plan['sessionEntityId']);
  if (!own || !text || !mayComment(person, plan)) return 'error';
  const known = own.comments.find(({ commentId }) => commentId === own.rootCommentId);
  if (known && !known.deletorDate) known.comment = text;
  else own.rootCommentId = addComment(store, own, account.user.userAccountId, text).commentId;
  notifyAuthor(person, plan, 'commented');
  return 'success';
}

function reply(request: SignedInRequest): string {
  const { account, fields, person, store } = request;
  const id = numberField(request, 'srId');
  const rating = planRatings(store).find((one) => one.sessionRatingId === id);
  const plan = rating && planFor(person, rating.sessionEntityId);
  const text = fields.get('comment')?.trim();
  if (!plan || !text || !mayComment(person, plan)) return 'error';
  const { userAccountId: by, ...rest } = addComment(
    store,
    rating,
    account.user.userAccountId,
    text,
  );
  const writers = rating.comments.filter(({ deletorDate }) => !deletorDate);
  const people = [Number(plan['authorId']), ...writers.map(({ userAccountId }) => userAccountId)];
  const news = { did: 'commented', contentType: 'SessionEntity', planId: rating.sessionEntityId };
  notifyOthers(store, people, by, news);
  return JSON.stringify({ ...rest, user: personRecord(account) });
}

function addComment(
  store: Store,
  rating: PlanRating,
  userAccountId: number,
  text: string,
): PlanComment {
  const added: PlanComment = {
    commentId: newId(store),
    userAccountId,
    comment: text,
    made: Date.now(),
    deletorDate: '',
  };
  rating.comments.push(added);
  return added;
}

export const planRatingActions: Actions = {
  'drills/JSON/SessionRatings.do': json((request) => {
    const plan = planFor(request.person, numberField(request, 'seId'));
    if (!plan) return [];
    return ratingsOf(request.store, plan['sessionEntityId'])
      .sort((one, other) => writtenAt(other) - writtenAt(one))
      .map((one) => record(request.store, one));
  }),
  'drills/RateSession.do': text(rate),
  'drills/SessionRatingComment.do': text(comment),
  'drills/ReplyToRatingComment.do': text(reply),
};
