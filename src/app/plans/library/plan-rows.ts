import type { PublishedPlan } from '../published-plan';

/** Smallest width of the list in px, and the number of tiles in a row from there on. */
const STEPS = [
  [1500, 6],
  [1300, 5],
  [1024, 4],
  [768, 3],
  [0, 2],
] as const;

export function tilesInRow(width: number): number {
  return STEPS.find(([from]) => width >= from)?.[1] ?? 2;
}

/** Splits the plans into rows of `tiles`; the last row may be shorter. */
export function tileRows<T>(plans: readonly T[], tiles: number): T[][] {
  const rows: T[][] = [];
  for (let first = 0; first < plans.length; first += tiles) {
    rows.push(plans.slice(first, first + tiles));
  }
  return rows;
}

type Sortable = Partial<Pick<PublishedPlan, 'rating' | 'modifiedDateMillis'>>;

/** Best first; plans with equal ratings keep their order. */
export function byRating<T extends Sortable>(plans: readonly T[]): T[] {
  return [...plans].sort((a, b) => (b.rating ?? 0) - (a.rating ?? 0));
}

export function byDate<T extends Sortable>(plans: readonly T[]): T[] {
  return [...plans].sort((a, b) => (b.modifiedDateMillis ?? 0) - (a.modifiedDateMillis ?? 0));
}
