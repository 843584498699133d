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

/** Shares for people who don't have an account yet. */
const invitations = collection<Rights & { email: string; sessionFolderId: number; by: number }>(
  'folderInvitations',
  () => [],
  'by',
);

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
  else if (hasAccess(store, folder, id)) {
    folder.shares.push({ userAccountId: id, ...NO_RIGHTS, noAccess: true });
  }
}

/** Whether a user has access to a folder through a folder above it or a group. */
function hasAccess(store: Store, folder: Folder, id: number): boolean {
  const account = accountById(store, id);
  return !!account && !!shareOf(store, folder, account);
}

const isBelow = (store: Store, one: Folder, folder: Folder) =>
  wayUp(store, one.parentSessionFolderId).includes(folder);

function give(store: Store, by: number, folder: Folder, id: number, rights: Rights): void {
  const isNew = !sharesOf(store, folder).some(({ userAccountId }) => userAccountId === id);
  setShare(store, folder, id, rights);
  if (isNew) tellOfShare(store, by, folder, id);
}

/** Gives rights to somebody who was invited by email; those who may do more keep their rights. */
function invite(store: Store, by: number, folder: Folder, id: number, rights: Rights): void {
  const known = sharesOf(store, folder).find(({ userAccountId }) => userAccountId === id);
  if (!known || levelOf(rights) > levelOf(known)) setShare(store, folder, id, rights, true);
  if (!known) tellOfShare(store, by, folder, id);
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
  return true;
}

/**
 * Gives all members of a group the right to view. Existing rights stay. Only the group's
 * administrator may do this.
 */
export function shareWithGroup(request: SignedInRequest, folder: Folder): boolean {
  const { account, store } = request;
  const id = numberField(request, 'nvId');
  const isMember = ({ groups }: Account) => groups.some(({ voucherId }) => voucherId === id);
  const group = account.groups.find(({ voucherId }) => voucherId === id);
  if (!group?.voucherAdmin) return false;
  folder.shareSubFolders = true;
  const known = new Set([
    idOf(account),
    ...sharesOf(store, folder).map((share) => share.userAccountId),
  ]);
  for (const member of accounts(store).filter(isMember)) {
    const userAccountId = idOf(member);
    if (!known.has(userAccountId)) give(store, idOf(account), folder, userAccountId, NO_RIGHTS);
  }
  return true;
}

/** Gives several people the same rights and sends them an email, also those without an account. */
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
 * Gives a new user the folders that were shared with their email address before they registered.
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
