import { withTabLock } from '../core/device/tabs';
import { SESSION_TIMEOUT_MS } from '../core/http/timeout';

/**
 * Runs `work` while no other tab ends or renews the session. All tabs share one session, and
 * another tab would take it for lost meanwhile.
 */
export function withSessionLock<T>(work: () => Promise<T>): Promise<T> {
  return withTabLock('kestrova-session', work, SESSION_TIMEOUT_MS);
}
