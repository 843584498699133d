import { type FolderItem, isPlan } from './session-folder';

/** What the grid of a folder leaves out. */
export interface FolderFilter {
  showMedia: boolean;
  showFolders: boolean;
  /** The user's own plans. */
  showFiles: boolean;
  /** Plans that colleagues have sent. */
  showReceived: boolean;
  showPublic: boolean;
  showPrivate: boolean;
  /** Ids of the sports that are hidden. */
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

/** How many kinds and sports are hidden. */
export function filterCount({ excludeArray, ...flags }: FolderFilter): number {
  return excludeArray.length + Object.values(flags).filter((isShown) => !isShown).length;
}

/** Whether a kind is hidden; sports are not counted here. */
export function hidesKinds({ excludeArray: _sports, ...flags }: FolderFilter): boolean {
  return Object.values(flags).includes(false);
}

export function isHidden(item: FolderItem, filter: FolderFilter): boolean {
  if (item.sportCodeId && filter.excludeArray.includes(Number(item.sportCodeId))) return true;
  if (isPlan(item)) return item.receivedFrom ? !filter.showReceived : !filter.showFiles;
  return !filter.showMedia || (item.privateContent ? !filter.showPrivate : !filter.showPublic);
}
