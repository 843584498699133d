import { closeSync, createReadStream, existsSync, openSync, readSync, statSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { extname } from 'node:path';
import { pipeline } from 'node:stream';
import type { Store } from './store.ts';

const TYPES: Record<string, string> = {
  '.mp4': 'video/mp4',
  // Phones record this format. Browsers only play it if it is labelled as MP4.
  '.mov': 'video/mp4',
  '.m4v': 'video/mp4',
  '.m4s': 'video/mp4',
  '.webm': 'video/webm',
  '.m3u8': 'application/vnd.apple.mpegurl',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.png': 'image/png',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.heic': 'image/heic',
  '.svg': 'image/svg+xml',
  '.pdf': 'application/pdf',
};

/** A requested file. Each section checks whether it is one of its own. */
export interface Wanted {
  path: string;
  store: Store;
  request: IncomingMessage;
  response: ServerResponse;
}

/**
 * First bytes of common formats, for files without a known extension, such as "photo" or
 * "photo.jfif".
 */
const SIGNS: [RegExp, type: string][] = [
  [/^\xff\xd8/, 'image/jpeg'],
  [/^\x89PNG/, 'image/png'],
  [/^GIF8/, 'image/gif'],
  [/^RIFF.{4}WEBP/s, 'image/webp'],
  [/^.{4}ftyphei/s, 'image/heic'],
  [/^.{4}ftypavif/s, 'image/avif'],
  [/^.{4}ftyp/s, 'video/mp4'],
  [/^\x1aE\xdf\xa3/, 'video/webm'],
];

/** Returns the content type, by the file's extension or else by its content. */
export function typeOf(file: string): string {
  const named = TYPES[extname(file).toLowerCase()];
  if (named) return named;
  const opened = openSync(file, 'r');
  const head = Buffer.alloc(12);
  readSync(opened, head);
  closeSync(opened);
  const text = head.toString('latin1');
  return SIGNS.find(([sign]) => sign.test(text))?.[1] ?? 'application/octet-stream';
}

/** Sends a file, or the requested part of it, so that players can jump within a video. */
export function sendFile(
  file: string,
  request: IncomingMessage,
  response: ServerResponse,
  headers: Record<string, string> = {},
): void {
  if (!existsSync(file)) {
    response.writeHead(404).end();
    return;
  }
  const { size } = statSync(file);
  const [, from = '', to = ''] = /^bytes=(\d*)-(\d*)$/.exec(request.headers.range ?? '') ?? [];
  const isPart = !!(from || to);
  const start = from ? Number(from) : to ? Math.max(0, size - Number(to)) : 0;
  const end = from && to ? Math.min(Number(to), size - 1) : size - 1;
  if (isPart && start > end) {
    response.writeHead(416, { 'content-range': `bytes */${size}` }).end();
    return;
  }
  response.writeHead(isPart ? 206 : 200, {
    'content-type': typeOf(file),
    'content-length': end - start + 1,
    'accept-ranges': 'bytes',
    ...(isPart && { 'content-range': `bytes ${start}-${end}/${size}` }),
    ...headers,
  });
  if (request.method === 'HEAD') response.end();
  // Ignore errors: the client has disconnected, or the file was deleted.
  else pipeline(createReadStream(file, { start, end }), response, () => undefined);
}
