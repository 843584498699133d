import { type Actions, json, numberField, type SignedInRequest, text } from '../action.ts';
import { sampleSports } from '../core/sample-sports.ts';
import { notify } from '../notifications/notifications.ts';
import { type PlanRecord, seenPlan } from '../planner/plan-store.ts';
import { accountById, personRecord } from '../samples/accounts.ts';
import { collection, newId, type Store } from '../store.ts';
import { publishedPlans } from './sample-plans.ts';
import { sampleRatingsOf } from './sample-ratings.ts';

/** One person's stars for a plan, with the words that go with them and what others replied. */
export interface PlanRating {
  sessionRatingId: number;
  sessionEntityId: number;
  userAccountId: number;
  /** 1 to 5. */
  rating: number;
  /** Epoch ms. */
  made: number;
  /** The comment with the rating's own words; -1 without any. */
  rootCommentId: number;
  comments: PlanComment[];
}

export interface PlanComment {
  commentId: number;
  userAccountId: number;
  comment: string;
  made: number;
  /** Empty for as long as it stands. */
  deletorDate: string;
}

export const planRatings = collection<PlanRating>('planRatings', () => {
  let lastId = 800_000;
  return Object.entries(publishedPlans).flatMap(([name, list]) => {
    const sport = sampleSports().find(({ PracticeSportName }) => PracticeSportName === name);
    return list.flatMap((_, index) =>
      sampleRatingsOf(sport!.SportCodeId * 100 + index, index, () => ++lastId),
    );
  });
});

const ratingsOf = (store: Store, sessionEntityId: number) =>
  planRatings(store).filter((one) => one.sessionEntityId === sessionEntityId);

function record(store: Store, rating: PlanRating): object {
  const { comments, ...rest } = rating;
  const person = (id: number) => {
    const account = accountById(store, id);
    return account && personRecord(account);
  };
  const own = comments.find(({ commentId }) => commentId === rating.rootCommentId);
  return {
    ...rest,
    user: person(rating.userAccountId),
    commentText: own && !own.deletorDate ? own.comment : '',
    comments: comments.map(({ userAccountId, ...comment }) => ({
      ...comment,
      user: person(userAccountId),
    })),
  };
}

/** Whoever wrote a plan hears what others think of it. */
function tellAuthor({ account, store }: SignedInRequest, plan: PlanRecord, did: string): void {
  const { userAccountId } = account.user;
  const author = Number(plan['authorId']);
  if (author === userAccountId || !accountById(store, author)) return;
  const planId = Number(plan['sessionEntityId']);
  const own = ratingsOf(store, planId).find((one) => one.userAccountId === userAccountId);
  const rating = did === 'rated' ? own?.rating : undefined;
  notify(store, author, {
    did,
    contentType: 'SessionEntity',
    by: [userAccountId],
    planId,
    rating,
  });
}

function rate(request: SignedInRequest): string {
  const { account, store } = request;
  const plan = seenPlan(request);
  const rating = numberField(request, 'rating');
  if (!plan || !Number.isInteger(rating) || rating < 1 || rating > 5) return 'error';
  const { userAccountId } = account.user;
  const list = ratingsOf(store, plan['sessionEntityId']);
  const own = list.find((one) => one.userAccountId === userAccountId);
  if (own) Object.assign(own, { rating, made: Date.now() });
  else {
    const fresh: PlanRating = {
      sessionRatingId: newId(store),
      sessionEntityId: plan['sessionEntityId'],
      userAccountId,
      rating,
      made: Date.now(),
      rootCommentId: -1,
      comments: [],
    };
    planRatings(store).push(fresh);
    list.push(fresh);
  }
  plan['ratingCount'] = list.length;
  plan['rating'] = list.reduce((sum, one) => sum + one.rating, 0) / list.length;
  tellAuthor(request, plan, 'rated');
  return 'success';
}

/** Words go with stars: who has given none yet has nothing to explain. */
function comment(request: SignedInRequest): string {
  const { account, fields, store } = request;
  const plan = seenPlan(request);
  const words = fields.get('comment')?.trim();
  const { userAccountId } = account.user;
  const own =
    plan &&
    ratingsOf(store, plan['sessionEntityId']).find((one) => one.userAccountId === userAccountId);
  if (!own || !words) return 'error';
  const known = own.comments.find(({ commentId }) => commentId === own.rootCommentId);
  if (known && !known.deletorDate) known.comment = words;
  else own.rootCommentId = say(store, own, userAccountId, words).commentId;
  tellAuthor(request, plan, 'commented');
  return 'success';
}

function reply(request: SignedInRequest): string {
  const { account, fields, store } = request;
  const id = numberField(request, 'srId');
  const rating = planRatings(store).find((one) => one.sessionRatingId === id);
  const plan = rating && seenPlan(request, rating.sessionEntityId);
  const words = fields.get('comment')?.trim();
  if (!plan || !words) return 'error';
  const { userAccountId: _, ...rest } = say(store, rating, account.user.userAccountId, words);
  return JSON.stringify({ ...rest, user: personRecord(account) });
}

function say(store: Store, rating: PlanRating, userAccountId: number, words: string): PlanComment {
  const said: PlanComment = {
    commentId: newId(store),
    userAccountId,
    comment: words,
    made: Date.now(),
    deletorDate: '',
  };
  rating.comments.push(said);
  return said;
}

export const planRatingActions: Actions = {
  'drills/JSON/SessionRatings.do': json((request) => {
    const plan = seenPlan(request);
    if (!plan) return [];
    return ratingsOf(request.store, plan['sessionEntityId']).map((one) =>
      record(request.store, one),
    );
  }),
  'drills/RateSession.do': text(rate),
  'drills/SessionRatingComment.do': text(comment),
  'drills/ReplyToRatingComment.do': text(reply),
};
