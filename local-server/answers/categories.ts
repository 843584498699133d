import type { Sport } from '../core/sample-sports.ts';
import { sports } from '../core/sports.ts';
import type { Store } from '../store.ts';

/** The forum's categories, the same for every sport; each is known by its place. */
export const CATEGORIES = [
  'Fitness',
  'General',
  'Rules',
  'Team selection',
  'Attack & Defence',
  'Equipment',
];

/** Each category of each sport once, as staff choose among them. */
export function places(store: Store): { id: number; sport: Sport; category: string }[] {
  const seen = new Set<number>();
  return sports(store)
    .filter(({ SportCodeId: id, hasAnswers }) => hasAnswers && !seen.has(id) && seen.add(id))
    .flatMap((sport) =>
      CATEGORIES.map((category, index) => ({
        id: sport.SportCodeId * 100 + index,
        sport,
        category,
      })),
    );
}
