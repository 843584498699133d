/** The page of one open folder; without an id it shows the user's root folder. */
export interface FolderPage {
  /** A new key for each opening, even of the same folder. */
  key: number;
  folderId?: number;
}

/**
 * Goes back to the folder if it is already open, otherwise adds it on top. The root folder is
 * always the first page.
 */
export function turnTo(pages: readonly FolderPage[], folderId: number | undefined): FolderPage[] {
  const known = pages.findIndex((page) => page.folderId === folderId);
  if (known >= 0) return pages.slice(0, known + 1);
  return [...(folderId ? pages : []), { key: nextKey(), folderId }];
}

let last = 0;
const nextKey = () => ++last;

/** Returns the folder id from an address; undefined for the root folder. */
export function folderIdIn(text: string | undefined, personalId?: number): number | undefined {
  const id = Number(text);
  return id > 0 && id !== personalId ? id : undefined;
}
