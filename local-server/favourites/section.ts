import { json, numberField, type SignedInRequest } from '../action.ts';
import { drills, feedShape, sportOf } from '../drills/library.ts';
import { ratingRecord, ratings } from '../drills/ratings.ts';
import { planRatings } from '../plans/plan-ratings.ts';
import { publishedOf } from '../plans/published-plans.ts';
import type { ServerSection } from '../section.ts';
import { maySeeSketch } from '../sketches/rights.ts';
import { sketchById, sketchRecord } from '../sketches/sketch.ts';

/** Everything of a sport that the person has marked; menus read from it what is a favourite. */
function usersFavourites(request: SignedInRequest): unknown {
  const { account, store } = request;
  const { userAccountId } = account.user;
  const sport = numberField(request, 'scId');
  const own = ratings(store).filter(
    (one) =>
      one.userAccountId === userAccountId &&
      (one.favouriteTimestamp > 0 || one.rating > 0 || one.comment),
  );
  const wanted = drills(store).filter((drill) => sportOf(store, drill).SportCodeId === sport);
  const isRated = (plan: { sessionEntityId?: unknown }) =>
    planRatings(store).some(
      (one) => one.userAccountId === userAccountId && one.sessionEntityId === plan.sessionEntityId,
    );
  return {
    drills: own.flatMap((rating) => {
      const drill = wanted.find(({ practiceVariantId: id }) => id === rating.itemId);
      if (rating.kind !== 'drill' || !drill) return [];
      return [{ ...feedShape(store, drill), userRating: ratingRecord(store, rating) }];
    }),
    chalkboards: own.flatMap((rating) => {
      const sketch = rating.kind === 'sketch' && sketchById(store, rating.itemId);
      if (!sketch || sketch.sportCodeId !== sport || !maySeeSketch(request, sketch)) return [];
      return [{ ...sketchRecord(store, sketch), userRating: ratingRecord(store, rating) }];
    }),
    sessions: publishedOf(store, sport).filter(isRated),
  };
}

export const favouritesSection: ServerSection = {
  actions: { 'drills/UsersFavourites.do': json(usersFavourites) },
};
