import { mayChange } from '../../src/app/folders/folder-rights.ts';
import { numberField, type SignedInRequest } from '../action.ts';
import type { SignedInPerson, Person } from '../person.ts';
import { clipboardsOf } from '../planner/clipboards.ts';
import type { PlanRecord } from '../planner/plan-record.ts';
import { plans, planSummary } from '../planner/plan-store.ts';
import { accessToPlan, planFor } from '../planner/rights.ts';
import { type Account, accountById, accounts, personById } from '../samples/accounts.ts';
import { accessToSketch } from '../sketches/rights.ts';
import type { Sketch } from '../sketches/sketch-record.ts';
import { sketches, sketchRecord } from '../sketches/sketch.ts';
import type { Store } from '../store.ts';
import {
  accessToFolder,
  folderRecord,
  folders,
  foldersIn,
  homeOf,
  accessInOwnTree,
  visibleFolderId,
  pathToRoot,
} from './folder-tree.ts';
import type { Folder } from './folder.ts';
import { type ReceivedPlan, receivedPlan } from './received-plans.ts';

/**
 * Returns what the person can see in a folder. With `pupilId`, only the plans and drawings of that
 * pupil.
 */
export function contentsOf(person: SignedInPerson, id: number, pupilId?: number): object {
  const { account, store } = person;
  const clipboards = clipboardsOf(person);
  // An empty clipboard isn't listed.
  const isEmpty = (plan: PlanRecord) =>
    !plan['sessionPractices']?.length && clipboards.includes(plan['sessionEntityId']);
  const isHere = ({ sessionFolderId, userProfileId }: PlanRecord | Sketch, authorId: number) =>
    visibleFolderId(store, sessionFolderId, authorId, account) === id &&
    (!pupilId || userProfileId === pupilId);
  const listed = (folder: Folder) => ({
    ...folderRecord(store, folder, account),
    parentSessionFolderId: id,
  });
  const isOpen = ({ sessionFolderId }: Folder) => !!accessToFolder(person, sessionFolderId);
  // A list of one pupil's content leaves out what the whole class has received, except for pupils.
  const isLinked = (plan: PlanRecord) =>
    (!pupilId || !!person.pupil) &&
    folderIdOfLink(store, linkTo(store, plan, account), account) === id;
  return {
    folders: pupilId ? [] : foldersIn(store, id, account).filter(isOpen).map(listed),
    sessions: plans(store)
      .filter((plan) => (isHere(plan, plan.ownerId) && !isEmpty(plan)) || isLinked(plan))
      .filter((plan) => accessToPlan(person, plan))
      .map((plan) => ({ ...planEntry(person, plan), sessionFolderId: id })),
    media: sketches(store)
      .filter((sketch) => isHere(sketch, sketch.authorId) && accessToSketch(person, sketch))
      .map((sketch) => ({ ...sketchRecord(store, sketch), sessionFolderId: id })),
  };
}

/**
 * Returns the link through which a user finds a received plan, or undefined if the plan lies in the
 * user's own folder tree.
 */
export function linkTo(store: Store, plan: PlanRecord, account: Account): ReceivedPlan | undefined {
  const link = receivedPlan(store, plan['sessionEntityId'], account.user.userAccountId);
  return link && !accessInOwnTree(store, plan['sessionFolderId'], account) ? link : undefined;
}

function folderIdOfLink(
  store: Store,
  link: ReceivedPlan | undefined,
  account: Account,
): number | undefined {
  const id = link?.sessionFolderId;
  return id && accessInOwnTree(store, id, account) ? id : link && homeOf(account);
}

/**
 * Moves the content of deleted folders and their subfolders to its owners' personal folders, except
 * from subfolders to which the owner still has access.
 */
export function moveToPersonalFolders(store: Store): void {
  const homes = accounts(store).map(homeOf);
  const isLost = (id: number) =>
    !homes.includes(pathToRoot(store, id).at(-1)?.parentSessionFolderId ?? id);
  const newFolderId = (id: number, authorId: number) => {
    const author = accountById(store, authorId);
    return author && isLost(id) && !accessInOwnTree(store, id, author) ? homeOf(author) : id;
  };
  for (const plan of plans(store)) {
    plan['sessionFolderId'] = newFolderId(plan['sessionFolderId'], plan['ownerId']);
  }
  for (const sketch of sketches(store)) {
    sketch.sessionFolderId = newFolderId(sketch.sessionFolderId, sketch.authorId);
  }
  const folderIds = folders(store).map((one) =>
    newFolderId(one.parentSessionFolderId, one.authorId),
  );
  folders(store).forEach((one, index) => (one.parentSessionFolderId = folderIds[index]));
}

/** Folders expect a leading slash. */
const directoryOf = ({ directory }: PlanRecord) =>
  directory && `/${String(directory).replace(/^\//, '')}`;

/**
 * Returns the fields of a plan that depend on the user: its folder, who sent it, and the user's
 * rights.
 */
export function fieldsForReader(person: Person, plan: PlanRecord): PlanRecord {
  const { account, store } = person;
  const link = account && linkTo(store, plan, account);
  const access = accessToPlan(person, plan);
  return {
    directory: directoryOf(plan),
    sessionFolderId:
      (link && folderIdOfLink(store, link, account)) ??
      visibleFolderId(store, plan['sessionFolderId'], plan['ownerId'], account),
    // Always set, because some stored plans still have another reader's value.
    receivedFrom: link && personById(store, link.senderId),
    canEdit: mayChange(access),
    canView: !!access,
  };
}

/**
 * Returns a plan as lists contain it. Its texts must be complete, because the app saves them again
 * from there.
 */
export function planEntry(person: Person, plan: PlanRecord): PlanRecord {
  const entry = planSummary(plan);
  const { purpose = '', shortStory = '', longStory = '', title = '' } = entry;
  const modifiedTime = entry['modifiedTime'] ?? entry['modifiedMillis'];
  const texts = { title, purpose, shortStory, longStory };
  return { ...entry, ...texts, modifiedTime, ...fieldsForReader(person, plan) };
}

/** Returns a plan as lists contain it, or an empty text if the user may not see it. */
export function onePlan(request: SignedInRequest): unknown {
  const plan = planFor(request.person, numberField(request, 'seId'));
  return plan ? planEntry(request.person, plan) : '';
}
