import { randomUUID } from 'node:crypto';
import { copyFileSync, existsSync, mkdirSync, rmSync } from 'node:fs';
import { dirname, join } from 'node:path';

/** The part of the store that files need. */
export interface FilesFolder {
  readonly filesFolder: string;
}

/** Allowed paths, such as "/upload/users/7/k3f/photo.png". They can't lead out of the folder. */
const UPLOAD_PATH = /^\/upload\/(?:groups|plans|users\/\d+)\/[\w-]+\/(?!\.)[\w.-]+$/;

/** Returns a file's path on the disk, or undefined if its path in the storage isn't allowed. */
function filePathOf(store: FilesFolder, path: string): string | undefined {
  const clean = `/${path.replace(/^\/+/, '')}`;
  return UPLOAD_PATH.test(clean) ? join(store.filesFolder, clean) : undefined;
}

/** PDFs of the library, which are part of the samples. */
const LIBRARY = /^\/?upload\/users\/\d+\/library\/([\w-]+\.pdf)$/;

export function storedFile(store: FilesFolder, path: string): string | undefined {
  const [, document] = LIBRARY.exec(path) ?? [];
  const filePath = document
    ? join(import.meta.dirname, '../samples/media', document)
    : filePathOf(store, path);
  return filePath && existsSync(filePath) ? filePath : undefined;
}

/** Returns the path on the disk for a new file, and creates its folder. */
export function newFilePath(store: FilesFolder, path: string): string | undefined {
  const filePath = filePathOf(store, path);
  if (filePath) mkdirSync(dirname(filePath), { recursive: true });
  return filePath;
}

const UNFINISHED = 'arriving';

/** Returns a path on the disk for an upload that is not complete yet. */
export function unfinishedPath(store: FilesFolder): string {
  const folder = join(store.filesFolder, UNFINISHED);
  mkdirSync(folder, { recursive: true });
  return join(folder, randomUUID());
}

/** Deletes uploads that were interrupted by the end of the server. */
export const dropInterrupted = (store: FilesFolder): void =>
  rmSync(join(store.filesFolder, UNFINISHED), { recursive: true, force: true });

export function copyStored(store: FilesFolder, from: string, to: string): void {
  const original = storedFile(store, from);
  const copy = original && newFilePath(store, to);
  if (copy) copyFileSync(original, copy);
}

/** Deletes a file and its folder, which contains nothing else. */
export function removeStored(store: FilesFolder, path: string): void {
  const filePath = filePathOf(store, path);
  if (filePath) rmSync(dirname(filePath), { recursive: true, force: true });
}
