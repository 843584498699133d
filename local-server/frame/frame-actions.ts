import { type Actions, openJson, Reply } from '../action.ts';
import { popularSearches } from './sample-searches.ts';
import { sports } from '../core/sports.ts';

export const frameActions: Actions = {
  'drills/*/searchCloud.jsp': openJson(({ store, wild: [folder] }) => {
    const sport = sports(store).find(
      ({ SubscriptionSportName }) => SubscriptionSportName.replace(' ', '-') === folder,
    );
    return sport ? popularSearches(sport.PracticeSportName) : new Reply('', 404);
  }),
};
