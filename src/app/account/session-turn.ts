import { inTurn } from '../core/device/tabs';

/** Timeout in ms for slow networks. Requests wait as long for a new session. */
export const PATIENCE = 30_000;

/**
 * Runs `work` while no other tab ends or renews the session. All tabs share one session, and
 * another tab would take it for lost meanwhile.
 */
export function inSessionTurn<T>(work: () => Promise<T>): Promise<T> {
  return inTurn('kestrova-session', work, PATIENCE);
}
