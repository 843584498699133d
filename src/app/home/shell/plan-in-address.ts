/**
 * Reads a sport and a session id out of the part of an address after "#", giving undefined unless
 * the id is a non-zero number.
 */
export interface MailedPlan {
  sport: string;
  sessionId: number;
}

/** Returns the plan in a mailed link: "#sessions/Hockey/x/12345". */
export function planInAddress(address: string): MailedPlan | undefined {
  const [, link] = address.split('#');
  if (!link?.startsWith('sessions/')) return undefined;
  const [, sport = '', , id] = link.split('/');
  const sessionId = Number(id);
  return sessionId ? { sport: decoded(sport), sessionId } : undefined;
}

function decoded(text: string): string {
  try {
    // A malformed escape such as "%E0%" makes decodeURIComponent throw a URIError, so the text is
    // kept as it stands.
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
