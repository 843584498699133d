/**
 * A folder as it is stored; `folderRecord` returns what users receive. Every account also has a
 * personal folder, which has no record.
 */
export interface Folder {
  sessionFolderId: number;
  /**
   * The folder that contains it. Users without access to that one find it elsewhere; see
   * `parentFor`.
   */
  parentSessionFolderId: number;
  folderName: string;
  description: string;
  /** Who made it, and usually owns it; see `ownerOf`. */
  authorId: number;
  /** Path of the icon. */
  icon: string;
  /** Everybody may read it. */
  live: boolean;
  /** Whether its shares also apply to the folders below. */
  shareSubFolders: boolean;
  shares: Share[];
  /** Ids of the groups whose members may view it. */
  groupIds?: number[];
  /**
   * Ids of the users' own folders in which they keep it, by account id; used while they have no
   * access to its parent.
   */
  keptIn?: Record<number, number>;
  /** Name of a special design. */
  bespokeClass?: string;
}

export interface Share {
  userAccountId: number;
  editAccess: boolean;
  contributeAccess: boolean;
  /** Closes the folder, even if a folder above or a group would give access. */
  noAccess?: boolean;
  /** Whether it was closed only because others had no access when the user joined their group. */
  sinceJoining?: boolean;
  /** Older records have `keptIn` here, only for this user. */
  keptIn?: number;
}
