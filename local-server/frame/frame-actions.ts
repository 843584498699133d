import { noteSport } from '../account/session.ts';
import { type Actions, openJson, Reply } from '../action.ts';
import { sports } from '../core/sports.ts';
import { popularSearches } from './sample-searches.ts';

export const frameActions: Actions = {
  'drills/*/searchCloud.jsp': openJson(({ account, store, pathParams: [folder] }) => {
    const sport = sports(store).find(
      ({ SubscriptionSportName }) => SubscriptionSportName.replace(' ', '-') === folder,
    );
    noteSport(account, sport?.SportCodeId);
    return sport ? popularSearches(store, sport) : new Reply('', 404);
  }),
};
