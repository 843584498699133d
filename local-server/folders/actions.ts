import { type Access, mayAdd, mayChange } from '../../src/app/folders/folder-rights.ts';
import {
  type Actions,
  json,
  numberField,
  openText,
  Reply,
  type SignedInRequest,
  text,
} from '../action.ts';
import { accessToAccount, isOwner, type SignedInPerson, owns } from '../person.ts';
import type { PlanRecord } from '../planner/plan-record.ts';
import { planById, removePlan } from '../planner/plan-store.ts';
import { planFor } from '../planner/rights.ts';
import { accountById } from '../samples/accounts.ts';
import { removeUnshown } from '../sketches/actions.ts';
import { collection, drop, newId } from '../store.ts';
import { moveToPersonalFolders, contentsOf, linkTo, onePlan } from './folder-contents.ts';
import { folderIcon } from './folder-icons.ts';
import {
  accessToFolder,
  folderFor,
  folderRecord,
  folders,
  foldersIn,
  grantedAccess,
  homeOf,
  isAmongOwn,
  mayMoveTo,
  parentFor,
  accessInOwnTree,
  personalFolder,
  visibleFolderId,
  pathToRoot,
} from './folder-tree.ts';
import type { Folder } from './folder.ts';
import { receivedPlan, receivedPlans } from './received-plans.ts';
import { shareFolder, shareWithGroup, shareWithPeople } from './sharing.ts';

/** The main server answers refused and failed requests with an empty text. */
const REFUSED = '';

const idOf = ({ account }: SignedInRequest) => account.user.userAccountId;

/**
 * Whether the user may change the account. Pupils may not move or remove plans that their class has
 * received.
 */
const isOwnAccount = (request: SignedInRequest) =>
  isOwner(accessToAccount(request.person, idOf(request)));

function search(request: SignedInRequest): string {
  const { account, person } = request;
  const id = numberField(request, 'sfId');
  const asked = numberField(request, 'upId') || undefined;
  const own = person.pupil?.userProfileId;
  if (!accessToFolder(person, id) || (own && asked && asked !== own)) return REFUSED;
  const pupilId = id === homeOf(account) ? (own ?? asked) : undefined;
  return JSON.stringify(contentsOf(person, id, pupilId));
}

function find(request: SignedInRequest): object {
  const { account, store } = request;
  const isHome = numberField(request, 'sfId') === homeOf(account);
  const folder = named(request);
  if (!isHome && !folder) return {};
  return { folder: folder ? folderRecord(store, folder, account) : personalFolder(account) };
}

/** Returns the folder in the request if the user may see it or, with `may`, has that right. */
const named = (request: SignedInRequest, may?: (access?: Access) => boolean) =>
  folderFor(request.person, numberField(request, 'sfId'), may);

const textsIn = ({ fields }: SignedInRequest) => ({
  folderName: (fields.get('fn') ?? '').trim(),
  description: (fields.get('description') ?? '').trim(),
});

function createFolder(request: SignedInRequest): unknown {
  const { account, person, store } = request;
  const parentSessionFolderId = numberField(request, 'psfId');
  const texts = textsIn(request);
  // Pupils share one account and can't create folders in it.
  if (person.pupil || !mayAdd(accessToFolder(person, parentSessionFolderId))) return REFUSED;
  if (!texts.folderName) return REFUSED;
  const folder: Folder = {
    sessionFolderId: newId(store),
    parentSessionFolderId,
    ...texts,
    authorId: idOf(request),
    icon: '',
    live: false,
    shareSubFolders: true,
    shares: [],
  };
  folders(store).push(folder);
  return folderRecord(store, folder, account);
}

function updateFolder(request: SignedInRequest): unknown {
  const { account, store } = request;
  const folder = named(request);
  const texts = textsIn(request);
  if (!folder || !texts.folderName) return REFUSED;
  const isRenamed =
    texts.folderName !== folder.folderName || texts.description !== folder.description;
  if (isRenamed && !named(request, mayChange)) return REFUSED;
  const parent = numberField(request, 'psfId');
  if (parent !== parentFor(store, folder, account) && !moveFolder(request.person, folder, parent)) {
    return REFUSED;
  }
  Object.assign(folder, texts);
  return folderRecord(store, folder, account);
}

/**
 * Moves a folder for everybody if the user may do that. Otherwise only the user's own folder tree
 * changes.
 */
function moveFolder(person: SignedInPerson, folder: Folder, parent: number): boolean {
  const { account, store } = person;
  const { authorId, parentSessionFolderId: above, sessionFolderId } = folder;
  const id = account.user.userAccountId;
  if (!isOwner(accessToAccount(person, id)) || !mayAdd(accessToFolder(person, parent)))
    return false;
  if (pathToRoot(store, parent).includes(folder)) return false;
  const mayEdit = (one: number) => mayChange(accessInOwnTree(store, one, account));
  const isOwn = isOwner(accessInOwnTree(store, sessionFolderId, account));
  const mayMove = isOwn || (mayEdit(above) && mayEdit(sessionFolderId));
  if (mayMove && mayMoveTo(person, parent, authorId, above)) {
    folder.parentSessionFolderId = parent;
    return true;
  }
  const isFoundThere = parentFor(store, folder, account) === above;
  if (isFoundThere || !isAmongOwn(store, parent, account)) return false;
  folder.keptIn = { ...folder.keptIn, [id]: parent };
  return true;
}

/**
 * Deletes a folder. The subfolders that its owner finds in it prevent that, except those of people
 * who no longer have access to it. Everything in the folder moves to its owners' personal folders.
 */
function deleteFolder(request: SignedInRequest): string {
  const { account, store } = request;
  const folder = named(request, isOwner);
  if (!folder) return REFUSED;
  const { sessionFolderId: id } = folder;
  const isUsed = ({ authorId, parentSessionFolderId }: Folder) => {
    const author = accountById(store, authorId);
    return parentSessionFolderId === id && !!author && !!grantedAccess(store, id, author);
  };
  if (foldersIn(store, id, account).some(isUsed)) return REFUSED;
  drop(folders(store), (one) => one === folder);
  moveToPersonalFolders(store);
  return 'deleted';
}

function alterLive(request: SignedInRequest): string {
  const { account, fields, store } = request;
  const folder = named(request, mayChange);
  if (!folder) return REFUSED;
  folder.live = fields.get('live') === 'true';
  return JSON.stringify(folderRecord(store, folder, account));
}

function share(request: SignedInRequest): unknown {
  const { account, fields, store } = request;
  const folder = named(request, isOwner);
  if (!folder) return REFUSED;
  if (!fields.has('nvId')) return shareFolder(request, folder) ? 'shared' : REFUSED;
  return shareWithGroup(request, folder) ? folderRecord(store, folder, account) : REFUSED;
}

/** Moves a plan. If the user has received it from somebody else, only the link to it moves. */
function movePlan(request: SignedInRequest): string {
  const { account, person, store } = request;
  const plan = planFor(person, numberField(request, 'seId'));
  const folder = numberField(request, 'mtId');
  if (!plan || !mayAdd(accessToFolder(person, folder))) return REFUSED;
  const { ownerId, sessionFolderId } = plan;
  const link = isOwnAccount(request) && linkTo(store, plan, account);
  if (link) link.sessionFolderId = folder;
  else if (mayManage(person, plan) && mayMoveTo(person, folder, ownerId, sessionFolderId)) {
    const isInFolder = visibleFolderId(store, sessionFolderId, ownerId, account) === folder;
    if (!isInFolder) plan['sessionFolderId'] = folder;
  } else return REFUSED;
  return 'moved';
}

/** Whether the user may move and delete a plan; the right to edit it isn't enough. */
const mayManage = (person: SignedInPerson, plan: PlanRecord): boolean =>
  owns(person, plan['ownerId'], plan['userProfileId']) ||
  mayChange(accessToFolder(person, plan['sessionFolderId']));

function deletePlan(request: SignedInRequest): string {
  const { person, store } = request;
  const plan = planFor(person, numberField(request, 'seId'));
  if (!plan || !mayManage(person, plan)) return REFUSED;
  removePlan(store, plan);
  removeUnshown(store);
  return 'deleted';
}

/** Removes a received plan from the user's folders. The sender keeps it. */
function dropReceivedPlan(request: SignedInRequest): string {
  const { store } = request;
  const id = numberField(request, 'seId');
  const link = receivedPlan(store, id, idOf(request));
  if (!link || !isOwnAccount(request)) return REFUSED;
  drop(receivedPlans(store), (one) => one === link);
  const plan = planById(store, id);
  for (const list of ['editors', 'viewers']) {
    if (plan?.[list]) plan[list] = plan[list].filter((one: number) => one !== idOf(request));
  }
  return 'removed';
}

/** Clubs that have entered the camera maker's competition. */
export const competitionEntries = collection<Record<string, string>>(
  'competitionEntries',
  () => [],
);

export const folderActions: Actions = {
  'drills/OrvelRegistration.do': text(({ fields, store }) => {
    if (!fields.get('clubName') || !fields.get('email')) return REFUSED;
    competitionEntries(store).push(Object.fromEntries(fields));
    return 'registered';
  }),
  'drills/Docs/FolderSearch.do': text(search),
  'drills/Docs/FindFolder.do': json(find),
  'drills/MyStuff/CreateFolder.do': json(createFolder),
  'drills/MyStuff/UpdateFolder.do': json(updateFolder),
  'drills/MyStuff/DeleteFolder.do': text(deleteFolder),
  'drills/MyStuff/AlterFolderLive.do': text(alterLive),
  'drills/MyStuff/ShareFolder.do': text(share),
  'drills/ShareMembersAndNonMembers.do': text(shareWithPeople),
  'drills/MyStuff/MoveSession.do': text(movePlan),
  'drills/MyStuff/DeleteSession.do': text(deletePlan),
  'drills/DeleteSession.do': text(dropReceivedPlan),
  'drills/JSON/Session.do': json(onePlan),
  'drills/folderIcons/*': openText(({ pathParams: [name] }) => {
    const picture = folderIcon(name);
    return picture
      ? new Reply(picture, 200, { 'content-type': 'image/svg+xml' })
      : new Reply('', 404);
  }),
};
