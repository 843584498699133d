import { webAddress } from './files';

/** A multiple of three, so that the pieces' base64 texts join without a gap. */
const PIECE = 3 * 512 * 1024;

/** Copies a file into the phone's cache piece by piece, which spares its memory; gives its path. */
export async function writeTempFile(content: Blob, path: string): Promise<string> {
  const { Directory, Filesystem } = await import('@capacitor/filesystem');
  const place = { path, directory: Directory.Cache };
  const { uri } = await Filesystem.writeFile({ ...place, data: '', recursive: true });
  for (let start = 0; start < content.size; start += PIECE) {
    const data = await base64Of(content.slice(start, start + PIECE));
    await Filesystem.appendFile({ ...place, data });
  }
  return uri;
}

/** Empties a folder of the phone's cache. */
export async function deleteTempFolder(path: string): Promise<void> {
  const { Directory, Filesystem } = await import('@capacitor/filesystem');
  await Filesystem.rmdir({ path, directory: Directory.Cache, recursive: true });
}

/** Files of the phone go by their paths, with or without "file://". */
const uriOf = (path: string) => (path.startsWith('file://') ? path : `file://${path}`);

export async function deleteDeviceFile(path: string): Promise<void> {
  const { Filesystem } = await import('@capacitor/filesystem');
  await Filesystem.deleteFile({ path: uriOf(path) });
}

export async function readDeviceFile(path: string): Promise<Blob> {
  return (await fetch(webAddress(uriOf(path)))).blob();
}

function base64Of(piece: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result).replace(/^[^,]*,/, ''));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(piece);
  });
}
