import type { CustomPracticeBean } from '../core/records/custom-practice';
import type { Person } from '../core/records/person';
import type { SessionEntityBean } from '../plan/session-plan';
import { isWebVideo } from '../ui/sketch-picture';

/** Id of a list of folders that the app itself creates for the home page. */
export const HUB_CHOOSER = 999;

/** Storage key for the record of the folder that was opened last. */
export const LAST_FOLDER = 'folder';

/** A folder as the main server sends it. */
export interface SessionFolder {
  sessionFolderId: number;
  parentSessionFolderId?: number;
  folderName: string;
  /** May contain HTML. */
  description?: string;
  /** Account id of the owner. */
  authorId?: number;
  /** Account id of who made the folder, if it belongs to somebody else for now. */
  madeBy?: number;
  /** Path of an icon on the main server. */
  icon?: string;
  /** Whether the folder is public. */
  live?: boolean;
  sharedUsers?: FolderShare[];
  /** Whether subfolders are shared, too. */
  shareSubFolders?: boolean;
  /** Whether another user has shared this folder with the user. */
  sharedFolder?: boolean;
  /** Names the design of a special folder, such as "webinars". */
  bespokeClass?: string;
  /** Only in the app's own list of groups (`HUB_CHOOSER`). */
  subFolders?: SessionFolder[];
}

/** A person with whom a folder is shared. Without either flag they may only view it. */
export interface FolderShare {
  userAccount: Person;
  editAccess?: boolean;
  contributeAccess?: boolean;
}

/** Fields of a plan that only lists contain. */
interface ListedPlan {
  /** The colleague who shared the plan; undefined for the user's own plans. */
  receivedFrom?: ({ firstName?: string; lastName?: string } & Partial<Person>) | true;
  /** Whether this is the library's free plan of the week. */
  freeSession?: boolean;
}

/** Either epoch ms or "dd/MM/yyyy HH:mm:ss.SSS". */
type ServerDate = number | string;

export type FolderPlan = Partial<Omit<SessionEntityBean, 'modified'>> &
  Pick<SessionEntityBean, 'sessionEntityId'> &
  ListedPlan & { modifiedTime?: ServerDate; modified?: ServerDate | boolean; created?: ServerDate };

export type FolderMedia = Partial<CustomPracticeBean> &
  Pick<CustomPracticeBean, 'customPracticeId'> & {
    modifiedTime?: ServerDate;
    created?: ServerDate;
  };

export type FolderItem = FolderPlan | FolderMedia;

/** The contents of one folder. The server may leave out empty lists. */
export interface FolderContents {
  folders?: SessionFolder[];
  sessions?: FolderPlan[];
  media?: FolderMedia[];
}

/** Only folders have this field, even if their name is empty. */
export const isFolder = (item: SessionFolder | FolderItem): item is SessionFolder =>
  'folderName' in item;

export const isPlan = (item: SessionFolder | FolderItem): item is FolderPlan =>
  !isFolder(item) && 'sessionEntityId' in item && !!item.sessionEntityId;

/** Returns the name of a folder, or the title of an item. */
export const titleOf = (item: SessionFolder | FolderItem): string | undefined =>
  isFolder(item) ? item.folderName : item.title;

/** Returns the kind of item in the user's words. */
export function kindOf(item: SessionFolder | FolderItem): string {
  if (isFolder(item)) return 'Folder';
  // Uploaded documents are stored like plans.
  if (isPlan(item)) return item.fileType || item.resourceLocation ? 'Document' : 'Plan';
  if (item.customType === 'CHLK') return 'Drawing';
  if (item.customType === 'ANIM') return 'Animation';
  const isVideo = item.customType === 'UVID' || item.mimeType?.includes('video');
  return isVideo || isWebVideo(item) ? 'Video' : 'Picture';
}

/**
 * Returns a unique key. Ids alone are not unique, because a plan and another item can have the same
 * one.
 */
export function keyOf(item: FolderItem | undefined): string | undefined {
  if (!item) return undefined;
  return isPlan(item) ? `plan ${item.sessionEntityId}` : `media ${item.customPracticeId}`;
}
