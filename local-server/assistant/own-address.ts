import type { IncomingMessage } from 'node:http';
import { originOf } from '../address.ts';

/**
 * Returns the assistant's origin: this server, addressed by IP in place of "localhost". To a
 * browser that is another site, so it sends no cookies and asks for permission first (CORS).
 */
export function assistantOrigin(request: IncomingMessage): string {
  const { headers, socket } = request;
  const [, port] = /^localhost(:\d+)?$/.exec(headers.host ?? '') ?? [];
  if (!port) return originOf(request);
  const number = (socket.localAddress ?? '127.0.0.1').replace('::ffff:', '');
  return `http://${number.includes(':') ? `[${number}]` : number}${port}`;
}

/** Headers that allow pages of any origin to send JSON. */
export const OPEN_TO_ALL = {
  'access-control-allow-origin': '*',
  'access-control-allow-headers': 'content-type',
  'access-control-allow-methods': 'POST',
  'access-control-max-age': '600',
};
