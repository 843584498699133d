import { createReadStream, existsSync, statSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { extname, join } from 'node:path';
import { sampleClips } from '../samples/media/clips.ts';
import type { DrillMedia } from '../drills/samples/sample-drill.ts';
import { collection, newId, type Store } from '../store.ts';

const FOLDER = join(import.meta.dirname, '../samples/media');
const TYPES: Record<string, string> = {
  '.mp4': 'video/mp4',
  '.m4s': 'video/mp4',
  '.webm': 'video/webm',
  '.m3u8': 'application/vnd.apple.mpegurl',
};

/** A film may be watched at an address that soon stops working. */
interface Pass {
  key: string;
  clip: string;
  /** Epoch ms. */
  until: number;
}

const passes = collection<Pass>('filmPasses', () => []);

/** The clip that a drill or an upload plays. */
export function clipOf({ externalFilePath = '', fileName = '' }: Partial<DrillMedia>) {
  const name = /^\/uploads\/films\/([^/]+)\//.exec(externalFilePath)?.[1] ?? fileName;
  return sampleClips.find((clip) => clip.name === name);
}

/** The addresses at which a clip may be watched for so many minutes; those it has no file for are left out. */
export function lendFilm(store: Store, clip: string, minutes: number): Record<string, string> {
  const now = Date.now();
  const list = passes(store);
  list.splice(0, list.length, ...list.filter(({ until }) => until > now));
  const key = `${newId(store).toString(36)}${crypto.randomUUID().slice(0, 8)}`;
  list.push({ key, clip, until: now + minutes * 60_000 });
  const kinds = {
    expiringUrl: '.mp4',
    mp4ExpiringUrl: '.mp4',
    mp4HdExpiringUrl: '.mp4',
    m3u8ExpiringUrl: '.m3u8',
    webmExpiringUrl: '.webm',
  };
  return Object.fromEntries(
    Object.entries(kinds)
      .filter(([, ending]) => existsSync(join(FOLDER, clip + ending)))
      .map(([name, ending]) => [name, `/lent/${key}/${clip}${ending}`]),
  );
}

/**
 * Films on the media host: uploads, the library's own below each sport's folder, and lent ones.
 * False when the address is none of them.
 */
export function sendFilm(
  path: string,
  store: Store,
  request: IncomingMessage,
  response: ServerResponse,
): boolean {
  const [, key, lent] = /^lent\/(\w+)\/([\w-]+\.\w+)$/.exec(path) ?? [];
  const [, clip] =
    /^uploads\/films\/([\w-]+)\/film\.mp4$/.exec(path) ??
    /^viewer\/movies\/\w+\/mp4\/(?:master\/)?([\w-]+)\.mp4$/.exec(path) ??
    [];
  if (!key && !clip) return false;
  const pass = passes(store).find((one) => one.key === key && one.until > Date.now());
  if (key && !(pass && lent.startsWith(pass.clip))) response.writeHead(403).end();
  else sendFile(join(FOLDER, lent ?? `${clip}.mp4`), request, response);
  return true;
}

/** Players jump about in a film by asking for parts of it. */
function sendFile(file: string, request: IncomingMessage, response: ServerResponse): void {
  if (!existsSync(file)) {
    response.writeHead(404).end();
    return;
  }
  const { size } = statSync(file);
  const [, from = '', to = ''] = /^bytes=(\d*)-(\d*)$/.exec(request.headers.range ?? '') ?? [];
  const isPart = !!(from || to);
  const start = from ? Number(from) : to ? Math.max(0, size - Number(to)) : 0;
  const end = from && to ? Math.min(Number(to), size - 1) : size - 1;
  if (start > end) {
    response.writeHead(416, { 'content-range': `bytes */${size}` }).end();
    return;
  }
  response.writeHead(isPart ? 206 : 200, {
    'content-type': TYPES[extname(file)],
    'content-length': end - start + 1,
    'accept-ranges': 'bytes',
    ...(isPart && { 'content-range': `bytes ${start}-${end}/${size}` }),
  });
  if (request.method === 'HEAD') response.end();
  else createReadStream(file, { start, end }).pipe(response);
}
