import { existsSync, readdirSync, readFileSync, renameSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { damaged, type Lists } from './records-file.ts';
import { pictureFiles, storePicture } from './storage/picture-files.ts';
import type { FilesFolder } from './storage/stored-files.ts';

interface Drawing {
  authorId: number;
  key: string;
  /** A PNG in Base64. */
  picture?: string;
}

interface Page {
  /** As in the record of the plan. */
  directory: string;
  image: string;
}

interface OldLists {
  folders?: { shareSubFolders: boolean; shares: object[] }[];
  sketches?: Drawing[];
  shownSketches?: Drawing[];
  begunAnimations?: Drawing[];
  plans?: { directory?: string }[];
  planPages?: Page[];
  portraits?: { place: string; image: string }[];
  groupPictures?: { name: string; image: string }[];
}

/**
 * Returns the records that an earlier version of this server kept as JSON, if there are any. That
 * version kept pictures in the records and the sample library beside them.
 */
export function readOldRecords(path: string, store: FilesFolder): Lists {
  if (!existsSync(path)) return new Map();
  const text = readFileSync(path, 'utf8');
  const records = parse(path, text);
  if (existsSync(`${path}.files`)) {
    renameSync(`${path}.files`, store.filesFolder);
    dropDeletedUploads(store, text);
  }
  const { planPages = [], portraits = [], groupPictures = [], ...lists } = records;
  const isDeleted = (page: Page) =>
    !lists.plans?.some(({ directory }) => directory === page.directory);
  for (const page of planPages)
    if (!isDeleted(page)) storePicture(store, pictureFiles.page(page.directory), page.image);
  for (const { place, image } of portraits)
    storePicture(store, pictureFiles.portrait(`${place}-120.jpg`), image);
  for (const { name, image } of groupPictures) storePicture(store, pictureFiles.group(name), image);
  for (const name of ['sketches', 'shownSketches', 'begunAnimations'] as const) {
    for (const drawing of lists[name] ?? []) {
      if (!drawing.picture) continue;
      const file = pictureFiles.drawing(drawing);
      storePicture(store, file, drawing.picture);
      drawing.picture = file;
    }
  }
  // That version ignored this flag in folders that weren't shared, so nobody has chosen its value.
  for (const folder of lists.folders ?? []) folder.shareSubFolders ||= !folder.shares.length;
  for (const name of ['drills', 'drillCategories', 'sports', 'warmUps']) delete lists[name];
  return new Map(Object.entries(lists));
}

/** Deletes uploads that no record names. That version kept the documents of deleted plans. */
function dropDeletedUploads({ filesFolder }: FilesFolder, records: string): void {
  const users = join(filesFolder, 'upload/users');
  for (const user of existsSync(users) ? readdirSync(users) : []) {
    for (const upload of readdirSync(join(users, user))) {
      const isNamed = records.includes(`upload/users/${user}/${upload}/`);
      if (!isNamed) rmSync(join(users, user, upload), { recursive: true });
    }
  }
}

function parse(path: string, text: string): OldLists & Record<string, object[]> {
  try {
    return JSON.parse(text);
  } catch (cause) {
    throw damaged(path, cause);
  }
}
