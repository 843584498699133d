/** One folder on the way down the tree; without an id it is the user's own root. */
export interface FolderPage {
  /** Tells a page that was left and opened again from its former self. */
  key: number;
  folderId?: number;
}

/** Goes back to the folder where it lies on the way already, else puts it on top. Nothing lies below the root. */
export function turnTo(pages: readonly FolderPage[], folderId: number | undefined): FolderPage[] {
  const known = pages.findIndex((page) => page.folderId === folderId);
  if (known >= 0) return pages.slice(0, known + 1);
  return [...(folderId ? pages : []), { key: nextKey(), folderId }];
}

let last = 0;
const nextKey = () => ++last;

/** The id that an address names; none for the root. */
export function folderIdIn(text: string | undefined, personalId?: number): number | undefined {
  const id = Number(text);
  return id > 0 && id !== personalId ? id : undefined;
}
