import { type Access, accessOf, mayAdd } from '../../src/app/folders/folder-rights.ts';
import { isPupil, type Member, type Person } from '../person.ts';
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
export function wayUp(store: Store, id: number): Folder[] {
  const folder = folderById(store, id);
  return folder ? [folder, ...wayUp(store, folder.parentSessionFolderId)] : [];
}

/**
 * Returns who has access to a folder besides its owner. If somebody has several shares, the closest
 * one counts.
 */
export function sharesOf(store: Store, folder: Folder): Share[] {
  const found = new Map<number, Share>();
  for (const at of wayUp(store, folder.sessionFolderId)) {
    // The owner of a folder may edit everything that others put into it.
    const owner = { userAccountId: at.authorId, editAccess: true, contributeAccess: false };
    const reaching = at === folder || at.shareSubFolders ? at.shares : [];
    for (const share of [owner, ...reaching]) {
      if (!found.has(share.userAccountId)) found.set(share.userAccountId, share);
    }
  }
  found.delete(folder.authorId);
  return [...found.values()].filter(({ noAccess }) => !noAccess);
}

/**
 * Returns a user's share in somebody else's folder. Members of a group may add to the group's
 * folder and to all folders below, up to one that is closed to them.
 */
export function shareOf(store: Store, folder: Folder, account: Account): Share | undefined {
  const userAccountId = idOf(account);
  const isTheirs = (share: Share) => share.userAccountId === userAccountId;
  const given = sharesOf(store, folder).find(isTheirs);
  if (given) return given;
  const isClosed = ({ shares }: Folder) => !!shares.find(isTheirs)?.noAccess;
  const isGroups = ({ sessionFolderId }: Folder) =>
    account.groups.some((group) => group.sessionFolderId === sessionFolderId);
  const way = wayUp(store, folder.sessionFolderId);
  const closest = way.find((at) => isClosed(at) || isGroups(at));
  return closest && !isClosed(closest)
    ? { userAccountId, editAccess: false, contributeAccess: true }
    : undefined;
}

/** Returns the rights that a user has in a folder even if it isn't public. */
export function givenIn(store: Store, id: number, account: Account): Access | undefined {
  if (id === homeOf(account)) return 'owner';
  const folder = folderById(store, id);
  if (!folder) return undefined;
  if (folder.authorId === idOf(account)) return 'owner';
  const share = shareOf(store, folder, account);
  return share && accessOf(share);
}

/**
 * Returns a user's rights in a folder of their own folder tree, or undefined for all other folders.
 */
export function partIn(store: Store, id: number, account: Account): Access | undefined {
  const given = givenIn(store, id, account);
  if (given) return given;
  const folder = folderById(store, id);
  return folder?.live && partIn(store, folder.parentSessionFolderId, account) ? 'view' : undefined;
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
  const part = isPupil(person) ? partOfPupils(store, id, account) : partIn(store, id, account);
  return part ?? (folderById(store, id)?.live ? 'view' : undefined);
}

/**
 * Returns what a person may do with an author's content because of the folder that contains it.
 * While the author has no access to the folder, strangers can't see the content, even if the folder
 * is public.
 */
export function accessThrough(person: Person, id: number, authorId: number): Access | undefined {
  const { account, store } = person;
  const access = accessToFolder(person, id);
  const author = access && accountById(store, authorId);
  const isCutOff = !!author && !partIn(store, id, author);
  return isCutOff && !(account && givenIn(store, id, account)) ? undefined : access;
}

/**
 * Returns the folder in which a user finds an author's content. Authors find their own content in
 * their personal folder while they have no access to the one that contains it.
 */
export function placeOf(store: Store, id: number, authorId: number, account?: Account): number {
  const isOwn = !!account && authorId === idOf(account);
  return isOwn && !partIn(store, id, account) ? homeOf(account) : id;
}

/** Pupils may read folders that others share with their class, but not the class's own folders. */
function partOfPupils(store: Store, id: number, account: Account): Access | undefined {
  const isOwn = ({ authorId }: Folder) => authorId === idOf(account);
  const isOthers = !!folderById(store, id) && !wayUp(store, id).some(isOwn);
  return isOthers && partIn(store, id, account) ? 'view' : undefined;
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
export const placeFor = (person: Member, wanted: number): number =>
  mayAdd(accessToFolder(person, wanted)) ? wanted : homeOf(person.account);

/**
 * Whether a person may move an author's content from one folder to another. The author must have
 * access to the new folder. Content of others may only move below folders whose owners were above
 * it already, or below the author's own, because the owner of a folder may change everything in it.
 */
export function mayMoveTo(person: Member, to: number, authorId: number, from: number): boolean {
  const { account, store } = person;
  const author = accountById(store, authorId);
  if (author && !partIn(store, to, author)) return false;
  const owners = [authorId, ...wayUp(store, from).map((folder) => folder.authorId)];
  return (
    authorId === idOf(account) ||
    wayUp(store, to).every((folder) => owners.includes(folder.authorId))
  );
}

/** Whether a folder and all folders above it belong to the user. */
export function isAmongOwn(store: Store, id: number, account: Account): boolean {
  const isOwn = ({ authorId }: Folder) => authorId === idOf(account);
  return partIn(store, id, account) === 'owner' && wayUp(store, id).every(isOwn);
}

/**
 * Returns the folder in which a user finds a shared folder. If they have no access to its parent,
 * that is a folder of their own.
 */
export function parentFor(store: Store, folder: Folder, account: Account): number {
  const { authorId, parentSessionFolderId: parent } = folder;
  const isTheirs = ({ userAccountId }: Share) => userAccountId === idOf(account);
  const isGiven = authorId === idOf(account) || sharesOf(store, folder).some(isTheirs);
  if (!isGiven || partIn(store, parent, account)) return parent;
  const kept = folder.shares.find(isTheirs)?.keptIn;
  return kept && isAmongOwn(store, kept, account) ? kept : homeOf(account);
}

/** Returns the subfolders that a user finds in a folder. */
export const foldersIn = (store: Store, id: number, account: Account): Folder[] =>
  folders(store)
    .filter((one) => one.parentSessionFolderId === id || parentFor(store, one, account) === id)
    .filter((one) => one.live || partIn(store, one.sessionFolderId, account));

/**
 * Returns the shares that a user may know of. Only the owner and those whom the folder was shared
 * with see all, and only the owner sees the members of a group.
 */
function sharesFor(store: Store, folder: Folder, account: Account): Share[] {
  const shares = sharesOf(store, folder);
  const own = shareOf(store, folder, account);
  if (folder.authorId !== idOf(account)) return !own ? [] : shares.includes(own) ? shares : [own];
  const isMissing = (one: Account) =>
    one !== account && !shares.some(({ userAccountId }) => userAccountId === idOf(one));
  const members = accounts(store).filter(isMissing);
  return [...shares, ...members.flatMap((one) => shareOf(store, folder, one) ?? [])];
}

/** Returns a folder as the app reads it, from the user's point of view. */
export function folderRecord(store: Store, folder: Folder, account: Account): object {
  const { groupIds: _groupIds, shares: _shares, ...record } = folder;
  const own = shareOf(store, folder, account);
  const sharedUsers = sharesFor(store, folder, account).flatMap((share) => {
    const { contributeAccess, editAccess, userAccountId } = share;
    const person = accountById(store, userAccountId);
    return person ? [{ userAccount: personRecord(person), editAccess, contributeAccess }] : [];
  });
  return {
    ...record,
    parentSessionFolderId: parentFor(store, folder, account),
    sharedFolder: !!own && folder.authorId !== idOf(account),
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
