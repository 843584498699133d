import type { Sport } from '../core/sample-sports.ts';
import { sports } from '../core/sports.ts';
import type { Store } from '../store.ts';

/** Categories of the forum, the same for every sport. The app names them by their index. */
export const CATEGORIES = [
  'Fitness',
  'General',
  'Rules',
  'Team selection',
  'Attack & Defence',
  'Equipment',
];

/** Returns every category of every sport, for staff who move a question. */
export function categories(store: Store): { id: number; sport: Sport; category: string }[] {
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
