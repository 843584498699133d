/**
 * A folder. Everybody who may see it receives all fields except `shares`. Every account also has a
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
  authorId: number;
  /** Path of the icon. */
  icon: string;
  /** Everybody may read it. */
  live: boolean;
  /** Whether its shares also apply to the folders below. */
  shareSubFolders: boolean;
  shares: Share[];
  /** Ids of the groups it was shared with. People who join one later get access, too. */
  groupIds?: number[];
  /** Name of a special design. */
  bespokeClass?: string;
}

export interface Share {
  userAccountId: number;
  editAccess: boolean;
  contributeAccess: boolean;
  /** Withdraws the access that a folder above would give. */
  noAccess?: boolean;
  /**
   * Id of the user's own folder in which they keep it; used while they have no access to its
   * parent.
   */
  keptIn?: number;
}
