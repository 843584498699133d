import type { IncomingMessage } from 'node:http';
import { brotliCompressSync, constants } from 'node:zlib';

const TEXT = /^(text|application)\/(?!pdf|octet-stream)|svg/;
/** In bytes; smaller replies fit into one packet anyway. */
const WORTH = 1000;

export const isWorthPacking = (type: string, size: number): boolean =>
  size > WORTH && TEXT.test(type);

export const takesPacked = ({ headers }: IncomingMessage): boolean =>
  /\bbr\b/.test(String(headers['accept-encoding']));

/** Compresses a reply, at a low quality that keeps the user from waiting. */
export function pack(body: string | Buffer): Buffer {
  return brotliCompressSync(body, { params: { [constants.BROTLI_PARAM_QUALITY]: 4 } });
}

/** Compresses a reply if the browser supports it, and returns the headers for that. */
export function packedFor(
  request: IncomingMessage,
  type: string,
  body: string | Buffer,
): { body: string | Buffer; headers: Record<string, string> } {
  if (!takesPacked(request) || !isWorthPacking(type, body.length)) return { body, headers: {} };
  return { body: pack(body), headers: { 'content-encoding': 'br', vary: 'accept-encoding' } };
}
