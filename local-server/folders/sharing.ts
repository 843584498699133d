import { accessOf } from '../../src/app/folders/folder-rights.ts';
import { numberField, type SignedInRequest } from '../action.ts';
import { mailReceivers, receiversOf } from '../core/receivers.ts';
import { notify } from '../notifications/notifications.ts';
import { isOwner } from '../person.ts';
import { type Account, accountById, accounts } from '../samples/accounts.ts';
import { collection, drop, type Store } from '../store.ts';
import { folderById, folderFor, folders, shareOf, sharesOf, wayUp } from './folder-tree.ts';
import type { Folder, Share } from './folder.ts';

const idOf = ({ user }: Account) => user.userAccountId;

type Rights = Pick<Share, 'editAccess' | 'contributeAccess'>;
const NO_RIGHTS: Rights = { editAccess: false, contributeAccess: false };

/** A share for somebody who doesn't have an account yet. */
interface Invitation extends Rights {
  /** In lower case. */
  email: string;
  sessionFolderId: number;
  by: number;
}

const invitations = collection<Invitation>('folderInvitations', () => [], 'by');

const LEVELS = ['view', 'contribute', 'edit'];
const levelOf = (rights: Rights) => LEVELS.indexOf(accessOf(rights));

/**
 * Sets a user's rights in a folder and, if it shares its subfolders, in all folders below, or
 * removes them without `rights`. A folder below that was closed to the user stays so. With
 * `isRaised`, so does one in which the user may do more.
 */
function setShare(
  store: Store,
  folder: Folder,
  id: number,
  rights?: Rights,
  isRaised = false,
): void {
  const isTheirs = ({ userAccountId }: Share) => userAccountId === id;
  const known = folder.shares.find(isTheirs);
  for (const one of folders(store)) {
    const isReached = one === folder || (folder.shareSubFolders && isBelow(store, one, folder));
    const isBetter = (share: Share) => isRaised && !!rights && levelOf(share) > levelOf(rights);
    const stays = (share: Share) => one !== folder && (share.noAccess || isBetter(share));
    if (isReached) one.shares = one.shares.filter((share) => !isTheirs(share) || stays(share));
  }
  if (rights) folder.shares.push({ ...known, noAccess: false, userAccountId: id, ...rights });
  else if (shareFor(store, folder, id)) {
    folder.shares.push({ userAccountId: id, ...NO_RIGHTS, noAccess: true });
  }
}

/** Returns the user's share, which may come from a folder above or a group. */
function shareFor(store: Store, folder: Folder, id: number): Share | undefined {
  const account = accountById(store, id);
  return account && shareOf(store, folder, account);
}

const isBelow = (store: Store, one: Folder, folder: Folder) =>
  wayUp(store, one.parentSessionFolderId).includes(folder);

/**
 * Gives a user exactly these rights. In the folders below, better rights stay unless the user loses
 * some in this one.
 */
function give(store: Store, by: number, folder: Folder, id: number, rights: Rights): void {
  const isNew = !sharesOf(store, folder).some(({ userAccountId }) => userAccountId === id);
  const known = shareFor(store, folder, id);
  setShare(store, folder, id, rights, !known || levelOf(rights) >= levelOf(known));
  if (isNew) tellOfShare(store, by, folder, id);
}

/**
 * Gives rights to somebody who was invited by e-mail or as a member of a group; those who may do
 * more keep their rights.
 */
function invite(store: Store, by: number, folder: Folder, id: number, rights: Rights): void {
  const isNew = !sharesOf(store, folder).some(({ userAccountId }) => userAccountId === id);
  const known = shareFor(store, folder, id);
  if (!known || levelOf(rights) > levelOf(known)) setShare(store, folder, id, rights, true);
  // Members of the folder's own group get a share, too, so that they find it at home.
  else if (isNew) folder.shares.push(known);
  if (isNew) tellOfShare(store, by, folder, id);
}

function tellOfShare(store: Store, by: number, folder: Folder, id: number): void {
  const { folderName, sessionFolderId } = folder;
  notify(store, id, {
    did: 'shared',
    contentType: 'SessionFolder',
    by: [by],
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
    give(store, idOf(account), folder, userAccountId, { editAccess, contributeAccess });
  });
  for (const id of removed) setShare(store, folder, id);
  // A group whose members may lose their access no longer passes the folder on to new ones.
  const isRemoved = (one: Account) => removed.includes(idOf(one));
  folder.groupIds = folder.groupIds?.filter((id) => !membersOf(store, id).some(isRemoved));
  return true;
}

const membersOf = (store: Store, groupId: number): Account[] =>
  accounts(store).filter(({ groups }) => groups.some(({ voucherId }) => voucherId === groupId));

/**
 * Gives all members of a group the right to view. Existing rights stay. Only the group's
 * administrator may do this.
 */
export function shareWithGroup(request: SignedInRequest, folder: Folder): boolean {
  const { account, store } = request;
  const id = numberField(request, 'nvId');
  const group = account.groups.find(({ voucherId }) => voucherId === id);
  if (!group?.voucherAdmin) return false;
  folder.shareSubFolders = true;
  folder.groupIds = [...new Set([...(folder.groupIds ?? []), id])];
  for (const member of membersOf(store, id)) inviteMember(store, folder, member);
  return true;
}

function inviteMember(store: Store, folder: Folder, member: Account): void {
  const { authorId } = folder;
  if (idOf(member) !== authorId) invite(store, authorId, folder, idOf(member), NO_RIGHTS);
}

/** Gives a new member of a group the folders that were shared with the group before. */
export function findGroupFolders(store: Store, member: Account, groupId: number): void {
  for (const folder of folders(store)) {
    if (folder.groupIds?.includes(groupId)) inviteMember(store, folder, member);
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
    invite(store, idOf(account), folder, user.userAccountId, rights);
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
  for (const { sessionFolderId, by, editAccess, contributeAccess } of own) {
    const folder = folderById(store, sessionFolderId);
    if (folder) invite(store, by, folder, idOf(newcomer), { editAccess, contributeAccess });
  }
  drop(list, (one) => own.includes(one));
}
