import { text, type Actions } from '../action.ts';
import { weekOf } from './published-plans.ts';

export const publishedPlanActions: Actions = {
  'drills/iphone/app2010/buildFoldersSports2020.jsp': text(({ fields, store }) => {
    const sports = (fields.get('sportIds') ?? '').split(',').map(Number).filter(Boolean);
    return JSON.stringify(sports.map((sport) => weekOf(store, sport)));
  }),
};
