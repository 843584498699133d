import { readFileSync } from 'node:fs';
import {
  json,
  numberField,
  openText,
  Reply,
  text,
  type Actions,
  type SignedInRequest,
} from '../action.ts';
import { joinGroup } from '../folders/sharing.ts';
import { isPng } from '../incoming.ts';
import { clipboardsOf } from '../planner/clipboards.ts';
import { plans } from '../planner/plan-store.ts';
import { type Account, accounts } from '../samples/accounts.ts';
import type { Group } from '../samples/groups.ts';
import { sketches } from '../sketches/sketch.ts';
import { pictureFiles, storePicture } from '../storage/picture-files.ts';
import { removeStored, storedFile } from '../storage/stored-files.ts';
import { newId, type Store } from '../store.ts';

/** Followed by the name of a picture that was chosen for a group. */
const PICTURES = '/drills/img/groupPictures/';

const groupOf = ({ groups }: Account, id: number) =>
  groups.find(({ noltVoucherId, voucherId }) => (noltVoucherId ?? voucherId) === id);

/** Whether an account administers a group of the member. */
export const leadsGroupOf = ({ groups }: Account, member: Account): boolean =>
  groups.some((one) => one.voucherAdmin && groupOf(member, one.noltVoucherId ?? one.voucherId));

/** Adds a member to a group. Only an administrator of the group can do this. */
export function addGroupMember(store: Store, by: Account, member: Account, id: number): void {
  const group = groupOf(by, id);
  if (!group?.voucherAdmin || groupOf(member, id)) return;
  joinGroup(store, member, { ...group, voucherAdmin: false, addedBy: by.user.userAccountId });
}

/** Changes a group in the records of all its members. Only an administrator may do this. */
function changeGroup(request: SignedInRequest, id: number, changes: Partial<Group>): string {
  if (!groupOf(request.account, id)?.voucherAdmin) return 'error';
  for (const member of accounts(request.store)) Object.assign(groupOf(member, id) ?? {}, changes);
  return 'success';
}

function rename(request: SignedInRequest): string {
  const title = (request.fields.get('nvTit') ?? '').trim();
  if (title.length < 4 || title.length > 100) return 'error';
  return changeGroup(request, numberField(request, 'nvId'), { title });
}

function changePicture(request: SignedInRequest): string {
  const { fields, store } = request;
  const image = fields.get('imageDataString');
  const kinds: Record<string, 'groupIcon' | 'bannerImage' | undefined> = {
    logo: 'groupIcon',
    banner: 'bannerImage',
  };
  const kind = kinds[fields.get('imageType') ?? ''];
  if (!isPng(image) || !kind) return 'error';
  const name = `${newId(store)}.png`;
  const id = numberField(request, 'noltvId');
  const former = String(groupOf(request.account, id)?.[kind]);
  const answer = changeGroup(request, id, { [kind]: PICTURES + name });
  if (answer === 'error') return answer;
  if (former.startsWith(PICTURES))
    removeStored(store, pictureFiles.group(former.slice(PICTURES.length)));
  storePicture(store, pictureFiles.group(name), image);
  return answer;
}

/** Returns what the members of a group created and how often they signed in. */
function review(request: SignedInRequest): unknown {
  const { account, fields, store } = request;
  const id = numberField(request, 'nvId');
  if (!groupOf(account, id)?.voucherAdmin) return null;
  const [from, until] = ['startDate', 'endDate'].map((name) => {
    const [day, month, year] = (fields.get(name) ?? '').split('/').map(Number);
    return new Date(year, month - 1, day).getTime();
  });
  const isWithin = (time: number) => time >= from && time < until + 86_400_000;
  const members = accounts(store).filter((member) => groupOf(member, id));
  const stats = members.map((member) => {
    const own = ({ authorId }: { authorId?: unknown }) => authorId === member.user.userAccountId;
    const clipboards = clipboardsOf({ store, account: member });
    const made = plans(store).filter(
      (plan) => own(plan) && !clipboards.includes(plan.sessionEntityId),
    );
    return {
      userAccount: { fullName: member.user.fullName },
      sessions: made.filter((plan) => isWithin(plan['modifiedMillis'])).length,
      customPractices: sketches(store).filter((one) => own(one) && isWithin(one.created)).length,
      logins: (member.logins ?? []).filter(isWithin).length,
    };
  });
  const sum = (name: 'sessions' | 'customPractices' | 'logins') =>
    stats.reduce((total, member) => total + member[name], 0);
  const groupTotal = {
    sessions: sum('sessions'),
    customPractices: sum('customPractices'),
    logins: sum('logins'),
  };
  return { eachMemberStat: stats, groupTotal };
}

export const groupActions: Actions = {
  'drills/SaveNewNoltVtitle.do': text(rename),
  'corvane/Club/UploadVoucherImage.do': text(changePicture),
  'drills/ClubReview.do': json(review),
  'drills/img/groupPictures/*': openText(({ store, pathParams: [name] }) => {
    const picture = storedFile(store, pictureFiles.group(name));
    if (!picture) return new Reply('', 404);
    return new Reply(readFileSync(picture), 200, { 'content-type': 'image/png' });
  }),
};
