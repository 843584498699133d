import { type Actions, openJson, Reply } from '../action.ts';
import { noteSport } from '../account/session.ts';
import { popularSearches } from './sample-searches.ts';
import { sports } from '../core/sports.ts';

export const frameActions: Actions = {
  'drills/*/searchCloud.jsp': openJson(({ account, store, wild: [folder] }) => {
    const sport = sports(store).find(
      ({ SubscriptionSportName }) => SubscriptionSportName.replace(' ', '-') === folder,
    );
    noteSport(account, sport?.SportCodeId);
    return sport ? popularSearches(store, sport) : new Reply('', 404);
  }),
};
