import { webAddress } from './files';

/** Bytes. A multiple of three, so that the pieces' base64 texts can be joined. */
const PIECE_SIZE = 3 * 512 * 1024;

/** Copies a file into the phone's cache in pieces, to save memory; resolves to its path. */
export async function writeTempFile(content: Blob, path: string): Promise<string> {
  const { Directory, Filesystem } = await import('@capacitor/filesystem');
  const file = { path, directory: Directory.Cache };
  const { uri } = await Filesystem.writeFile({ ...file, data: '', recursive: true });
  for (let start = 0; start < content.size; start += PIECE_SIZE) {
    const data = await base64Of(content.slice(start, start + PIECE_SIZE));
    await Filesystem.appendFile({ ...file, data });
  }
  return uri;
}

/** Deletes a folder in the phone's cache. */
export async function deleteTempFolder(path: string): Promise<void> {
  const { Directory, Filesystem } = await import('@capacitor/filesystem');
  await Filesystem.rmdir({ path, directory: Directory.Cache, recursive: true });
}

/** Paths on the phone may or may not begin with "file://". */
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
