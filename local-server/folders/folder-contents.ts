import { type PlanRecord, plans, rightsIn } from '../planner/plan-store.ts';
import type { Account } from '../samples/accounts.ts';
import { sketches, sketchRecord } from '../sketches/sketch.ts';
import type { Store } from '../store.ts';
import { folderRecord, foldersIn, placeFor } from './folder-tree.ts';
import { receivedPlan, receivedPlans, senderOf } from './received-plans.ts';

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
  return {
    folders: pupilId
      ? []
      : foldersIn(store, id, account).map((folder) => folderRecord(store, folder, account)),
    sessions: [...ownPlans(store, id, reader), ...(pupilId ? [] : linkedPlans(store, id, account))],
    media: sketchesIn(store, id, reader),
  };
}

/** Whether a reader finds the item in that folder; the own ones never get lost with their folder. */
function liesIn(store: Store, id: number, item: Item, isOwn: boolean, reader: Reader): boolean {
  if (reader.pupilId && item.userProfileId !== reader.pupilId) return false;
  const place = isOwn
    ? placeFor(store, item.sessionFolderId, reader.account)
    : item.sessionFolderId;
  return place === id;
}

function ownPlans(store: Store, id: number, reader: Reader): PlanRecord[] {
  const { user, profiles } = reader.account;
  const clipboards = [user['clipboardId'], ...profiles.map(({ clipboardId }) => clipboardId)];
  // A clipboard is a plan like any other, once it holds something.
  const isClipboard = (plan: PlanRecord) =>
    clipboards.some((one) => Number(one) === plan['sessionEntityId']);
  return plans(store)
    .filter((plan) => !isClipboard(plan) || plan['sessionPractices']?.length)
    .filter((plan) => liesIn(store, id, plan, plan['ownerId'] === user.userAccountId, reader))
    .map((plan) => ({ ...planEntry(plan, id), ...rightsIn(store, plan, reader.account) }));
}

function sketchesIn(store: Store, id: number, reader: Reader): object[] {
  const { userAccountId } = reader.account.user;
  return sketches(store)
    .filter((sketch) => liesIn(store, id, sketch, sketch.authorId === userAccountId, reader))
    .map((sketch) => ({ ...sketchRecord(store, sketch), sessionFolderId: id }));
}

function linkedPlans(store: Store, id: number, account: Account): PlanRecord[] {
  return receivedPlans(store)
    .filter(({ userAccountId }) => userAccountId === account.user.userAccountId)
    .filter(({ sessionFolderId }) => placeFor(store, sessionFolderId, account) === id)
    .flatMap((link) => {
      const plan = plans(store).find((one) => one['sessionEntityId'] === link.sessionEntityId);
      if (!plan) return [];
      const rights = rightsIn(store, plan, account);
      return [{ ...planEntry(plan, id), ...rights, receivedFrom: senderOf(store, link) }];
    });
}

/** As folders name it: with a slash before it. */
const directoryOf = ({ directory }: PlanRecord) =>
  directory && `/${String(directory).replace(/^\//, '')}`;

/** What somebody's own tree adds to a plan: its place there, and who sent it. */
export function placing(store: Store, plan: PlanRecord, account: Account): PlanRecord {
  const { userAccountId } = account.user;
  const more = { modifiedTime: plan['modifiedMillis'], directory: directoryOf(plan) };
  const link = receivedPlan(store, plan['sessionEntityId'], userAccountId);
  if (link) {
    const sessionFolderId = placeFor(store, link.sessionFolderId, account);
    return { sessionFolderId, ...more, receivedFrom: senderOf(store, link) };
  }
  const isOwn = plan['ownerId'] === userAccountId;
  const { sessionFolderId } = plan;
  return {
    sessionFolderId: isOwn ? placeFor(store, sessionFolderId, account) : sessionFolderId,
    ...more,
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
