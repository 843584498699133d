import { type Actions, numberField, type SignedInRequest, text } from '../action.ts';
import { isPng } from '../incoming.ts';
import { accessToAccount, isOwner } from '../person.ts';
import type { Account } from '../samples/accounts.ts';
import { pictureFiles, storePicture } from '../storage/picture-files.ts';
import { removeStored, storedFile } from '../storage/stored-files.ts';
import type { Store } from '../store.ts';

/**
 * Returns the file of the portrait at an address such as "users/7/profile/k2x-80_thumb.jpg". All
 * sizes are the same picture.
 */
export const chosenPortrait = (path: string, store: Store): string | undefined =>
  storedFile(store, pictureFiles.portrait(path));

export const removePortrait = (store: Store, { user }: Account): void =>
  removeStored(store, pictureFiles.portrait(String(user['portraitSrc'])));

/**
 * Sets or removes the portrait of the user's own account; pupils can't change that of their class.
 * Returns the new address, or the account after removing the portrait.
 */
function setProfileImage(request: SignedInRequest): unknown {
  const { account, fields, person, store } = request;
  const { user } = account;
  if (!isOwner(accessToAccount(person, numberField(request, 'userAccountId')))) return 'error';
  if (fields.get('clearImage') === 'true') {
    removePortrait(store, account);
    Object.assign(user, { portraitSrc: '', hasProfileImage: false });
    return JSON.stringify(user);
  }
  const image = fields.get('imageDataString');
  if (!isPng(image)) return 'error';
  removePortrait(store, account);
  const portraitSrc = `/users/${user.userAccountId}/profile/${Date.now().toString(36)}-120.jpg`;
  storePicture(store, pictureFiles.portrait(portraitSrc), image);
  Object.assign(user, { portraitSrc, hasProfileImage: true });
  return portraitSrc;
}

export const pictureActions: Actions = {
  'corvane/UserProfile/S3SetProfileImage.do': text(setProfileImage),
};
