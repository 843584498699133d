/** Texts that a reply contains when the server has lost the session. */
const MARKERS = [
  { text: 'ENV-01', error: 'ENV-01' },
  { text: 'pleaseLogin.jsp', error: 'ENV-01' },
  { text: 'Expired Page', error: 'ENV-01' },
  { text: 'Login Failed', error: 'ENV-01', unlessAddressHolds: 'Login' },
  { text: 'requiresAdminAccess.jsp', error: 'requiresAdminAccess' },
] as const;

export type LostSession = 'ENV-01' | 'requiresAdminAccess';

/**
 * Records contain users' words, which may say anything, so only other texts can be messages of the
 * server.
 */
const isRecord = (text: string): boolean => /^\s*[[{]/.test(text);

/** Whether the server says that the user is not signed in. */
export const saysNoRole = (text: string): boolean => !isRecord(text) && text.includes('no role');

/**
 * Returns the error for a reply that says that the session is lost, or that a password is needed.
 */
export function lostSessionIn(body: unknown, address: string | null): LostSession | undefined {
  if (!body) return undefined;
  const text = String(body);
  if (isRecord(text)) return undefined;
  const found = MARKERS.find(
    (marker) =>
      text.includes(marker.text) &&
      (!('unlessAddressHolds' in marker) ||
        (!!address && !address.includes(marker.unlessAddressHolds))),
  );
  return found?.error;
}

/** Whether a login was refused. The server then returns a page with one of these texts. */
export const refusesLogin = (reply: string): boolean =>
  /userLoginFailed|Login Failed|pleaseLogin/.test(reply) || saysNoRole(reply);

/** Whether a text reply says that the session is lost, whatever its address. */
export const holdsLostSession = (text: string): boolean =>
  !isRecord(text) && MARKERS.some((marker) => text.includes(marker.text));
