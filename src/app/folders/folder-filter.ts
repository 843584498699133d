import { type FolderItem, isPlan } from './session-folder';

/** What a folder's grid shows. */
export interface FolderFilter {
  showMedia: boolean;
  showFolders: boolean;
  /** Whether to show the user's own plans. */
  showFiles: boolean;
  /** Whether to show plans received from colleagues. */
  showReceived: boolean;
  showPublic: boolean;
  showPrivate: boolean;
  /** Ids of hidden sports. */
  excludeArray: number[];
}

export const NO_FILTER: FolderFilter = {
  showMedia: true,
  showFolders: true,
  showFiles: true,
  showReceived: true,
  showPublic: true,
  showPrivate: true,
  excludeArray: [],
};

/** Returns the number of hidden kinds and sports. */
export function filterCount({ excludeArray, ...flags }: FolderFilter): number {
  return excludeArray.length + Object.values(flags).filter((isShown) => !isShown).length;
}

/** Returns whether any kind of item is hidden. Hidden sports don't count. */
export function hidesKinds({ excludeArray: _sports, ...flags }: FolderFilter): boolean {
  return Object.values(flags).includes(false);
}

export function isHidden(item: FolderItem, filter: FolderFilter): boolean {
  if (item.sportCodeId && filter.excludeArray.includes(Number(item.sportCodeId))) return true;
  if (isPlan(item)) return item.receivedFrom ? !filter.showReceived : !filter.showFiles;
  return !filter.showMedia || (item.privateContent ? !filter.showPrivate : !filter.showPublic);
}
