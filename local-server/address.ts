import type { IncomingMessage } from 'node:http';

/** A requested address, split into the parts that the server needs. */
export interface Address {
  /** Without leading slashes and session part; decoded unless its escapes are malformed. */
  path: string;
  sessionId: string | undefined;
  query: URLSearchParams;
}

/**
 * Reads an address as the app writes it: with double slashes after the host, ";jsessionid=ID"
 * before the query, a query that is empty or begins with "&", a second "?" in place of "&", and
 * malformed percent escapes.
 */
export function readAddress(address: string): Address {
  const cut = address.indexOf('?');
  const rawPath = cut < 0 ? address : address.slice(0, cut);
  const rawQuery = cut < 0 ? '' : address.slice(cut + 1).replaceAll('?', '&');
  const [path, session] = rawPath.split(';jsessionid=');
  return {
    path: decode(path)
      .replace(/\/{2,}/g, '/')
      .replace(/^\//, ''),
    sessionId: session || undefined,
    query: new URLSearchParams(rawQuery),
  };
}

/**
 * Returns the origin that the browser asked for. A proxy in front of this server may speak https.
 */
export const originOf = ({ headers }: IncomingMessage): string =>
  `${headers['x-forwarded-proto'] === 'https' ? 'https' : 'http'}://${headers.host}`;

function decode(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch {
    return path;
  }
}
