import { json, numberField, text, type Actions, type SignedInRequest } from '../action.ts';
import { moveToPersonalFolders } from '../folders/folder-contents.ts';
import { removePortrait } from '../frame/pictures.ts';
import { isEmail } from '../incoming.ts';
import { accessToAccount, isOwner } from '../person.ts';
import { forgetHidden } from '../planner/plan-items.ts';
import { plans, removePlan } from '../planner/plan-store.ts';
import { accounts, type Account } from '../samples/accounts.ts';
import { signOutOthers } from '../sessions.ts';
import { removeSketch, removeUnshown } from '../sketches/actions.ts';
import { sketches } from '../sketches/sketch.ts';
import { drop, removeBelongings } from '../store.ts';
import { accountOf, isPassword, isShort } from './registration.ts';

/** Fields that the form for personal details may change. */
const DETAILS = [
  ...['address1', 'address2', 'address3', 'city', 'postCode', 'state', 'organisation'],
  ...['countryId', 'countryName', 'preferredGreeting', 'telNo', 'guardianEmail', 'notes'],
  ...['title', 'firstName', 'lastName', 'email', 'userName'],
];

const isOwn = (request: SignedInRequest, field: string) =>
  isOwner(accessToAccount(request.person, numberField(request, field)));

/** Trims the names, because the app sends the last name with a leading space. */
function setName({ user }: Account, firstName: string, lastName: string): void {
  const names = { firstName: firstName.trim(), lastName: lastName.trim() };
  Object.assign(user, names, { fullName: `${names.firstName} ${names.lastName}`.trim() });
}

function updateDetails(request: SignedInRequest): string {
  const { account, fields, store } = request;
  const { user } = account;
  const names = [fields.get('userName') ?? '', fields.get('email') ?? ''];
  if (!isOwn(request, 'userAccountId')) return 'error';
  if (![...DETAILS, 'referrers'].every((name) => isShort(fields.get(name)))) return 'error';
  // The user signs in with these and needs them to reset the password.
  if (['userName', 'email'].some((name) => fields.get(name)?.trim() === '')) return 'error';
  if (names.some((name) => (accountOf(store, name) ?? account) !== account)) return 'error: taken';
  for (const name of DETAILS) user[name] = fields.get(name) ?? user[name];
  user['referrersRaw'] = fields.get('referrers') ?? user['referrersRaw'];
  setName(account, user.firstName, user.lastName);
  return 'success';
}

/**
 * Changes either the password or the e-mail address, which is also the login name. A new name may
 * come with the address.
 */
function updateLogin(request: SignedInRequest): string {
  const { account, fields, store } = request;
  if (!isOwn(request, 'uaId')) return 'error';
  const password = fields.get('pw');
  if (password !== null) {
    if (!isPassword(password) || password !== fields.get('pw2')) return 'error';
    account.password = password;
    signOutOthers(request, account, request.sessionId);
    return 'success';
  }
  const email = (fields.get('un') ?? '').trim();
  if (!isEmail(email) || email !== fields.get('un2')?.trim()) return 'error';
  if ((accountOf(store, email) ?? account) !== account) return 'taken';
  if (![email, fields.get('firstName'), fields.get('lastName')].every(isShort)) return 'error';
  Object.assign(account.user, { userName: email, email });
  if (fields.get('updateName') === 'true')
    setName(account, fields.get('firstName') ?? '', fields.get('lastName') ?? '');
  return 'success';
}

/**
 * Deletes the account with all its content. Drawings that other people's plans show are kept for
 * those plans.
 */
function deleteAccount(request: SignedInRequest): unknown {
  const { account, store } = request;
  const { userAccountId, isStudentUser } = account.user;
  if (account.corvaneUser) return { result: 'refused', corvaneUser: true };
  if (isStudentUser) {
    return { result: 'refused', errorMessage: 'Only the school can close its account.' };
  }
  const own = sketches(store).filter(({ authorId }) => authorId === userAccountId);
  for (const sketch of own) forgetHidden(store, sketch);
  drop(accounts(store), (one) => one === account);
  for (const other of accounts(store)) {
    other.following = other.following.filter((id) => id !== userAccountId);
  }
  signOutOthers(request, account);
  for (const plan of plans(store).filter(({ ownerId }) => ownerId === userAccountId))
    removePlan(store, plan);
  removePortrait(store, account);
  removeBelongings(store, account.user);
  for (const sketch of own) removeSketch(store, sketch);
  removeUnshown(store);
  moveToPersonalFolders(store);
  return { result: 'accountDeleted' };
}

/** Actions with which users change their own account. */
export const ownAccountActions: Actions = {
  'drills/UpdateBasicUserDetails.do': text(updateDetails),
  'drills/UpdateUNP.do': text(updateLogin),
  'corvane/User/Confirm.do': json((request) => {
    const isRight = request.fields.get('password') === request.account.password;
    return isOwn(request, 'userAccountId') && isRight ? {} : { errorCode: 'passwordIncorrect' };
  }),
  'drills/ChangeUserUnSubscribe.do': text((request) => {
    if (!isOwn(request, 'uaId')) return 'error';
    request.account.user['unsubscribed'] = request.fields.get('unsubscribed') === 'true';
    return 'success';
  }),
  'drills/User/DeleteAccount.do': json(deleteAccount),
  'drills/i/v5/layout/tiles/usersCountry.jsp': text(({ account }) => account.user['countryName']),
};
