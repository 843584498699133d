import { copyFileSync, existsSync, mkdirSync, rmSync } from 'node:fs';
import { dirname, join } from 'node:path';
import type { Store } from '../store.ts';

/** "/upload/users/7/k3f/photo.png": letters, digits and a few signs, and nothing that leads elsewhere. */
const PLACE = /^\/upload\/users\/\d+\/\w+\/(?!\.)[\w.-]+$/;

/** Where the file that was registered under that path lies on the disk; nothing for other paths. */
function placeOf(store: Store, path: string): string | undefined {
  const clean = `/${path.replace(/^\/+/, '')}`;
  return PLACE.test(clean) ? join(store.filesFolder, clean) : undefined;
}

/** The library's own documents, which come with the samples. */
const LIBRARY = /^\/?upload\/users\/\d+\/library\/([\w-]+\.pdf)$/;

export function storedFile(store: Store, path: string): string | undefined {
  const [, document] = LIBRARY.exec(path) ?? [];
  const place = document
    ? join(import.meta.dirname, '../samples/media', document)
    : placeOf(store, path);
  return place && existsSync(place) ? place : undefined;
}

/** The place for a new file, its folder made. */
export function newPlace(store: Store, path: string): string | undefined {
  const place = placeOf(store, path);
  if (place) mkdirSync(dirname(place), { recursive: true });
  return place;
}

export function copyStored(store: Store, from: string, to: string): void {
  const original = storedFile(store, from);
  const copy = original && newPlace(store, to);
  if (copy) copyFileSync(original, copy);
}

/** Removes a file with its folder, which holds nothing else. */
export function removeStored(store: Store, path: string): void {
  const place = placeOf(store, path);
  if (place) rmSync(dirname(place), { recursive: true, force: true });
}
