import { type Actions, numberField, type SignedInRequest, text } from '../action.ts';
import { isPng } from '../incoming.ts';
import { accessToAccount, isOwner } from '../person.ts';
import { collection, drop, type Store } from '../store.ts';

/** A portrait that somebody chose, kept once for all sizes. */
interface Portrait {
  userAccountId: number;
  /** The address without size and ending: "/users/7/profile/k2x". */
  place: string;
  /** Base64 text of the PNG. */
  image: string;
}

const portraits = collection<Portrait>('portraits', () => [], 'userAccountId');

/** The chosen portrait at an address such as "users/7/profile/k2x-80_thumb.jpg". */
export function chosenPortrait(path: string, store: Store): Buffer | undefined {
  const place = /^\/?(users\/\d+\/profile\/\w+)-\d+(?:_thumb)?\.jpg$/.exec(path)?.[1];
  const portrait = place && portraits(store).find((one) => one.place === `/${place}`);
  return portrait ? Buffer.from(portrait.image, 'base64') : undefined;
}

/**
 * People change their own portrait only, and no pupil that of the class; the reply is its address, or the
 * account without one.
 */
function setProfileImage(request: SignedInRequest): unknown {
  const { account, fields, person, store } = request;
  const { user } = account;
  if (!isOwner(accessToAccount(person, numberField(request, 'userAccountId')))) return 'error';
  const list = portraits(store);
  const removeOld = () => drop(list, (one) => one.userAccountId === user.userAccountId);
  if (fields.get('clearImage') === 'true') {
    removeOld();
    Object.assign(user, { portraitSrc: '', hasProfileImage: false });
    return JSON.stringify(user);
  }
  const image = fields.get('imageDataString');
  if (!isPng(image)) return 'error';
  removeOld();
  const place = `/users/${user.userAccountId}/profile/${Date.now().toString(36)}`;
  list.push({ userAccountId: user.userAccountId, place, image });
  Object.assign(user, { portraitSrc: `${place}-120.jpg`, hasProfileImage: true });
  return user['portraitSrc'];
}

export const pictureActions: Actions = {
  'corvane/UserProfile/S3SetProfileImage.do': text(setProfileImage),
};
