import type { Sport } from '../../../core/sports/sport-definition';
import type { SearchTerm } from '../../sections';

const MAX_SHOWN = 21;
/** Smallest size of a text in px. */
const MIN_SIZE = 10;

/**
 * Returns the popular searches to show. Their text is `enlarged` px larger than their weight. Words
 * that mean nothing in this sport are left out, such as its own name.
 */
export function shownCloud(terms: readonly SearchTerm[], sport: Sport, enlarged = 2): SearchTerm[] {
  const idle = ['netball', sport.sportName?.toLowerCase()];
  return shuffled(
    terms
      .slice(0, MAX_SHOWN)
      .filter(({ searchQuery }) => !idle.includes(searchQuery))
      .map((term) => ({ ...term, weight: Math.max(MIN_SIZE - enlarged, term.weight) })),
  );
}

function shuffled<T>(list: T[]): T[] {
  for (let last = list.length - 1; last > 0; last--) {
    const other = Math.floor(Math.random() * (last + 1));
    [list[last], list[other]] = [list[other], list[last]];
  }
  return list;
}
