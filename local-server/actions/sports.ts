import { openText, Reply, text, type Actions } from '../action.ts';
import { sampleSports, sportsDocument } from '../samples/sports.ts';
import { collection } from '../store.ts';

export const sports = collection('sports', sampleSports);

export const sportActions: Actions = {
  'drills/i/v5/xml/sportsDefinitions.xml': openText(
    ({ store }) =>
      new Reply(sportsDocument(sports(store)), 200, { 'content-type': 'application/xml' }),
  ),
  // Sessions of the week, by sport: the sample club publishes none.
  'drills/iphone/app2010/buildFoldersSports2020.jsp': text(() => '[]'),
};
