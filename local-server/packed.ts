import type { IncomingMessage } from 'node:http';
import { brotliCompressSync, constants } from 'node:zlib';

const TEXT = /^(text|application)\/(?!pdf|octet-stream)|svg/;
/** Smaller ones travel in one piece anyway. */
const WORTH = 1000;

export const isWorthPacking = (type: string, size: number): boolean =>
  size > WORTH && TEXT.test(type);

export const takesPacked = ({ headers }: IncomingMessage): boolean =>
  /\bbr\b/.test(String(headers['accept-encoding']));

/** Quickly, for who waits. */
export function pack(body: string | Buffer, quality = 4): Buffer {
  return brotliCompressSync(body, { params: { [constants.BROTLI_PARAM_QUALITY]: quality } });
}

/** A reply as it is sent to this browser, with the headers that tell how. */
export function packedFor(
  request: IncomingMessage,
  type: string,
  body: string | Buffer,
): { body: string | Buffer; headers: Record<string, string> } {
  if (!takesPacked(request) || !isWorthPacking(type, body.length)) return { body, headers: {} };
  return { body: pack(body), headers: { 'content-encoding': 'br', vary: 'accept-encoding' } };
}
