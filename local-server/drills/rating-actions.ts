/*
 * Handles stars, comments, replies and favourites for both library drills and users' drawings. One
 * record per user and item holds that user's stars, comment and favourite time together, so each
 * action changes its own part and must leave the others alone. The handlers first check the input,
 * the user's rights and whether the user may see the item; after that they change the record and
 * notify the people concerned. Successful actions answer with JSON or "success", refused ones with
 * a single fixed word.
 */
import { STARS } from '../../src/app/ui/stars.ts';
import { numberField, text, type Actions, type SignedInRequest } from '../action.ts';
import { notify, notifyOthers } from '../notifications/notifications.ts';
import { isChief, isPupil, isStaff, ownerOf, type Person } from '../person.ts';
import { sketchFor } from '../sketches/rights.ts';
import { sketchById } from '../sketches/sketch.ts';
import { drillById } from './library.ts';
import type { Comment, RatedKind, Rating } from './rating.ts';
import { commentRecord, makeComment, ratingOf, ratingRecord, ratings } from './ratings.ts';

/**
 * The same answer covers bad input, missing rights and unknown items, so a caller cannot tell
 * these cases apart.
 */
const REFUSED = 'error';
/**
 * Names the request field that holds the item's id for each kind, which lets one function serve
 * both kinds.
 */
const ID = { drill: 'pvId', sketch: 'customPracticeId' } as const;

/** Whether the person may see the item. Otherwise they can neither rate it nor read its ratings. */
export const isKnown = (person: Person, { kind, itemId }: Pick<Rating, 'kind' | 'itemId'>) =>
  !!(kind === 'drill' ? drillById(person.store, itemId) : sketchFor(person, itemId));

/** Notifies the author of a drawing of a new rating, comment or favourite. */
function notifyAuthor(request: SignedInRequest, did: string, rating?: number): void {
  const { account, store } = request;
  // This is also called for drills. It goes on only if the request names an existing drawing, and
  // authors get no news of what they do themselves.
  const sketch = sketchById(store, numberField(request, ID.sketch));
  const { userAccountId } = account.user;
  if (!sketch || sketch.authorId === userAccountId) return;
  const news = { did, contentType: 'CustomPractice', by: [userAccountId], rating };
  notify(store, sketch.authorId, { ...news, sketchId: sketch.customPracticeId });
}

/** Notifies everybody who wrote below an item's rating, and the author of a drawing. */
function notifyOfReply({ account, store }: SignedInRequest, rating: Rating, root: Comment): void {
  const by = account.user.userAccountId;
  // Writers whose comment or reply was deleted are no longer notified. A person who wrote several
  // times appears more than once in `people`.
  const writers = [root, ...root.replies].filter(({ deletorDate }) => !deletorDate);
  const people = writers.map(({ userAccountId }) => userAccountId);
  if (rating.kind === 'sketch') {
    const author = sketchById(store, rating.itemId)?.authorId ?? by;
    const news = { did: 'commented', contentType: 'CustomPractice', sketchId: rating.itemId };
    notifyOthers(store, [author, ...people], by, news);
    return;
  }
  const news = { did: 'commented', drillId: rating.itemId };
  const rater = root.userAccountId;
  notifyOthers(store, [rater], by, { ...news, contentType: 'PracticeRating' });
  // The rater was notified above with another content type, so is left out here. If account 1
  // wrote the comment and accounts 2 and 1 replied, `people` is 1, 2, 1 and `others` is just 2.
  const others = people.filter((id) => id !== rater);
  notifyOthers(store, others, by, { ...news, contentType: 'Practice' });
}

/** Saves the stars of the user, or of the account `uaId` if senior staff correct them. */
function rate(kind: RatedKind, request: SignedInRequest): string {
  const { fields, person, store } = request;
  const itemId = numberField(request, ID[kind]);
  const score = numberField(request, 'rating');
  // The mere presence of `uaId` makes this a correction, even if it names the user's own account,
  // and that needs senior rights.
  const other = fields.has('uaId') ? ownerOf(store, numberField(request, 'uaId')) : undefined;
  const { account } = other ?? person;
  if (!account || (other && !isChief(person))) return REFUSED;
  // Whether the item is visible is checked for the person who asks, not for the owner of the
  // rating. The range is written as a negation so that NaN is refused too: both comparisons are
  // false for it.
  if (!isKnown(person, { kind, itemId }) || !(score >= 1 && score <= STARS.length)) return REFUSED;
  const rating = ratingOf({ ...(other ?? person), account }, kind, itemId);
  // Rounding follows the range check, so 4.6 is stored as 5 while 0.9 has already been refused.
  // The comment and the favourite in the record stay as they are.
  Object.assign(rating, { rating: Math.round(score), ratingDateTimestamp: Date.now() });
  // A correction by senior staff sends no news to the author of a drawing.
  if (account === person.account) notifyAuthor(request, 'rated', rating.rating);
  return JSON.stringify(ratingRecord(store, rating));
}

function comment(kind: RatedKind, request: SignedInRequest): string {
  const { account, fields, person, store } = request;
  const text = fields.get('comment')?.trim() ?? '';
  const itemId = numberField(request, ID[kind]);
  if (!text || isPupil(person) || !isKnown(person, { kind, itemId })) return REFUSED;
  // Fetched after the checks, so a refused request leaves no record behind. An edit does not touch
  // the time at which the comment was made, so it does not move the comment up in the list. After
  // a deletion a new comment is made, and the old replies do not return with it.
  const rating = ratingOf(person, kind, itemId);
  // Each user has one comment per item. Saving again changes its text and keeps the replies.
  if (rating.comment && !rating.comment.deletorDate) rating.comment.comment = text;
  else rating.comment = makeComment(store, account.user.userAccountId, text);
  notifyAuthor(request, 'commented');
  return JSON.stringify(commentRecord(store, rating.comment));
}

function favourite(kind: RatedKind, request: SignedInRequest, isFavourite: boolean): string {
  const { person } = request;
  const itemId = numberField(request, ID[kind]);
  if (!isKnown(person, { kind, itemId })) return REFUSED;
  // A time above zero marks a favourite and -1 none. The user's stars and comment are in the same
  // record, so removing a favourite must not remove the record.
  ratingOf(person, kind, itemId).favouriteTimestamp = isFavourite ? Date.now() : -1;
  if (isFavourite) notifyAuthor(request, 'addedFavourite');
  return 'success';
}

/** When the comment was made; without one, the rating. */
const timeOf = ({ comment, ratingDateTimestamp }: Rating) => comment?.made ?? ratingDateTimestamp;

/**
 * Takes the kind first and returns the handler, so the table below can build one for each kind.
 */
const listOf = (kind: RatedKind) => (request: SignedInRequest) => {
  const itemId = numberField(request, ID[kind]);
  // Records that hold nothing but a favourite, or whose comment was deleted and that have no
  // stars, are left out. An item the user may not see gives an empty list, not a refusal.
  // Filtering makes a new array, so sorting does not reorder the stored one.
  const list = ratings(request.store)
    .filter((one) => one.kind === kind && one.itemId === itemId && isKnown(request.person, one))
    .filter((one) => one.rating > 0 || (one.comment && !one.comment.deletorDate))
    .sort((one, other) => timeOf(other) - timeOf(one));
  return JSON.stringify(list.map((rating) => ratingRecord(request.store, rating)));
};

export const ratingActions: Actions = {
  'drills/RateDrill.do': text((request) => rate('drill', request)),
  'drills/Sketches/Rate.do': text((request) => rate('sketch', request)),
  'drills/SaveDrillComment.do': text((request) => comment('drill', request)),
  'drills/Sketches/SaveComment.do': text((request) => comment('sketch', request)),
  'drills/AddToFavourites.do': text((request) => favourite('drill', request, true)),
  'drills/RemoveFromFavourites.do': text((request) => favourite('drill', request, false)),
  'drills/Sketches/FavoriteThis.do': text((request) => favourite('sketch', request, true)),
  'drills/Sketches/UnFavoriteThis.do': text((request) => favourite('sketch', request, false)),
  'drills/GetPracticeRatings.do': text(listOf('drill')),
  'drills/Sketches/GetCustomPracticeRatings.do': text(listOf('sketch')),
  'drills/ReplyToDrillComment.do': text((request) => {
    const { account, fields, store } = request;
    const id = numberField(request, 'pvrId');
    // The item's kind comes from the stored record and not from the request, so this handler also
    // works for a rating of a drawing.
    const rating = ratings(store).find((one) => one.practiceVariantRatingId === id);
    const root = rating?.comment;
    const text = fields.get('comment')?.trim();
    // A reply needs a comment that still exists; a rating with stars alone cannot be answered.
    if (!root || root.deletorDate || !text || isPupil(request.person)) return REFUSED;
    if (!isKnown(request.person, rating)) return REFUSED;
    const { userAccountId } = account.user;
    const reply = makeComment(store, userAccountId, text);
    // Replies hang directly below the first comment, which keeps threads one level deep.
    reply.rootCommentId = root.commentId;
    root.replies.push(reply);
    notifyOfReply(request, rating, root);
    return JSON.stringify(commentRecord(store, reply));
  }),
  'drills/DeleteDrillRating.do': text((request) => {
    const id = numberField(request, 'pvrId');
    const list = ratings(request.store);
    const index = list.findIndex((one) => one.practiceVariantRatingId === id);
    // The check comes before the record is read, since `findIndex` gives -1 for an unknown id. Any
    // staff member may delete, whereas changing another user's stars takes senior rights.
    if (index < 0 || !isStaff(request.person)) return REFUSED;
    const { favouriteTimestamp } = list[index];
    // The same record holds the user's favourite, which must stay.
    if (favouriteTimestamp > 0) {
      // Zero stars and no comment take the record out of the item's list. The comment's replies go
      // with it.
      Object.assign(list[index], { rating: 0, ratingDateTimestamp: -1, comment: undefined });
    } else {
      // Removes the record from the store's own array, so the user's next rating of the item
      // starts a new one.
      list.splice(index, 1);
    }
    return 'success';
  }),
};
