import type { SampleDrill } from '../drills/samples/sample-drill.ts';
import { drills, sportOf } from '../drills/library.ts';
import type { Store } from '../store.ts';
import { fitting } from './fitting.ts';
import { categoryTitle } from './site-pages.ts';

/** The drills of a sport that a term speaks of, those with it in their title first. */
export function foundDrills(store: Store, sportCodeId: number, term: string): SampleDrill[] {
  const ofSport = drills(store).filter(
    (drill) => !drill.gone && sportOf(store, drill).SportCodeId === sportCodeId,
  );
  return fitting(ofSport, term, ({ sport, category, title }) => [
    title,
    // Many a coach says what kind of thing is searched.
    `${categoryTitle(store, sport, category)} drills`,
  ]);
}
