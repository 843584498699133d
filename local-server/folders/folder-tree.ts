import { type Access, accessOf, mayAdd } from '../../src/app/folders/folder-rights.ts';
import { isPupil, type SignedInPerson, type Person } from '../person.ts';
import { type Account, accountById, accounts, personRecord } from '../samples/accounts.ts';
import { collection, type Store } from '../store.ts';
import type { Folder, Share } from './folder.ts';
import { sampleFolders } from './samples.ts';

export const folders = collection<Folder>('folders', sampleFolders, 'authorId');

export function folderById(store: Store, id: number): Folder | undefined {
  return folders(store).find(({ sessionFolderId }) => sessionFolderId === id);
}

const idOf = ({ user }: Account) => user.userAccountId;
export const homeOf = ({ user }: Account) => user.psfId;

/** Returns the folder and all folders above it, innermost first. */
export function pathToRoot(store: Store, id: number): Folder[] {
  const folder = folderById(store, id);
  return folder ? [folder, ...pathToRoot(store, folder.parentSessionFolderId)] : [];
}

/** Whether a folder itself, not one above it, was shared with a user or their group. */
export function isSharedWith({ groupIds, shares }: Folder, account: Account): boolean {
  const own = shares.find(({ userAccountId }) => userAccountId === idOf(account));
  if (own) return !own.noAccess;
  return account.groups.some(({ voucherId }) => groupIds?.includes(voucherId));
}

/** A right, or false if the folder is closed to the user: their groups can't open those below. */
type Level = Access | false | undefined;

/**
 * Returns what a user may do in somebody else's folder: their own share decides, or else the folder
 * above, or else their groups. With `isPassed`, returns only what applies to the folders below, too.
 */
function levelIn(folder: Folder, account: Account, above: Level, isPassed: boolean): Level {
  const share = folder.shares.find(({ userAccountId }) => userAccountId === idOf(account));
  const isReaching = folder.shareSubFolders || !isPassed;
  if (share?.noAccess) return false;
  if (share && isReaching) return accessOf(share);
  // The owner of a folder may edit everything that others put into it.
  if (above !== undefined) return above === 'owner' ? 'edit' : above;
  const { sessionFolderId } = folder;
  if (account.groups.some((group) => group.sessionFolderId === sessionFolderId))
    return 'contribute';
  return isReaching && isSharedWith(folder, account) ? 'view' : undefined;
}

/** A folder with its owner's account id. */
type Owned = [folder: Folder, ownerId: number];

/** Returns what a user may do in the last of these folders, each of which contains the next one. */
const levelAt = (path: Owned[], account: Account): Level =>
  path.reduce<Level>(
    (above, [folder, ownerId], index) =>
      ownerId === idOf(account)
        ? 'owner'
        : levelIn(folder, account, above, index < path.length - 1),
    undefined,
  );

/**
 * Returns a folder and those above it, outermost first. A folder belongs to its author, or to the
 * owner of the one above while its author has no access to that.
 */
function pathWithOwners(store: Store, id: number): Owned[] {
  const path: Owned[] = [];
  for (const folder of pathToRoot(store, id).reverse()) {
    const { authorId } = folder;
    const [, above = authorId] = path.at(-1) ?? [];
    const author = above === authorId ? undefined : accountById(store, authorId);
    path.push([folder, author && !levelAt(path, author) ? above : authorId]);
  }
  return path;
}

/** Returns the account id of a folder's owner. */
export const ownerOf = (store: Store, { authorId, sessionFolderId }: Folder): number =>
  pathWithOwners(store, sessionFolderId).at(-1)?.[1] ?? authorId;

/** Returns the rights that a user has in a folder even if it isn't public. */
export const grantedAccess = (store: Store, id: number, account: Account): Access | undefined =>
  id === homeOf(account) ? 'owner' : levelAt(pathWithOwners(store, id), account) || undefined;

/**
 * Returns a user's rights in a folder of their own folder tree, or undefined for all other folders.
 * Authors who have lost the folder above may still view their own content in theirs.
 */
export function accessInOwnTree(store: Store, id: number, account: Account): Access | undefined {
  const granted = grantedAccess(store, id, account);
  const folder = folderById(store, id);
  if (granted || !folder) return granted;
  const isPublic = folder.live && accessInOwnTree(store, folder.parentSessionFolderId, account);
  return isPublic || folder.authorId === idOf(account) ? 'view' : undefined;
}

/**
 * Returns what a person may do in a folder, or undefined if they may not see it. In a class's
 * account, pupils may use the personal folder, each with their own content; the other folders are
 * for the teacher.
 */
export function accessToFolder(person: Person, id: number): Access | undefined {
  const { account, pupil, store } = person;
  if (!account) return undefined;
  if (pupil && id === homeOf(account)) return 'contribute';
  const access = isPupil(person)
    ? accessOfPupils(store, id, account)
    : accessInOwnTree(store, id, account);
  return access ?? (folderById(store, id)?.live ? 'view' : undefined);
}

/**
 * Returns what a person may do with an author's content because of the folder that contains it. If
 * they have no rights there, it must be public, and its author must still have access to it.
 */
export function accessThrough(person: Person, id: number, authorId: number): Access | undefined {
  const { account, store } = person;
  const access = accessToFolder(person, id);
  if (!access || (account && grantedAccess(store, id, account))) return access;
  const author = accountById(store, authorId);
  const isPublic = folderById(store, id)?.live && (!author || accessInOwnTree(store, id, author));
  return isPublic ? access : undefined;
}

/**
 * Returns the folder in which a user finds an author's content. Authors find their own content in
 * their personal folder while they have no access to the one that contains it.
 */
export function visibleFolderId(
  store: Store,
  id: number,
  authorId: number,
  account?: Account,
): number {
  const isOwn = !!account && authorId === idOf(account);
  return isOwn && !accessInOwnTree(store, id, account) ? homeOf(account) : id;
}

/** Pupils may read folders that others share with their class, but not the class's own folders. */
function accessOfPupils(store: Store, id: number, account: Account): Access | undefined {
  const isOwn = ({ authorId }: Folder) => authorId === idOf(account);
  const isOthers = !!folderById(store, id) && !pathToRoot(store, id).some(isOwn);
  return isOthers && accessInOwnTree(store, id, account) ? 'view' : undefined;
}

/**
 * Returns the folder if the person may see it or, with `may`, has that right. Personal folders have
 * no record.
 */
export function folderFor(
  person: Person,
  id: number,
  may: (access?: Access) => boolean = Boolean,
): Folder | undefined {
  return may(accessToFolder(person, id)) ? folderById(person.store, id) : undefined;
}

/** Returns the wanted folder if the person may add to it, else their personal folder. */
export const writableFolderId = (person: SignedInPerson, wanted: number): number =>
  mayAdd(accessToFolder(person, wanted)) ? wanted : homeOf(person.account);

/**
 * Whether a person may move an author's content from one folder to another. The author must have
 * access to the new folder. Content of others may only move below folders whose owners were above
 * it already, or below the author's own, because the owner of a folder may change everything in it.
 */
export function mayMoveTo(
  person: SignedInPerson,
  to: number,
  authorId: number,
  from: number,
): boolean {
  const { account, store } = person;
  const author = accountById(store, authorId);
  if (author && !grantedAccess(store, to, author)) return false;
  const owners = [authorId, ...pathToRoot(store, from).map((folder) => folder.authorId)];
  return (
    authorId === idOf(account) ||
    pathToRoot(store, to).every((folder) => owners.includes(folder.authorId))
  );
}

/** Whether a folder and all folders above it belong to the user. */
export function isAmongOwn(store: Store, id: number, account: Account): boolean {
  const isOwn = ({ authorId }: Folder) => authorId === idOf(account);
  return accessInOwnTree(store, id, account) === 'owner' && pathToRoot(store, id).every(isOwn);
}

/**
 * Returns the folder in which a user finds a shared folder. If they have no access to its parent,
 * that is a folder of their own.
 */
export function parentFor(store: Store, folder: Folder, account: Account): number {
  const { authorId, keptIn, parentSessionFolderId: parent, sessionFolderId, shares } = folder;
  const id = idOf(account);
  // A folder above may be closed to a member of a group that this one was shared with.
  const isShared =
    isSharedWith(folder, account) && !!grantedAccess(store, sessionFolderId, account);
  if (!(authorId === id || isShared) || accessInOwnTree(store, parent, account)) return parent;
  const ownFolder =
    keptIn?.[id] ?? shares.find(({ userAccountId }) => userAccountId === id)?.keptIn;
  return ownFolder && isAmongOwn(store, ownFolder, account) ? ownFolder : homeOf(account);
}

/** Returns the subfolders that a user finds in a folder. */
export const foldersIn = (store: Store, id: number, account: Account): Folder[] =>
  folders(store)
    .filter((one) => one.parentSessionFolderId === id || parentFor(store, one, account) === id)
    .filter((one) => one.live || accessInOwnTree(store, one.sessionFolderId, account));

/** Returns the flags for a level. Both are false for the right to view. */
export const rightsOf = (access: Access): Pick<Share, 'editAccess' | 'contributeAccess'> => ({
  editAccess: access === 'edit',
  contributeAccess: access === 'contribute',
});

/**
 * Returns a folder as the app reads it, from the user's point of view. Only the owner sees who else
 * has access.
 */
export function folderRecord(store: Store, folder: Folder, account: Account): object {
  const { groupIds: _1, keptIn: _2, shares: _3, ...record } = folder;
  const id = folder.sessionFolderId;
  const own = accessInOwnTree(store, id, account);
  const isOwner = own === 'owner';
  const sharedUsers = (isOwner ? accounts(store) : [account]).flatMap((one) => {
    const access = one === account ? own : grantedAccess(store, id, one);
    if (!access || access === 'owner') return [];
    return [{ userAccount: personRecord(one), ...rightsOf(access) }];
  });
  const authorId = ownerOf(store, folder);
  return {
    ...record,
    authorId,
    ...(authorId !== folder.authorId && { madeBy: folder.authorId }),
    parentSessionFolderId: parentFor(store, folder, account),
    sharedFolder: !isOwner && sharedUsers.length > 0,
    sharedUsers,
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
