import { pageOf as threadPage, threads } from '../answers/answers.ts';
import type { Sport } from '../core/sample-sports.ts';
import { sports } from '../core/sports.ts';
import { drills, pageOf as drillPage, sportOf } from '../drills/library.ts';
import type { SampleDrill } from '../drills/samples/sample-drill.ts';
import { publishedOf } from '../plans/published-plans.ts';
import { sketches } from '../sketches/sketch.ts';
import type { Store } from '../store.ts';

/** A link to a page on the main host. */
export interface Link {
  title: string;
  url: string;
}

export const sportByName = (store: Store, name: string): Sport | undefined =>
  sports(store).find(({ PracticeSportName }) => PracticeSportName.toLowerCase() === name);

/** Returns the link to a drill's page. */
export const linkTo = (store: Store, drill: SampleDrill, host: string): Link => ({
  title: drill.title.replace(/^\d{3} /, ''),
  url: `${host}/${drillPage(store, drill).replace(/^\//, '')}`,
});

/**
 * Returns links to the real content of a sport. `host` is "https://" and the name of the main host.
 */
export function trueLinks(store: Store, sport: Sport, host: string) {
  const at = (path: string) => `${host}/${path.replace(/^\//, '')}`;
  const code = sport.SportCodeId;
  return {
    drills: (): Link[] =>
      drills(store)
        .filter((drill) => !drill.gone && sportOf(store, drill).SportCodeId === code)
        .map((drill) => linkTo(store, drill, host)),
    plans: (): Link[] =>
      publishedOf(store, code).map((plan) => ({
        title: String(plan['publicTitle'] || plan['title']),
        url: at(String(plan['publishedSessionUrl'])),
      })),
    sketches: (): Link[] =>
      sketches(store)
        .filter((sketch) => sketch.sportCodeId === code && !sketch.privateContent)
        .map((sketch) => ({
          title: sketch.title || 'a drawing',
          url: at(`sketches/${sport.DrillsDirectory}/openSketch/${sketch.customPracticeId}`),
        })),
    answers: (): Link[] =>
      threads(store)
        .filter((thread) => thread.sportCodeId === code)
        .map((thread) => ({ title: thread.title, url: at(threadPage(thread)) })),
  };
}
