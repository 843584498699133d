/** What a reply holds in place of its content when the server has lost the session. */
const MARKERS = [
  { text: 'ENV-01', error: 'ENV-01' },
  { text: 'pleaseLogin.jsp', error: 'ENV-01' },
  { text: 'Expired Page', error: 'ENV-01' },
  { text: 'Login Failed', error: 'ENV-01', unlessAddressHolds: 'Login' },
  { text: 'requiresAdminAccess.jsp', error: 'requiresAdminAccess' },
] as const;

export type LostSession = 'ENV-01' | 'requiresAdminAccess';

/** Records carry what people wrote, and people may write anything: only other texts are messages. */
const isRecord = (text: string): boolean => /^\s*[[{]/.test(text);

/** The server's answer for somebody who is not signed in. */
export const saysNoRole = (text: string): boolean => !isRecord(text) && text.includes('no role');

/** Tells whether a reply says that nobody is signed in any more, and whether it wants a password. */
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

/** A refused login leads to a page, of which the app needs to know only these words. */
export const refusesLogin = (reply: string): boolean =>
  /userLoginFailed|Login Failed|pleaseLogin/.test(reply) || saysNoRole(reply);

/** Whether a text reply is one that only somebody without a session gets, wherever it came from. */
export const holdsLostSession = (text: string): boolean =>
  !isRecord(text) && MARKERS.some((marker) => text.includes(marker.text));
