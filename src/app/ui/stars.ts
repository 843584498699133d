/** Ratings that a user can give. */
export const STARS = [1, 2, 3, 4, 5] as const;

/** Returns one element for each filled star of a rating; halves are rounded up. */
export function toArray(rating: number | undefined): number[] {
  return stars(Math.round(rating ?? 0));
}

/** Returns one element for each empty star of a rating. */
export function oppositeArray(rating: number | undefined): number[] {
  return stars(STARS.length - Math.round(rating ?? 0));
}

/** Some records use -1 for "not rated". */
function stars(count: number): number[] {
  return Array.from({ length: Math.min(STARS.length, Math.max(0, count)) }, (_, index) => index);
}
