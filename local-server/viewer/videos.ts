import { existsSync } from 'node:fs';
import { join } from 'node:path';
import type { DrillMedia } from '../drills/samples/sample-drill.ts';
import { sampleClips } from '../samples/media/clips.ts';
import { sendFile, type Wanted } from '../send-file.ts';
import { storedFile } from '../storage/stored-files.ts';
import { collection, drop, newId, type Store } from '../store.ts';

const FOLDER = join(import.meta.dirname, '../samples/media');

/** Allows a video or document to be opened at a temporary address. */
interface Pass {
  key: string;
  /** Name of a sample video; `path` is that of an uploaded file. */
  clip?: string;
  path?: string;
  /** Expires then (epoch ms). */
  until: number;
}

const passes = collection<Pass>('filmPasses', () => []);

/** Returns the sample video of a drill or upload. */
export function clipOf({ externalFilePath = '', fileName = '' }: Partial<DrillMedia>) {
  const name = /^\/uploads\/films\/([^/]+)\//.exec(externalFilePath)?.[1] ?? fileName;
  return sampleClips.find((clip) => clip.name === name);
}

function issuePass(store: Store, minutes: number, to: Pick<Pass, 'clip' | 'path'>): string {
  const now = Date.now();
  drop(passes(store), ({ until }) => until <= now);
  const key = `${newId(store).toString(36)}${crypto.randomUUID().slice(0, 8)}`;
  passes(store).push({ key, ...to, until: now + minutes * 60_000 });
  return key;
}

/** Returns a temporary address for an uploaded file. */
export function lendStored(store: Store, path: string, minutes: number, name = ''): string {
  const key = issuePass(store, minutes, { path });
  return `/lent/${key}/${encodeURIComponent(name || path.slice(path.lastIndexOf('/') + 1))}`;
}

/** Returns temporary addresses for a video, one for each available format. */
export function lendVideo(store: Store, clip: string, minutes: number): Record<string, string> {
  const key = issuePass(store, minutes, { clip });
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
 * Serves videos on the media host: uploads, the library's videos and lent ones. Returns false if
 * the path isn't one of them.
 */
export function sendVideo({ path, store, request, response }: Wanted): boolean {
  const [, key, lent] = /^lent\/(\w+)\/([^/]+)$/.exec(path) ?? [];
  const [, clip] =
    /^uploads\/films\/([\w-]+)\/film\.mp4$/.exec(path) ??
    /^viewer\/movies\/\w+\/mp4\/(?:master\/)?([\w-]+)\.mp4$/.exec(path) ??
    [];
  if (!key && !clip) return false;
  const pass = passes(store).find((one) => one.key === key && one.until > Date.now());
  const stored = pass?.path && storedFile(store, pass.path);
  if (stored) sendFile(stored, request, response);
  else if (key && !(pass?.clip && lent.startsWith(pass.clip) && /^[\w.-]+$/.test(lent)))
    response.writeHead(403).end();
  else sendFile(join(FOLDER, lent ?? `${clip}.mp4`), request, response);
  return true;
}
