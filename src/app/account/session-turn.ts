import { inTurn } from '../core/device/tabs';

/** A slow network takes its time; requests wait as long for a new session; ms. */
export const PATIENCE = 30_000;

/**
 * The tabs of a browser share one session of the server, and end or renew it in turn: to another tab
 * it would seem lost meanwhile.
 */
export function inSessionTurn<T>(work: () => Promise<T>): Promise<T> {
  return inTurn('kestrova-session', work, PATIENCE);
}
