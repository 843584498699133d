import { noteSport } from '../account/session.ts';
import { json, numberField, type SignedInRequest } from '../action.ts';
import { drillsOf, toFeedRecord } from '../drills/library.ts';
import { ratingRecord, ratingsBy } from '../drills/ratings.ts';
import { planRatingOf } from '../plans/plan-ratings.ts';
import { publishedOf } from '../plans/published-plans.ts';
import type { ServerSection } from '../section.ts';
import { sketchFor } from '../sketches/rights.ts';
import { sketchRecord } from '../sketches/sketch.ts';

/**
 * Returns everything in a sport that the user has rated, commented on or added to the favourites.
 */
function usersFavourites(request: SignedInRequest): unknown {
  const { account, person, store } = request;
  const sport = numberField(request, 'scId');
  noteSport(account, sport);
  const own = ratingsBy(person).filter(
    (one) => one.favouriteTimestamp > 0 || one.rating > 0 || one.comment,
  );
  const wanted = drillsOf(store, sport);
  return {
    drills: own.flatMap((rating) => {
      const drill = wanted.find(({ practiceVariantId: id }) => id === rating.itemId);
      if (rating.kind !== 'drill' || !drill) return [];
      return [{ ...toFeedRecord(store, drill), userRating: ratingRecord(store, rating) }];
    }),
    chalkboards: own.flatMap((rating) => {
      const sketch = rating.kind === 'sketch' && sketchFor(person, rating.itemId);
      if (!sketch || sketch.sportCodeId !== sport) return [];
      return [{ ...sketchRecord(store, sketch), userRating: ratingRecord(store, rating) }];
    }),
    sessions: publishedOf(store, sport)
      .flatMap((plan) => {
        const rating = planRatingOf(person, plan['sessionEntityId']);
        return rating ? [{ plan, at: rating.made }] : [];
      })
      .sort((one, other) => other.at - one.at)
      .map(({ plan }) => plan),
  };
}

export const favouritesSection: ServerSection = {
  actions: { 'drills/UsersFavourites.do': json(usersFavourites) },
};
