/** A folder. Personal ones are no records: every account has one. */
export interface Folder {
  sessionFolderId: number;
  /** Where it stands, for everybody. */
  parentSessionFolderId: number;
  folderName: string;
  description: string;
  authorId: number;
  /** Path of a small picture. */
  icon: string;
  /** Everybody may read it. */
  live: boolean;
  /** What is shared here reaches the folders below, too. */
  shareSubFolders: boolean;
  shares: Share[];
  /** Names the look of a specially designed folder. */
  bespokeClass?: string;
}

export interface Share {
  userAccountId: number;
  editAccess: boolean;
  contributeAccess: boolean;
  /** Ends here what the folders above would give. */
  noAccess?: boolean;
  /** The own folder in which this person keeps it, while they have no part in the one above it. */
  keptIn?: number;
}
