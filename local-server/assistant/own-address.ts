import type { IncomingMessage } from 'node:http';

/**
 * The assistant's own origin: this very server under the number of its loopback address. To browsers that
 * is another host, to which they bring no cookies, and which they ask for leave first.
 */
export function assistantOrigin({ headers, socket }: IncomingMessage): string {
  const host = headers.host ?? '';
  const [, port] = /^localhost(:\d+)?$/.exec(host) ?? [];
  if (!port) return `http://${host}`;
  const number = (socket.localAddress ?? '127.0.0.1').replace('::ffff:', '');
  return `http://${number.includes(':') ? `[${number}]` : number}${port}`;
}

/** What lets pages of other origins ask, and send JSON. */
export const OPEN_TO_ALL = {
  'access-control-allow-origin': '*',
  'access-control-allow-headers': 'content-type',
  'access-control-allow-methods': 'POST',
  'access-control-max-age': '600',
};
