import { InjectionToken } from '@angular/core';
import { Capacitor, CapacitorHttp } from '@capacitor/core';
import { isNativeApp } from './platform';

const FOLDER = 'imgcache';
/** How long a server may stay silent; ms. Without a limit, Android waits for ever. */
const TIMEOUT_MS = 20_000;

/** Pictures from the web, stored as files on the phone. */
export interface PictureFolder {
  /** Returns the address at which the web view can load the stored copy. */
  find(url: string): string | undefined;
  /** Downloads a picture; resolves to the address of the copy. */
  keep(url: string): Promise<string>;
  clear(): Promise<void>;
}

/** Opens the folder. The phone may empty it unless it is persistent. */
type OpenPictureFolder = (
  persistent: boolean,
  headers?: Record<string, string>,
) => Promise<PictureFolder>;

/** Undefined in a browser, which caches pictures itself. */
export const PICTURE_FOLDER = new InjectionToken<OpenPictureFolder | undefined>('picture folder', {
  factory: () => (isNativeApp() ? openPictureFolder : undefined),
});

async function openPictureFolder(
  persistent: boolean,
  headers: Record<string, string> = {},
): Promise<PictureFolder> {
  const { Directory, Filesystem } = await import('@capacitor/filesystem');
  const directory = persistent ? Directory.Data : Directory.Cache;
  const file = { directory, path: FOLDER };
  await Filesystem.mkdir({ ...file, recursive: true }).catch(() => undefined);
  const { uri } = await Filesystem.getUri(file);
  const { files } = await Filesystem.readdir(file);
  const address = (name: string) => `${Capacitor.convertFileSrc(uri)}/${name}`;
  const names = new Map(files.map(({ name }) => [name.split('.')[0], name]));

  return {
    find(url) {
      const name = names.get(keyOf(url));
      return name && address(name);
    },
    async keep(url) {
      const limits = { connectTimeout: TIMEOUT_MS, readTimeout: TIMEOUT_MS };
      const reply = await CapacitorHttp.get({ url, headers, responseType: 'blob', ...limits });
      const type = /^image\/(\w+)/.exec(headerOf(reply.headers, 'content-type'))?.[1];
      if (reply.status !== 200 || !type) throw new Error(`No picture: ${reply.status}`);
      const name = `${keyOf(url)}.${type}`;
      // Use another name until the file is complete, so that half a picture is never shown.
      const path = `${FOLDER}/new-${name}`;
      await Filesystem.writeFile({ path, directory, data: reply.data });
      await Filesystem.rename({ from: path, to: `${FOLDER}/${name}`, directory });
      names.set(keyOf(url), name);
      return address(name);
    },
    async clear() {
      names.clear();
      await Filesystem.rmdir({ ...file, recursive: true });
      await Filesystem.mkdir({ ...file, recursive: true });
    },
  };
}

function headerOf(headers: Record<string, string>, name: string): string {
  return Object.entries(headers).find(([key]) => key.toLowerCase() === name)?.[1] ?? '';
}

/**
 * Returns a 64-bit hash of the address as a file name; long enough that two pictures never share
 * one.
 */
function keyOf(url: string): string {
  let high = 0xdeadbeef;
  let low = 0x41c6ce57;
  for (let index = 0; index < url.length; index++) {
    const code = url.charCodeAt(index);
    high = Math.imul(high ^ code, 2654435761);
    low = Math.imul(low ^ code, 1597334677);
  }
  return [high, low].map((part) => (part >>> 0).toString(16).padStart(8, '0')).join('');
}
