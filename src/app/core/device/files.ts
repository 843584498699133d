import { Capacitor, registerPlugin } from '@capacitor/core';
import { documentAddress } from '../http/own-addresses';

/** Opens documents in the system's own viewer. */
interface FileViewerPlugin {
  openDocumentFromUrl(file: { url: string }): Promise<void>;
  openDocumentFromLocalPath(file: { path: string }): Promise<void>;
}

export const fileViewer = registerPlugin<FileViewerPlugin>('FileViewer');

/**
 * Writes base64 data into the app's data folder, and creates missing folders. Resolves to the
 * file's address.
 */
export async function writeAppFile(data: string, path: string): Promise<string> {
  const { Directory, Filesystem } = await import('@capacitor/filesystem');
  const { uri } = await Filesystem.writeFile({
    data,
    path,
    directory: Directory.Data,
    recursive: true,
  });
  return uri;
}

/** Returns the address at which the web view can load one of the app's files. */
export function webAddress(uri: string): string {
  return Capacitor.convertFileSrc(uri);
}

/** Downloads a file to the user's device under the given name. */
export function saveFile(content: Blob, name: string): void {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(content);
  link.download = name;
  link.click();
  // The browser reads the address a moment after the click.
  setTimeout(() => URL.revokeObjectURL(link.href), 10_000);
}

/**
 * Downloads a file from the app's own host, or opens one from another host in a new tab. Returns
 * false if the browser has blocked the tab, as it does some seconds after the user's press.
 */
export function openAddress(address: string): boolean {
  const href = documentAddress(address);
  if (!href) return true;
  if (new URL(href, document.baseURI).origin === location.origin) {
    const link = document.createElement('a');
    Object.assign(link, { href, target: '_blank', rel: 'noopener', download: '' });
    link.click();
    return true;
  }
  // With "noopener", the browser would not report whether the tab has opened.
  const tab = window.open(href, '_blank');
  if (tab) tab.opener = null;
  return !!tab;
}
