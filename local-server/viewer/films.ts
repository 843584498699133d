import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { sampleClips } from '../samples/media/clips.ts';
import type { DrillMedia } from '../drills/samples/sample-drill.ts';
import { sendFile, type Wanted } from '../send-file.ts';
import { storedFile } from '../storage/stored-files.ts';
import { collection, drop, newId, type Store } from '../store.ts';

const FOLDER = join(import.meta.dirname, '../samples/media');

/** A film or document may be opened at an address that soon stops working. */
interface Pass {
  key: string;
  /** A sample film, or the path of a file that somebody has sent. */
  clip?: string;
  path?: string;
  /** Epoch ms. */
  until: number;
}

const passes = collection<Pass>('filmPasses', () => []);

/** The clip that a drill or an upload plays. */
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

/** The address at which a file that somebody has sent may be opened for so many minutes. */
export function lendStored(store: Store, path: string, minutes: number, name = ''): string {
  const key = issuePass(store, minutes, { path });
  return `/lent/${key}/${encodeURIComponent(name || path.slice(path.lastIndexOf('/') + 1))}`;
}

/** The addresses at which a clip may be watched for so many minutes; those it has no file for are left out. */
export function lendFilm(store: Store, clip: string, minutes: number): Record<string, string> {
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
 * Films on the media host: uploads, the library's own below each sport's folder, and lent ones.
 * False when the address is none of them.
 */
export function sendFilm({ path, store, request, response }: Wanted): boolean {
  const [, key, lent] = /^lent\/(\w+)\/([^/]+)$/.exec(path) ?? [];
  const [, clip] =
    /^uploads\/films\/([\w-]+)\/film\.mp4$/.exec(path) ??
    /^viewer\/movies\/\w+\/mp4\/(?:master\/)?([\w-]+)\.mp4$/.exec(path) ??
    [];
  if (!key && !clip) return false;
  const pass = passes(store).find((one) => one.key === key && one.until > Date.now());
  const stored = pass?.path && storedFile(store, pass.path);
  if (stored) sendFile(stored, request, response);
  else if (key && !(pass?.clip && lent.startsWith(pass.clip))) response.writeHead(403).end();
  else sendFile(join(FOLDER, lent ?? `${clip}.mp4`), request, response);
  return true;
}
