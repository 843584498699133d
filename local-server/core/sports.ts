import { openText, Reply, type Actions } from '../action.ts';
import { library } from '../store.ts';
import { sampleSports, sportsDocument } from './sample-sports.ts';

export const sports = library('sports', sampleSports);

export const sportActions: Actions = {
  'drills/i/v5/xml/sportsDefinitions.xml': openText(
    ({ store }) =>
      new Reply(sportsDocument(sports(store)), 200, { 'content-type': 'application/xml' }),
  ),
};
