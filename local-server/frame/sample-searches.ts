import { stems } from '../../src/app/core/search-words.ts';
import type { Sport } from '../core/sample-sports.ts';
import { categories, drills, shortTitle, sportOf } from '../drills/library.ts';
import { foundDrills } from '../search/found-drills.ts';
import type { Store } from '../store.ts';

/** The app shows at most this many. */
const SHOWN = 21;

/** Searches that are common in every sport. */
const everywhere = [
  'warm up',
  'small sided games',
  'under 10s',
  'fitness',
  'fun games',
  'footwork',
  'finishing',
  '1v1 / 2v1',
  'communication',
  'cool down',
  'agility',
  'relay',
  'pre-season',
  'decision making',
  'large groups',
  'reaction',
  'end of term',
  'rainy day',
];

const bySport: Record<string, string[]> = {
  Hockey: [
    'penalty corner',
    'goalkeeper',
    'indian dribble',
    'press',
    'aerials',
    'reverse stick',
    'tackling',
    'leading',
    'overload',
    'shooting',
    'slap hit',
  ],
  Netball: [
    'centre pass',
    'shooting',
    'zone defence',
    'dodging',
    'circle edge',
    'intercepts',
    'feeding',
    'landing',
    'rebounds',
    'space',
    'bibs',
  ],
  Football: [
    'rondo',
    'crossing',
    'counter attack',
    'goalkeeper',
    'heading',
    'playing out',
    'pressing',
    'third player run',
    'free kicks',
    'shooting',
    'wingers',
  ],
  Rugby: [
    'ruck',
    'tackle technique',
    'line-out',
    'offload',
    'tag rugby',
    'kicking',
    'scrum',
    'maul',
    'defence line',
    'handling',
    'backs moves',
  ],
};

const general = [
  'passing',
  'attacking',
  'defending',
  'balance',
  'coordination',
  'beginners',
  'speed',
  'strength',
  'stations',
  'competition',
  'skills test',
];

/**
 * Returns a sport's popular searches, the most frequent first, with weights from 20 down to 1.
 * Searches without results are left out.
 */
export function popularSearches(
  store: Store,
  { PracticeSportName: name, SportCodeId }: Sport,
): { searchQuery: string; weight: number }[] {
  const own = bySport[name] ?? general;
  const ofSport = categories(store)
    .filter(({ sport, catFolder }) => sport === name && catFolder)
    .map(({ catTitle }) => shortTitle(catTitle));
  const titles = drills(store)
    .filter((drill) => sportOf(store, drill).SportCodeId === SportCodeId)
    .map(({ title }) => title.replace(/^\d{3} /, ''))
    .filter((title) => /^[\p{L}\d -]{1,20}$/u.test(title));
  const terms = new Set(
    [...own.slice(0, 6), ...everywhere, ...own.slice(6), ...ofSport, ...titles].map((term) =>
      term.toLowerCase(),
    ),
  );
  const known = new Set<string>();
  const isNew = (term: string) => {
    const stem = stems(term).join(' ');
    return !known.has(stem) && known.add(stem);
  };
  return [...terms]
    .filter((term) => isNew(term) && foundDrills(store, SportCodeId, term).length)
    .slice(0, SHOWN)
    .map((searchQuery, index) => ({
      searchQuery,
      weight: Math.max(1, Math.round(20 - index * 0.68)),
    }));
}
