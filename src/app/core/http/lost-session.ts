/** What a reply holds in place of its content when the server has lost the session. */
const MARKERS = [
  { text: 'ENV-01', error: 'ENV-01' },
  { text: 'pleaseLogin.jsp', error: 'ENV-01' },
  { text: 'Expired Page', error: 'ENV-01' },
  { text: 'Login Failed', error: 'ENV-01', unlessAddressHolds: 'Login' },
  { text: 'requiresAdminAccess.jsp', error: 'requiresAdminAccess' },
] as const;

export type LostSession = 'ENV-01' | 'requiresAdminAccess';

/** Tells whether a reply says that nobody is signed in any more, and whether it wants a password. */
export function lostSessionIn(body: unknown, address: string | null): LostSession | undefined {
  if (!body) return undefined;
  const text = typeof body === 'string' ? body : String(body);
  const found = MARKERS.find(
    (marker) =>
      text.includes(marker.text) &&
      (!('unlessAddressHolds' in marker) ||
        (!!address && !address.includes(marker.unlessAddressHolds))),
  );
  return found?.error;
}

/**
 * Whether a text reply says that the server did not do what it was asked: actions refuse with a word
 * and an ordinary status. Records are never refusals, whatever people wrote in them.
 */
export function isRefusal(reply: string): boolean {
  const text = reply.trim();
  return /^error/i.test(text) || (!/^[[{]/.test(text) && text.includes('no role'));
}
