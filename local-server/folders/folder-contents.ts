import { planById, type PlanRecord, plans, rightsIn } from '../planner/plan-store.ts';
import { type Account, accountById } from '../samples/accounts.ts';
import { sketches, sketchRecord } from '../sketches/sketch.ts';
import type { Store } from '../store.ts';
import { type Folder, folderRecord, folders, foldersIn, homeOf, partIn } from './folder-tree.ts';
import { type ReceivedPlan, receivedPlan, receivedPlans, senderOf } from './received-plans.ts';

/** Who reads: the account, or one pupil of it, who finds only what is theirs. */
export interface Reader {
  account: Account;
  pupilId?: number;
}

interface Item {
  sessionFolderId?: number;
  userProfileId?: number;
}

/** All that a reader finds in a folder that they may see. */
export function contentsOf(store: Store, id: number, reader: Reader): object {
  const { account, pupilId } = reader;
  const isHere = (item: Item) =>
    item.sessionFolderId === id && (!pupilId || item.userProfileId === pupilId);
  const listed = (folder: Folder) => ({
    ...folderRecord(store, folder, account),
    parentSessionFolderId: id,
  });
  return {
    folders: pupilId ? [] : foldersIn(store, id, account).map(listed),
    sessions: [
      ...plans(store)
        .filter((plan) => isHere(plan) && !isEmptyClipboard(plan, account))
        .map((plan) => ({ ...planEntry(plan, id), ...rightsIn(store, plan, account) })),
      ...(pupilId ? [] : linkedPlans(store, id, account)),
    ],
    media: sketches(store)
      .filter(isHere)
      .map((sketch) => sketchRecord(store, sketch)),
  };
}

/** A clipboard is a plan like any other, once it holds something. */
function isEmptyClipboard(plan: PlanRecord, { profiles, user }: Account): boolean {
  const clipboards = [user['clipboardId'], ...profiles.map(({ clipboardId }) => clipboardId)];
  return (
    !plan['sessionPractices']?.length && clipboards.map(Number).includes(plan['sessionEntityId'])
  );
}

/** The link by which somebody finds a plan: none where it stands in their own tree anyway. */
export function linkTo(store: Store, plan: PlanRecord, account: Account): ReceivedPlan | undefined {
  if (partIn(store, plan['sessionFolderId'], account)) return undefined;
  return receivedPlan(store, plan['sessionEntityId'], account.user.userAccountId);
}

const placeOfLink = (store: Store, { sessionFolderId: id }: ReceivedPlan, account: Account) =>
  id && partIn(store, id, account) ? id : homeOf(account);

function linkedPlans(store: Store, id: number, account: Account): PlanRecord[] {
  return receivedPlans(store).flatMap((link) => {
    const plan = planById(store, link.sessionEntityId);
    const isHere = plan && linkTo(store, plan, account) === link;
    if (!isHere || placeOfLink(store, link, account) !== id) return [];
    const rights = rightsIn(store, plan, account);
    return [{ ...planEntry(plan, id), ...rights, receivedFrom: senderOf(store, link) }];
  });
}

/** Takes everybody's things home from where they have no part any more. */
export function bringHome(store: Store): void {
  const placeOf = (id: number, authorId: number) => {
    const author = accountById(store, authorId);
    return !author || partIn(store, id, author) ? id : homeOf(author);
  };
  for (const folder of folders(store)) {
    const place = placeOf(folder.parentSessionFolderId, folder.authorId);
    if (place === folder.parentSessionFolderId) continue;
    folder.parentSessionFolderId = place;
    // What others have in it may be out of their reach by now.
    return bringHome(store);
  }
  for (const plan of plans(store)) {
    plan['sessionFolderId'] = placeOf(plan['sessionFolderId'], plan['ownerId']);
  }
  for (const sketch of sketches(store)) {
    sketch.sessionFolderId = placeOf(sketch.sessionFolderId, sketch.authorId);
  }
}

/** As folders name it: with a slash before it. */
const directoryOf = ({ directory }: PlanRecord) =>
  directory && `/${String(directory).replace(/^\//, '')}`;

/** What somebody's own tree adds to a plan: its place there, and who sent it. */
export function placing(store: Store, plan: PlanRecord, account: Account): PlanRecord {
  const link = linkTo(store, plan, account);
  return {
    sessionFolderId: link ? placeOfLink(store, link, account) : plan['sessionFolderId'],
    modifiedTime: plan['modifiedMillis'],
    directory: directoryOf(plan),
    ...(link && { receivedFrom: senderOf(store, link) }),
  };
}

/** A plan as lists carry it. Its texts are whole: the app saves them again from here. */
export function planEntry(plan: PlanRecord, sessionFolderId: number): PlanRecord {
  const { sections: _1, sessionPractices: _2, editors: _3, viewers: _4, ...entry } = plan;
  const { purpose = '', shortStory = '', longStory = '', title = '' } = entry;
  const modifiedTime = entry['modifiedTime'] ?? entry['modifiedMillis'];
  const texts = { title, purpose, shortStory, longStory };
  return { ...entry, ...texts, modifiedTime, directory: directoryOf(plan), sessionFolderId };
}
