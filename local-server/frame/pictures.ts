import { type Actions, numberField, type SignedInRequest, text } from '../action.ts';
import { isPng } from '../incoming.ts';
import { accessToAccount, isOwner } from '../person.ts';
import { collection, drop, type Store } from '../store.ts';

/** A portrait chosen by a user. All sizes use the same picture. */
interface Portrait {
  userAccountId: number;
  /** Its address without size and extension, such as "/users/7/profile/k2x". */
  place: string;
  /** A PNG in Base64. */
  image: string;
}

const portraits = collection<Portrait>('portraits', () => [], 'userAccountId');

/** Returns the portrait at an address such as "users/7/profile/k2x-80_thumb.jpg". */
export function chosenPortrait(path: string, store: Store): Buffer | undefined {
  const place = /^\/?(users\/\d+\/profile\/\w+)-\d+(?:_thumb)?\.jpg$/.exec(path)?.[1];
  const portrait = place && portraits(store).find((one) => one.place === `/${place}`);
  return portrait ? Buffer.from(portrait.image, 'base64') : undefined;
}

/**
 * Sets or removes the portrait of the user's own account; pupils can't change that of their class.
 * Returns the new address, or the account after removing the portrait.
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
