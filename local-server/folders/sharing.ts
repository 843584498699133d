import { type Access, accessOf } from '../../src/app/folders/folder-rights.ts';
import { numberField, type SignedInRequest } from '../action.ts';
import { mailReceivers, receiversOf } from '../core/receivers.ts';
import { notify } from '../notifications/notifications.ts';
import { isOwner } from '../person.ts';
import { type Account, accountById, membersOf } from '../samples/accounts.ts';
import type { Group } from '../samples/groups.ts';
import { collection, drop, type Store } from '../store.ts';
import {
  folderById,
  folderFor,
  folders,
  grantedAccess,
  isSharedWith,
  ownerOf,
  rightsOf,
  pathToRoot,
} from './folder-tree.ts';
import type { Folder, Share } from './folder.ts';

const idOf = ({ user }: Account) => user.userAccountId;

type Rights = Pick<Share, 'editAccess' | 'contributeAccess'>;
const CLOSED = { editAccess: false, contributeAccess: false, noAccess: true };

/** A share for somebody who doesn't have an account yet. */
interface Invitation extends Rights {
  /** In lower case. */
  email: string;
  sessionFolderId: number;
  by: number;
}

const invitations = collection<Invitation>('folderInvitations', () => [], 'by');

const LEVELS = ['view', 'contribute', 'edit'];
const levelOf = (access?: Access) => LEVELS.indexOf(access ?? '');

function accessFor(store: Store, { sessionFolderId }: Folder, id: number): Access | undefined {
  const account = accountById(store, id);
  return account && grantedAccess(store, sessionFolderId, account);
}

/**
 * Sets a user's rights in a folder and, if it shares its subfolders, in all folders below, or
 * removes them without `rights`. A folder below that was closed to the user stays so. Unless the
 * user loses rights, so does one in which they may do more.
 */
function setShare(store: Store, folder: Folder, id: number, rights?: Rights): void {
  const isTheirs = ({ userAccountId }: Share) => userAccountId === id;
  const keptIn = folder.shares.find(isTheirs)?.keptIn;
  const known = accessFor(store, folder, id);
  const level = levelOf(rights && accessOf(rights));
  const isLess = !rights || level < levelOf(known);
  const isBelow = (one: Folder) => pathToRoot(store, one.sessionFolderId).includes(folder);
  const reached = folder.shareSubFolders ? folders(store).filter(isBelow) : [folder];
  for (const one of reached) {
    const isBetter = (share: Share) => !isLess && levelOf(accessOf(share)) > level;
    const stays = (share: Share) => one !== folder && (share.noAccess || isBetter(share));
    one.shares = one.shares.filter((share) => !isTheirs(share) || stays(share));
  }
  if (rights) folder.shares.push({ userAccountId: id, ...rights, keptIn });
  // A folder above or a group may still give access.
  else if (reached.some((one) => accessFor(store, one, id)))
    folder.shares.push({ userAccountId: id, ...CLOSED });
  if (rights && !known) notifyOfShare(store, folder, id);
}

/** Gives rights to somebody who was invited by e-mail. Those who may do more keep their rights. */
function invite(store: Store, folder: Folder, id: number, rights: Rights): void {
  const known = accessFor(store, folder, id);
  const isLess = levelOf(accessOf(rights)) < levelOf(known);
  setShare(store, folder, id, known && isLess ? rightsOf(known) : rights);
}

function notifyOfShare(store: Store, folder: Folder, id: number): void {
  const { folderName, sessionFolderId } = folder;
  notify(store, id, {
    did: 'shared',
    contentType: 'SessionFolder',
    by: [ownerOf(store, folder)],
    folder: { sessionFolderId, folderName },
  });
}

/** Returns the fields "name[0]", "name[1]" and so on as numbers. */
function listed({ fields }: SignedInRequest, name: string): number[] {
  const values: number[] = [];
  for (let index = 0; fields.has(`${name}[${index}]`); index++) {
    values.push(Number(fields.get(`${name}[${index}]`)));
  }
  return values;
}

/** Sets or removes the rights of single users. Returns false if one of them has no account. */
export function shareFolder(request: SignedInRequest, folder: Folder): boolean {
  const { account, fields, store } = request;
  const [given, removed] = [listed(request, 'shareUser'), listed(request, 'removeUser')];
  const isKnown = (id: number) => id !== idOf(account) && !!accountById(store, id);
  if (!given.length && !removed.length) return false;
  if (![...given, ...removed].every(isKnown)) return false;
  folder.shareSubFolders = fields.get('shareSubFolders') === 'true';
  given.forEach((userAccountId, index) => {
    const has = (flag: string) => fields.get(`${flag}[${index}]`) === 'true';
    const [editAccess, contributeAccess] = [has('editAccess'), has('contributeAccess')];
    setShare(store, folder, userAccountId, { editAccess, contributeAccess });
  });
  for (const id of removed) setShare(store, folder, id);
  return true;
}

/**
 * Gives all members of a group the right to view. Existing rights stay, and so does "No Access",
 * unless somebody has it only since they joined. Only the group's administrator may do this.
 */
export function shareWithGroup(request: SignedInRequest, folder: Folder): boolean {
  const { account, store } = request;
  const id = numberField(request, 'nvId');
  const group = account.groups.find(({ voucherId }) => voucherId === id);
  if (!group?.voucherAdmin) return false;
  const members = membersOf(store, id).map(idOf);
  const receivers = members.filter((one) => !accessFor(store, folder, one));
  folder.shareSubFolders = true;
  folder.groupIds = [...new Set([...(folder.groupIds ?? []), id])];
  drop(folder.shares, (share) => !!share.sinceJoining && members.includes(share.userAccountId));
  for (const one of receivers) if (accessFor(store, folder, one)) notifyOfShare(store, folder, one);
  return true;
}

/**
 * Adds a user to a group, whose folders open to them. Those that are closed to another member stay
 * closed to new ones, except the group's own folder.
 */
export function joinGroup(store: Store, member: Account, group: Group): void {
  const isOpen = ({ sessionFolderId }: Folder) => !!grantedAccess(store, sessionFolderId, member);
  const unknown = folders(store).filter((one) => !isOpen(one));
  const others = membersOf(store, group.voucherId).map(idOf);
  const isClosed = ({ noAccess, userAccountId }: Share) =>
    noAccess && others.includes(userAccountId);
  // The app shows the first group's badge and banner.
  member.groups.unshift(group);
  for (const folder of unknown) {
    const isGroups = folder.sessionFolderId === group.sessionFolderId;
    if (!isOpen(folder)) continue;
    if (!isGroups && folder.shares.some(isClosed))
      folder.shares.push({ userAccountId: idOf(member), ...CLOSED, sinceJoining: true });
    else if (isSharedWith(folder, member)) notifyOfShare(store, folder, idOf(member));
  }
}

/** Gives several people the same rights and sends them an e-mail, also those without an account. */
export function shareWithPeople(request: SignedInRequest): string {
  const { account, fields, person, siteAddress, store } = request;
  const folder = folderFor(person, numberField(request, 'sfId'), isOwner);
  const receivers = receiversOf(request);
  if (!folder || !receivers) return 'error';
  const level = fields.get('ars');
  const rights = {
    editAccess: level === 'canEdit',
    contributeAccess: level === 'canContribute',
  };
  for (const { user } of receivers.known) {
    invite(store, folder, user.userAccountId, rights);
  }
  const { folderName, sessionFolderId } = folder;
  for (const email of receivers.others) {
    const isSame = (one: Invitation) =>
      one.email === email && one.sessionFolderId === sessionFolderId;
    drop(invitations(store), isSame);
    invitations(store).push({ email, sessionFolderId, by: idOf(account), ...rights });
  }
  mailReceivers(request, receivers, {
    subject: `${account.user.fullName} shares the folder “${folderName}” with you`,
    reference: `${siteAddress}/app/index.jsp#folders/${sessionFolderId}`,
    advice: (address) => `To open the folder, register at Kestrova with the address ${address}.`,
  });
  return 'success';
}

/**
 * Gives a new user the folders that were shared with their e-mail address before they registered.
 */
export function findSharedFolders(store: Store, newcomer: Account): void {
  const list = invitations(store);
  const own = list.filter(({ email }) => email === newcomer.user.email.toLowerCase());
  for (const { sessionFolderId, editAccess, contributeAccess } of own) {
    const folder = folderById(store, sessionFolderId);
    if (folder) invite(store, folder, idOf(newcomer), { editAccess, contributeAccess });
  }
  drop(list, (one) => own.includes(one));
}
