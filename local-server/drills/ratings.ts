/*
 * Keeps a person's stars, favourite and comment for an item in one record, and turns these records
 * into averages and responses for the app. ratingOf finds or creates the record; comments live
 * inside it, with their replies nested.
 */
import { type SignedInPerson, owns, pupilIdOf } from '../person.ts';
import { personById } from '../samples/accounts.ts';
import { collection, newId, type Store } from '../store.ts';
import type { Rating, RatedKind, Comment } from './rating.ts';
import { sampleRatings } from './samples/ratings.ts';

export const ratings = collection<Rating>('ratings', sampleRatings);

/**
 * Records made for a favourite or a comment alone have 0 stars and are left out: 5, 4 and 0 give
 * an average of 4.5 and a count of 2.
 */
export function averageOf(store: Store, kind: RatedKind, itemId: number) {
  const stars = ratings(store)
    .filter((one) => one.kind === kind && one.itemId === itemId && one.rating > 0)
    .map(({ rating }) => rating);
  const sum = stars.reduce((total, value) => total + value, 0);
  // Without stars the result is 0, because 0 / 0 would be NaN.
  return { average: stars.length ? sum / stars.length : 0, count: stars.length };
}

/** Returns all ratings of a person. Pupils of a class each have their own. */
export const ratingsBy = (person: SignedInPerson): Rating[] =>
  ratings(person.store).filter((one) => owns(person, one.userAccountId, one.userProfileId));

/** Returns a person's record for an item; creates it if there is none. */
export function ratingOf(person: SignedInPerson, kind: RatedKind, itemId: number): Rating {
  const { account, store } = person;
  // Searching through ratingsBy keeps the pupils of a shared account apart.
  const known = ratingsBy(person).find((one) => one.kind === kind && one.itemId === itemId);
  if (known) return known;
  // Even a mere lookup stores this blank record, which is why averageOf must skip 0 stars.
  const rating: Rating = {
    practiceVariantRatingId: newId(store),
    kind,
    itemId,
    userAccountId: account.user.userAccountId,
    userProfileId: pupilIdOf(person),
    rating: 0,
    ratingDateTimestamp: -1,
    favouriteTimestamp: -1,
  };
  ratings(store).push(rating);
  return rating;
}

/**
 * Builds the comment as the root of its own thread but doesn't store it; findComment can't see it
 * until the caller attaches it.
 */
export function makeComment(store: Store, userAccountId: number, comment: string): Comment {
  const commentId = newId(store);
  return {
    commentId,
    rootCommentId: commentId,
    userAccountId,
    comment,
    made: Date.now(),
    deletorDate: '',
    flaggedAdvertisement: false,
    flaggedInappropriate: false,
    flaggedDuplicate: false,
    replies: [],
  };
}

/** Finds a comment or reply by its id. */
export function findComment(store: Store, commentId: number): Comment | undefined {
  // Looks one level deep into replies and includes comments that have a deletorDate.
  const all = ratings(store).flatMap(({ comment }) =>
    comment ? [comment, ...comment.replies] : [],
  );
  return all.find((comment) => comment.commentId === commentId);
}

const dateText = (time: number) => (time > 0 ? new Date(time).toLocaleDateString('en-GB') : '');

/**
 * Puts the person's record in place of the account id, in nested replies too.
 */
export function commentRecord(store: Store, comment: Comment): object {
  const { userAccountId, replies, ...rest } = comment;
  return {
    ...rest,
    user: personById(store, userAccountId),
    replies: replies.map((reply) => commentRecord(store, reply)),
  };
}

/** Returns a rating in the form that the app reads. */
export function ratingRecord(store: Store, rating: Rating): object {
  const person = personById(store, rating.userAccountId);
  const { comment } = rating;
  // A deletorDate hides the comment together with its replies, while stars and favourite stay.
  const shown = comment && !comment.deletorDate ? comment : undefined;
  return {
    practiceVariantRatingId: rating.practiceVariantRatingId,
    rating: rating.rating,
    ratingDate: dateText(rating.ratingDateTimestamp),
    ratingDateTimestamp: rating.ratingDateTimestamp,
    favouriteTimestamp: rating.favouriteTimestamp,
    commentText: shown?.comment ?? '',
    rootCommentId: shown?.rootCommentId ?? -1,
    userAccount: person,
    user: person,
    ...(shown && { comment: commentRecord(store, shown) }),
  };
}
