import { numberField, type SignedInRequest } from '../action.ts';
import { mailReceivers, receiversOf } from '../core/receivers.ts';
import { notify } from '../notifications/notifications.ts';
import { type Account, accountById, accounts } from '../samples/accounts.ts';
import { collection, type Store } from '../store.ts';
import { branchOf, type Folder, folderById, type Share } from './folder-tree.ts';

const idOf = ({ user }: Account) => user.userAccountId;

/** Folders that wait for people who have no account yet. */
const invitations = collection<
  Omit<Share, 'userAccountId'> & { email: string; sessionFolderId: number; by: number }
>('folderInvitations', () => [], 'by');

/** Writes an entry into the folder, and into those below it where they share as it does. */
function setShare(store: Store, folder: Folder, share: Share): void {
  for (const one of reached(store, folder)) {
    const others = one.shares.filter(({ userAccountId }) => userAccountId !== share.userAccountId);
    one.shares = one.authorId === share.userAccountId ? others : [...others, { ...share }];
  }
}

function removeShare(store: Store, folder: Folder, userAccountId: number): void {
  for (const one of reached(store, folder)) {
    one.shares = one.shares.filter((share) => share.userAccountId !== userAccountId);
  }
}

const reached = (store: Store, folder: Folder) =>
  folder.shareSubFolders ? branchOf(store, folder) : [folder];

/** Whoever may use a folder may use what is put into it, where its owner shares all below it. */
export function inheritShares(store: Store, folder: Folder, parentId: number): void {
  const parent = folderById(store, parentId);
  if (!parent) return;
  const owner = { userAccountId: parent.authorId, editAccess: true, contributeAccess: false };
  const known = new Set([folder.authorId, ...folder.shares.map((share) => share.userAccountId)]);
  const inherited = [owner, ...(parent.shareSubFolders ? parent.shares : [])];
  const fresh = inherited.filter(({ userAccountId }) => !known.has(userAccountId));
  if (parent.shareSubFolders) folder.shareSubFolders = true;
  for (const share of fresh) setShare(store, folder, share);
}

function give(store: Store, by: number, folder: Folder, share: Share): void {
  const isNew = !folder.shares.some(({ userAccountId }) => userAccountId === share.userAccountId);
  setShare(store, folder, share);
  if (!isNew) return;
  const { folderName, sessionFolderId } = folder;
  notify(store, share.userAccountId, {
    did: 'shared',
    contentType: 'SessionFolder',
    by: [by],
    folder: { sessionFolderId, folderName },
  });
}

/** The fields "name[0]", "name[1]" ... as numbers. */
function listed({ fields }: SignedInRequest, name: string): number[] {
  const values: number[] = [];
  for (let index = 0; fields.has(`${name}[${index}]`); index++) {
    values.push(Number(fields.get(`${name}[${index}]`)));
  }
  return values;
}

/** Sets or takes away the access of single people; false when one of them is nobody's account. */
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
    give(store, idOf(account), folder, { userAccountId, editAccess, contributeAccess });
  });
  for (const id of removed) removeShare(store, folder, id);
  return true;
}

/** All members of a group that the owner looks after become readers; nobody loses a higher level. */
export function shareWithGroup(request: SignedInRequest, folder: Folder): boolean {
  const { account, store } = request;
  const id = numberField(request, 'nvId');
  const isMember = ({ groups }: Account) => groups.some(({ voucherId }) => voucherId === id);
  const group = account.groups.find(({ voucherId }) => voucherId === id);
  if (!group?.voucherAdmin) return false;
  folder.shareSubFolders = true;
  const known = new Set([idOf(account), ...folder.shares.map((share) => share.userAccountId)]);
  for (const member of accounts(store).filter(isMember)) {
    const userAccountId = idOf(member);
    if (known.has(userAccountId)) continue;
    give(store, idOf(account), folder, {
      userAccountId,
      editAccess: false,
      contributeAccess: false,
    });
  }
  return true;
}

/** Gives people one level, and sends everybody a mail, also who has no account yet. */
export function shareWithPeople(request: SignedInRequest): string {
  const { account, fields, store } = request;
  const folder = folderById(store, numberField(request, 'sfId'));
  const receivers = receiversOf(request);
  const isForNobody = !receivers.known.length && !receivers.others.length;
  if (!folder || folder.authorId !== idOf(account) || isForNobody) return 'error';
  const level = fields.get('ars');
  const rights = {
    editAccess: level === 'canEdit',
    contributeAccess: level === 'canContribute',
  };
  for (const { user } of receivers.known) {
    give(store, idOf(account), folder, { userAccountId: user.userAccountId, ...rights });
  }
  const { sessionFolderId } = folder;
  for (const email of receivers.others) {
    invitations(store).push({ email, sessionFolderId, by: idOf(account), ...rights });
  }
  mailReceivers(request, receivers, folder.folderName);
  return 'success';
}

/** Who was invited by mail finds the folders as soon as there is an account for that address. */
export function findSharedFolders(store: Store, newcomer: Account): void {
  const list = invitations(store);
  const own = list.filter(({ email }) => email === newcomer.user.email.toLowerCase());
  for (const { sessionFolderId, by, editAccess, contributeAccess } of own) {
    const folder = folderById(store, sessionFolderId);
    const share = { userAccountId: idOf(newcomer), editAccess, contributeAccess };
    if (folder) give(store, by, folder, share);
  }
  list.splice(0, list.length, ...list.filter((one) => !own.includes(one)));
}
