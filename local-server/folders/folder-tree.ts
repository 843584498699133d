import { type Account, accountById, accounts, personRecord } from '../samples/accounts.ts';
import { collection, type Store } from '../store.ts';
import { sampleFolders, samplePlacements } from './samples.ts';

/** A folder as its owner keeps it. Personal folders are no records: every account has one. */
export interface Folder {
  sessionFolderId: number;
  /** In the owner's own tree. */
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
}

/** Where somebody has put a folder that belongs to another. */
export interface Placement {
  userAccountId: number;
  sessionFolderId: number;
  parentSessionFolderId: number;
}

/** What somebody may do in a folder, from all to reading. */
export type Access = 'owner' | 'edit' | 'contribute' | 'view';

export const folders = collection<Folder>('folders', sampleFolders, 'authorId');
export const placements = collection<Placement>(
  'folderPlacements',
  samplePlacements,
  'userAccountId',
);

export function folderById(store: Store, id: number): Folder | undefined {
  return folders(store).find(({ sessionFolderId }) => sessionFolderId === id);
}

const idOf = ({ user }: Account) => user.userAccountId;
const homeOf = ({ user }: Account) => Number(user['psfId']);
const shareOf = (folder: Folder, account: Account) =>
  folder.shares.find(({ userAccountId }) => userAccountId === idOf(account));

/** Whether the folder is part of somebody's own tree: as its owner, or because it was shared. */
export function isMember(folder: Folder, account: Account): boolean {
  return folder.authorId === idOf(account) || !!shareOf(folder, account);
}

/** Nothing for a folder that this person must not see. */
export function accessTo(store: Store, id: number, account: Account): Access | undefined {
  if (id === homeOf(account)) return 'owner';
  const folder = folderById(store, id);
  if (!folder) return undefined;
  if (folder.authorId === idOf(account)) return 'owner';
  const share = shareOf(folder, account);
  if (share) return share.editAccess ? 'edit' : share.contributeAccess ? 'contribute' : 'view';
  if (isOfGroup(store, folder, account)) return 'contribute';
  return folder.live ? 'view' : undefined;
}

/** The members of a group share its folder and all below. */
function isOfGroup(store: Store, folder: Folder, account: Account): boolean {
  const { sessionFolderId, parentSessionFolderId } = folder;
  if (account.groups.some((group) => group.sessionFolderId === sessionFolderId)) return true;
  const parent = folderById(store, parentSessionFolderId);
  return !!parent && isOfGroup(store, parent, account);
}

export const mayAdd = (access: Access | undefined) => !!access && access !== 'view';
export const mayChange = (access: Access | undefined) => access === 'owner' || access === 'edit';

/** Whether somebody may put things into the folder of that id. */
export function mayAddTo(store: Store, id: number, account: Account): boolean {
  return mayAdd(accessTo(store, id, account));
}

/** Nobody moves things to where their owner could not follow. */
export function staysInSight(store: Store, id: number, authorId: number): boolean {
  const author = accountById(store, authorId);
  return !author || !!accessTo(store, id, author);
}

/**
 * The folder in which somebody finds what lies in a folder: the personal one, where that is gone or
 * is theirs no longer.
 */
export function placeFor(store: Store, id: number | undefined, account: Account): number {
  return id && accessTo(store, id, account) ? id : homeOf(account);
}

/** Where a folder stands in this person's own tree. */
export function parentFor(store: Store, folder: Folder, account: Account): number {
  const placed = placements(store).find(
    (one) => one.userAccountId === idOf(account) && one.sessionFolderId === folder.sessionFolderId,
  );
  return placeFor(store, placed?.parentSessionFolderId ?? folder.parentSessionFolderId, account);
}

/** The folders that somebody finds in one. */
export function foldersIn(store: Store, id: number, account: Account): Folder[] {
  return folders(store).filter((folder) =>
    isMember(folder, account)
      ? parentFor(store, folder, account) === id
      : folder.parentSessionFolderId === id && !!accessTo(store, folder.sessionFolderId, account),
  );
}

/** Whether the folder lies in the other one, however deep, or is the same. */
export function isWithin(store: Store, id: number, outer: number, account: Account): boolean {
  if (id === outer) return true;
  const folder = folderById(store, id);
  const parent = folder && parentFor(store, folder, account);
  return !!parent && parent !== id && isWithin(store, parent, outer, account);
}

/**
 * Where somebody has put a folder into one that its owner has now moved into the first, neither would
 * be found any more: the owner's order holds again.
 */
export function dropCircles(store: Store): void {
  const list = placements(store);
  for (const placed of [...list]) {
    const account = accountById(store, placed.userAccountId);
    if (account && isInCircle(store, placed.sessionFolderId, account)) {
      list.splice(list.indexOf(placed), 1);
    }
  }
}

function isInCircle(store: Store, id: number, account: Account): boolean {
  const passed = new Set<number>();
  for (let at = folderById(store, id); at;) {
    if (passed.has(at.sessionFolderId)) return true;
    passed.add(at.sessionFolderId);
    at = folderById(store, parentFor(store, at, account));
  }
  return false;
}

/** The folder and all below it, as its owner keeps them. */
export function branchOf(store: Store, folder: Folder): Folder[] {
  const below = folders(store).filter(
    ({ parentSessionFolderId }) => parentSessionFolderId === folder.sessionFolderId,
  );
  return [folder, ...below.flatMap((one) => branchOf(store, one))];
}

/** A folder as the app gets it: where this person keeps it, and with whom it is shared. */
export function folderRecord(store: Store, folder: Folder, account: Account): object {
  const { shares, ...record } = folder;
  const member = isMember(folder, account);
  const people = accounts(store);
  const sharedUsers = shares.flatMap(({ userAccountId, editAccess, contributeAccess }) => {
    const person = people.find((one) => idOf(one) === userAccountId);
    return person ? [{ userAccount: personRecord(person), editAccess, contributeAccess }] : [];
  });
  return {
    ...record,
    parentSessionFolderId: parentFor(store, folder, account),
    sharedFolder: member && folder.authorId !== idOf(account),
    // With whom a public folder is shared is no business of its other readers.
    sharedUsers: member ? sharedUsers : [],
  };
}

export function personalFolder(account: Account): object {
  return {
    sessionFolderId: homeOf(account),
    parentSessionFolderId: 0,
    folderName: account.user.fullName,
    description: 'personal private folder',
    authorId: idOf(account),
    icon: '',
    live: false,
    shareSubFolders: false,
    sharedFolder: false,
    sharedUsers: [],
  };
}
