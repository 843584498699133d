import type { SampleDrill } from '../drills/samples/sample-drill.ts';
import { drills, sportOf } from '../drills/library.ts';
import type { Store } from '../store.ts';
import { fitting } from './fitting.ts';
import { categoryTitle } from './site-pages.ts';

/** Returns the drills of a sport that match a term, those with a matching title first. */
export function foundDrills(store: Store, sportCodeId: number, term: string): SampleDrill[] {
  const ofSport = drills(store).filter(
    (drill) => !drill.gone && sportOf(store, drill).SportCodeId === sportCodeId,
  );
  return fitting(ofSport, term, ({ sport, category, title }) => [
    title,
    // Many users add the word "drills" to their search.
    `${categoryTitle(store, sport, category)} drills`,
  ]);
}
