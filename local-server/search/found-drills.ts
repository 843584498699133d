import { drillsOf } from '../drills/library.ts';
import type { SampleDrill } from '../drills/samples/sample-drill.ts';
import type { Store } from '../store.ts';
import { fitting } from './fitting.ts';
import { categoryTitle } from './site-pages.ts';

function drillsWith(
  store: Store,
  sportCodeId: number,
  term: string,
  moreTexts: (drill: SampleDrill) => string[],
): SampleDrill[] {
  const ofSport = drillsOf(store, sportCodeId).filter(({ gone }) => !gone);
  return fitting(ofSport, term, (drill) => [
    drill.title,
    // With this word, a search for "drills" finds every drill of the sport.
    `${categoryTitle(store, drill.sport, drill.category)} drills`,
    ...moreTexts(drill),
  ]);
}

/** Returns the drills of a sport that match a term, those with a matching title first. */
export const foundDrills = (store: Store, sportCodeId: number, term: string): SampleDrill[] =>
  drillsWith(store, sportCodeId, term, (drill) => [
    drill.description,
    drill.coachingPoints,
    drill.setup,
  ]);

/** Returns the drills whose title or category contains the term. */
export const drillsTitled = (store: Store, sportCodeId: number, term: string): SampleDrill[] =>
  drillsWith(store, sportCodeId, term, () => []);
