/** The parts of a requested address that the server goes by. */
export interface Address {
  /** Without leading slashes and session part, decoded where its escapes allow. */
  path: string;
  sessionId: string | undefined;
  query: URLSearchParams;
}

/**
 * Reads addresses the way the app writes them: doubled slashes after the host, ";jsessionid=ID"
 * before the query, a query that begins with "&" or is empty, a second "?" in place of "&", and
 * broken percent escapes.
 */
export function readAddress(address: string): Address {
  const cut = address.indexOf('?');
  const rawPath = cut < 0 ? address : address.slice(0, cut);
  const rawQuery = cut < 0 ? '' : address.slice(cut + 1).replaceAll('?', '&');
  const [place, session] = rawPath.split(';jsessionid=');
  return {
    path: decode(place)
      .replace(/\/{2,}/g, '/')
      .replace(/^\//, ''),
    sessionId: session || undefined,
    query: new URLSearchParams(rawQuery),
  };
}

function decode(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch {
    return path;
  }
}
