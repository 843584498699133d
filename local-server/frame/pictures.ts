import { type Actions, numberField, type SignedInRequest, text } from '../action.ts';
import { accessToAccount } from '../person.ts';
import { collection, type Store } from '../store.ts';

/** A portrait that somebody chose, kept once for all sizes. */
interface Portrait {
  userAccountId: number;
  /** The address without size and ending: "/users/7/profile/k2x". */
  place: string;
  /** Base64 text of the PNG. */
  image: string;
}

const portraits = collection<Portrait>('portraits', () => [], 'userAccountId');

const PNG = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]);

/** The chosen portrait at an address such as "users/7/profile/k2x-80_thumb.jpg". */
export function chosenPortrait(path: string, store: Store): Buffer | undefined {
  const place = /^\/?(users\/\d+\/profile\/\w+)-\d+(?:_thumb)?\.jpg$/.exec(path)?.[1];
  const portrait = place && portraits(store).find((one) => one.place === `/${place}`);
  return portrait ? Buffer.from(portrait.image, 'base64') : undefined;
}

/** People change their own portrait only, and no pupil that of the class; the reply is its address, or the account without one. */
function setProfileImage(request: SignedInRequest): unknown {
  const { account, fields, person, store } = request;
  const { user } = account;
  if (accessToAccount(person, numberField(request, 'userAccountId')) !== 'owner') return 'error';
  const list = portraits(store);
  const removeOld = () => {
    const old = list.findIndex((one) => one.userAccountId === user.userAccountId);
    if (old >= 0) list.splice(old, 1);
  };
  if (fields.get('clearImage') === 'true') {
    removeOld();
    Object.assign(user, { portraitSrc: '', hasProfileImage: false });
    return JSON.stringify(user);
  }
  const image = fields.get('imageDataString') ?? '';
  if (!Buffer.from(image.slice(0, 12), 'base64').subarray(0, PNG.length).equals(PNG))
    return 'error';
  removeOld();
  const place = `/users/${user.userAccountId}/profile/${Date.now().toString(36)}`;
  list.push({ userAccountId: user.userAccountId, place, image });
  Object.assign(user, { portraitSrc: `${place}-120.jpg`, hasProfileImage: true });
  return user['portraitSrc'];
}

export const pictureActions: Actions = {
  'corvane/UserProfile/S3SetProfileImage.do': text(setProfileImage),
};
