import { type Access, accessOf, mayAdd } from '../../src/app/folders/folder-rights.ts';
import { isClass, type Member, type Person } from '../person.ts';
import { type Account, accountById, personRecord } from '../samples/accounts.ts';
import { collection, type Store } from '../store.ts';
import type { Folder, Share } from './folder.ts';
import { sampleFolders } from './samples.ts';

export const folders = collection<Folder>('folders', sampleFolders, 'authorId');

export function folderById(store: Store, id: number): Folder | undefined {
  return folders(store).find(({ sessionFolderId }) => sessionFolderId === id);
}

const idOf = ({ user }: Account) => user.userAccountId;
export const homeOf = ({ user }: Account) => user.psfId;

/** The folder and all that it lies in, from the inside out. */
export function wayUp(store: Store, id: number): Folder[] {
  const folder = folderById(store, id);
  return folder ? [folder, ...wayUp(store, folder.parentSessionFolderId)] : [];
}

/** Who has a part in a folder besides its owner. What stands nearest to it counts. */
export function sharesOf(store: Store, folder: Folder): Share[] {
  const found = new Map<number, Share>();
  for (const at of wayUp(store, folder.sessionFolderId)) {
    // Whoever owns a folder looks after all that others put into it.
    const owner = { userAccountId: at.authorId, editAccess: true, contributeAccess: false };
    const reaching = at === folder || at.shareSubFolders ? at.shares : [];
    for (const share of [owner, ...reaching]) {
      if (!found.has(share.userAccountId)) found.set(share.userAccountId, share);
    }
  }
  found.delete(folder.authorId);
  return [...found.values()].filter(({ noAccess }) => !noAccess);
}

/** Somebody's share in a folder of others; the members of a group add to its folder and all below. */
function shareOf(store: Store, folder: Folder, account: Account): Share | undefined {
  const userAccountId = idOf(account);
  const isGroups = ({ sessionFolderId }: Folder) =>
    account.groups.some((group) => group.sessionFolderId === sessionFolderId);
  return (
    sharesOf(store, folder).find((share) => share.userAccountId === userAccountId) ??
    (wayUp(store, folder.sessionFolderId).some(isGroups)
      ? { userAccountId, editAccess: false, contributeAccess: true }
      : undefined)
  );
}

/** What somebody may do in a folder that is their own or was given to them: it is part of their tree. */
export function partIn(store: Store, id: number, account: Account): Access | undefined {
  if (id === homeOf(account)) return 'owner';
  const folder = folderById(store, id);
  if (!folder) return undefined;
  if (folder.authorId === idOf(account)) return 'owner';
  const share = shareOf(store, folder, account);
  if (share) return accessOf(share);
  const isOnTheWay = folder.live && partIn(store, folder.parentSessionFolderId, account);
  return isOnTheWay ? 'view' : undefined;
}

/**
 * What a person may do in a folder; nothing for who must not see it. The personal one of a class is there for
 * its pupils, each with their own things, and its others for the teacher.
 */
export function accessToFolder(person: Person, id: number): Access | undefined {
  const { account, pupil, store } = person;
  if (!account) return undefined;
  if (pupil && id === homeOf(account)) return 'contribute';
  const isPupils = !!pupil || isClass(person);
  const part = isPupils ? partOfPupils(store, id, account) : partIn(store, id, account);
  return part ?? (folderById(store, id)?.live ? 'view' : undefined);
}

/** Pupils read what others share with their class, and nothing that stands in its own folders. */
function partOfPupils(store: Store, id: number, account: Account): Access | undefined {
  const isOwn = ({ authorId }: Folder) => authorId === idOf(account);
  const isOthers = !!folderById(store, id) && !wayUp(store, id).some(isOwn);
  return isOthers && partIn(store, id, account) ? 'view' : undefined;
}

/** The folder of that number, for who may see it, or do with it what is wanted. Personal ones are no records. */
export function folderFor(
  person: Person,
  id: number,
  may: (access?: Access) => boolean = Boolean,
): Folder | undefined {
  return may(accessToFolder(person, id)) ? folderById(person.store, id) : undefined;
}

/** Where something new goes: to the wanted folder, if this person may add to it. */
export const placeFor = (person: Member, wanted: number): number =>
  mayAdd(accessToFolder(person, wanted)) ? wanted : homeOf(person.account);

/** Whose tree a folder stands in: the author of the topmost one. */
export const treeOwner = (store: Store, id: number): number | undefined =>
  wayUp(store, id).at(-1)?.authorId;

/**
 * Whether a person may move something of the author's from one folder to another. Its author must find it
 * there, and what belongs to others stays in its tree: in one of their own, the mover could keep it for good.
 */
export function mayMoveTo(person: Member, to: number, authorId: number, from: number): boolean {
  const { account, store } = person;
  const author = accountById(store, authorId);
  if (author && !partIn(store, to, author)) return false;
  return authorId === idOf(account) || treeOwner(store, from) === treeOwner(store, to);
}

/** Whether a folder lies among somebody's own alone, so that what they keep there can't hold it. */
export function isAmongOwn(store: Store, id: number, account: Account): boolean {
  const isOwn = ({ authorId }: Folder) => authorId === idOf(account);
  return partIn(store, id, account) === 'owner' && wayUp(store, id).every(isOwn);
}

/** Where somebody finds a folder: from where it stands, they may have no part in the one above it. */
export function parentFor(store: Store, folder: Folder, account: Account): number {
  const { authorId, parentSessionFolderId: parent } = folder;
  const isTheirs = ({ userAccountId }: Share) => userAccountId === idOf(account);
  const isGiven = authorId === idOf(account) || sharesOf(store, folder).some(isTheirs);
  if (!isGiven || partIn(store, parent, account)) return parent;
  const kept = folder.shares.find(isTheirs)?.keptIn;
  return kept && isAmongOwn(store, kept, account) ? kept : homeOf(account);
}

/** The folders that somebody finds in one. */
export const foldersIn = (store: Store, id: number, account: Account): Folder[] =>
  folders(store)
    .filter((one) => one.parentSessionFolderId === id || parentFor(store, one, account) === id)
    .filter((one) => one.live || partIn(store, one.sessionFolderId, account));

/** A folder as the app gets it: where this person finds it, and with whom it is shared. */
export function folderRecord(store: Store, folder: Folder, account: Account): object {
  const { shares: _shares, ...record } = folder;
  const shares = sharesOf(store, folder);
  const own = shareOf(store, folder, account);
  const isListed = folder.authorId === idOf(account) || (own && shares.includes(own));
  // With whom it is shared is no business of its other readers.
  const sharedUsers = (isListed ? shares : own ? [own] : []).flatMap((share) => {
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
