import type { Person } from '../core/records/person';
import type { CustomPracticeBean } from '../core/records/custom-practice';
import type { SessionEntityBean } from '../plan/session-plan';

/** A list of folders that was put together on the device. */
export const HUB_CHOOSER = 999;

/** Where this device stores the record of the folder that was last open. */
export const LAST_FOLDER = 'folder';

/** A folder as the main server sends it. */
export interface SessionFolder {
  sessionFolderId: number;
  parentSessionFolderId?: number;
  folderName: string;
  /** Rich text. */
  description?: string;
  /** The owner's account. */
  authorId?: number;
  /** Path of a small picture on the main server. */
  icon?: string;
  /** Public. */
  live?: boolean;
  sharedUsers?: FolderShare[];
  /** Whether what is shared reaches the folders below. */
  shareSubFolders?: boolean;
  /** Somebody else shared it with the user. */
  sharedFolder?: boolean;
  /** Names the look of a specially designed folder. */
  bespokeClass?: string;
  /** Some records bring them along. */
  subFolders?: SessionFolder[];
}

/** Somebody whom a folder is shared with; without either flag they may only look. */
export interface FolderShare {
  userAccount: Person;
  editAccess?: boolean;
  contributeAccess?: boolean;
}

/** What a list adds to a plan. */
interface ListedPlan {
  /** The colleague who shared it; plans of the user's own have none. */
  receivedFrom?: ({ firstName?: string; lastName?: string } & Partial<Person>) | true;
  /** Lent to everybody for a week. */
  freeSession?: boolean;
}

/** Epoch ms, or "dd/MM/yyyy HH:mm:ss.SSS". */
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

/** What is inside one folder; an absent list is an empty one. */
export interface FolderContents {
  folders?: SessionFolder[];
  sessions?: FolderPlan[];
  media?: FolderMedia[];
}

/** Folders have a name, even an empty one. */
export const isFolder = (item: SessionFolder | FolderItem): item is SessionFolder =>
  'folderName' in item;

export const isPlan = (item: SessionFolder | FolderItem): item is FolderPlan =>
  !isFolder(item) && 'sessionEntityId' in item && !!item.sessionEntityId;

/** Tells plans and media apart, whose ids are counted alone. */
export function keyOf(item: FolderItem | undefined): string | undefined {
  if (!item) return undefined;
  return isPlan(item) ? `plan ${item.sessionEntityId}` : `media ${item.customPracticeId}`;
}
