/** A row of more dots would not fit on a phone. */
export const MOST_DOTS = 20;

/** Duration of a move by an arrow button, in ms. */
export const MOVE_MS = 500;

/**
 * Returns the scroll positions at which a row of cards can stop: each card in front, as far as the
 * row scrolls. `starts` are the cards' distances from the first one, `room` is the maximum scroll
 * position.
 */
export function stopsOf(starts: readonly number[], room: number): number[] {
  return [...new Set(starts.map((start) => Math.round(Math.min(start, Math.max(0, room)))))];
}

/** Returns the index of the stop nearest to a scroll position. */
export function nearestStop(stops: readonly number[], position: number): number {
  const distances = stops.map((stop) => Math.abs(stop - position));
  return Math.max(0, distances.indexOf(Math.min(...distances)));
}
