import { Capacitor, registerPlugin } from '@capacitor/core';
import { documentAddress } from '../http/own-addresses';

interface FileViewerPlugin {
  /** Shows the file over the app. */
  previewFile(file: { url: string }): Promise<void>;
  /** Hands the file to the system's own viewer. */
  openFile(file: { path: string; mimeType: string }): Promise<void>;
}

export const fileViewer = registerPlugin<FileViewerPlugin>('FileViewer');

/** Writes base64 data into the app's data folder, making folders on the way; gives its address. */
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

/** The address under which the web view itself can load a file of the app. */
export function webAddress(uri: string): string {
  return Capacitor.convertFileSrc(uri);
}

/** Hands a file to the user under a name of its own, as the browser's downloads do. */
export function saveFile(content: Blob, name: string): void {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(content);
  link.download = name;
  link.click();
  // The download reads the address a moment later.
  setTimeout(() => URL.revokeObjectURL(link.href), 10_000);
}

/** Opens a file of the web beside the app, which stays where it is. */
export function openAddress(address: string): void {
  const link = document.createElement('a');
  const href = documentAddress(address);
  if (!href) return;
  Object.assign(link, { href, target: '_blank', rel: 'noopener', download: '' });
  link.click();
}
