/** Milliseconds that a move by an arrow takes. */
export const MOVE_MS = 500;

/**
 * The places at which a row of cards can stand: each card in front, as long as there is something
 * left to scroll. `starts` are the cards' distances from the first one, `room` is the longest way.
 */
export function stopsOf(starts: readonly number[], room: number): number[] {
  return [...new Set(starts.map((start) => Math.round(Math.min(start, Math.max(0, room)))))];
}

/** The stop that a scroll position belongs to. */
export function nearestStop(stops: readonly number[], position: number): number {
  const distances = stops.map((stop) => Math.abs(stop - position));
  return Math.max(0, distances.indexOf(Math.min(...distances)));
}
