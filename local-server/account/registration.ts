import { randomBytes } from 'node:crypto';
import { openJson, openText, Reply, type ActionRequest, type Actions } from '../action.ts';
import { sendMail } from '../core/mail.ts';
import { findSharedFolders } from '../folders/sharing.ts';
import { findTeamRequests } from '../home/team-actions.ts';
import { isEmail } from '../incoming.ts';
import {
  accountById,
  accounts,
  findAccount,
  makeAccount,
  type Account,
  type NewAccount,
} from '../samples/accounts.ts';
import { signOutOthers } from '../sessions.ts';
import { collection, drop, newId, type Store } from '../store.ts';
import { terms } from './terms.ts';

/** A link in an e-mail for choosing a new password. It works once. */
export interface PasswordLink {
  userAccountId: number;
  /** See `loginOf`; absent in links that an earlier version has sent. */
  login?: string;
  ui: string;
  e: string;
  /** Epoch ms. */
  made: number;
}

export const passwordLinks = collection<PasswordLink>('passwordLinks', () => [], 'userAccountId');

const LINK_LIVES = 24 * 3_600_000;
/** Status for a password link that is wrong, used or expired. */
const INVALID_LINK = 498;

const ROLES: Record<string, string> = {
  Coach: 'involvementType1',
  Player: 'involvementType2',
  Parent: 'involvementType3',
  Other: 'involvementType9',
};

/** Returns the account with this user name or e-mail address. */
export function accountOf(store: Store, address: string): Account | undefined {
  const wanted = address.trim().toLowerCase();
  if (!wanted) return undefined;
  const byEmail = ({ user }: Account) => user.email.toLowerCase() === wanted;
  return findAccount(store, wanted) ?? accounts(store).find(byEmail);
}

export function addAccount(store: Store, account: Omit<NewAccount, 'id'>): Account {
  // Personal folders and all other folders share one sequence of ids.
  const user = { ...account.user, psfId: newId(store) };
  const made = makeAccount({ ...account, user, id: newId(store) });
  accounts(store).push(made);
  findTeamRequests(store, made);
  findSharedFolders(store, made);
  return made;
}

/** Names and addresses appear in every list of people and in e-mails, so they have a limit. */
export const isShort = (text?: string | null): boolean => (text?.length ?? 0) <= 200;

export function isPassword(password: string): boolean {
  return password.length >= 6 && password.length <= 100;
}

function register({ fields, store }: ActionRequest): string {
  const field = (name: string) => fields.get(name) ?? '';
  const [email, password] = [field('email').trim().toLowerCase(), field('password')];
  if (!isEmail(email) || !field('firstName').trim() || !isPassword(password)) {
    return 'error: the details are not complete';
  }
  if (!['email', 'firstName', 'lastName', 'countryName'].map(field).every(isShort))
    return 'error: too long';
  if (accountOf(store, email)) return 'error: the address is taken';
  addAccount(store, {
    userName: email,
    password,
    name: [field('firstName'), field('lastName')],
    user: {
      countryId: field('countryId'),
      countryName: field('countryName'),
      referrersRaw: ROLES[field('roleType')] ?? 'involvementType9',
    },
  });
  return 'Thank you for registering your Kestrova account';
}

/** Changes with the password and the address; a link works only until then. */
const loginOf = ({ user }: Account) => `${user.uniqueIdentifier} ${user.email}`;

/**
 * Emails the account's owner a link for choosing a new password. Returns false if no account has
 * this address.
 */
function mailPasswordLink(request: ActionRequest, address: string): boolean {
  const { siteAddress, store } = request;
  const account = accountOf(store, address);
  if (!account) return false;
  const { userAccountId, email, fullName } = account.user;
  const links = passwordLinks(store);
  drop(links, (known) => known.userAccountId === userAccountId);
  const link = {
    userAccountId,
    login: loginOf(account),
    ui: randomBytes(9).toString('base64url'),
    e: randomBytes(24).toString('base64url'),
    made: Date.now(),
  };
  links.push(link);
  sendMail(request, {
    recipient: email,
    subject: 'Choose a new Kestrova password',
    message: `Hello ${fullName}, choose a new password within a day:`,
    link: `${siteAddress}/kv/logged-out/reset?ui=${link.ui}&e=${link.e}`,
  });
  return true;
}

/** Returns the account that a password link belongs to, or undefined if the link isn't valid. */
function ownerOfLink({ fields, store }: ActionRequest): Account | undefined {
  const link = passwordLinks(store).find(
    ({ ui, e, made }) =>
      ui === fields.get('ui') && e === fields.get('e') && Date.now() - made < LINK_LIVES,
  );
  const account = link && accountById(store, link.userAccountId);
  return account && [undefined, loginOf(account)].includes(link.login) ? account : undefined;
}

function resetPassword(request: ActionRequest): unknown {
  const { fields, store } = request;
  const account = ownerOfLink(request);
  if (!account) return new Reply('', INVALID_LINK);
  const password = fields.get('p1') ?? '';
  if (!isPassword(password) || password !== fields.get('p2')) return new Reply('', 400);
  const { userAccountId, userName, fullName } = account.user;
  account.password = password;
  drop(passwordLinks(store), (link) => link.userAccountId === userAccountId);
  signOutOthers(request, account);
  return { userAccountId, userName, fullName, password };
}

export const registrationActions: Actions = {
  // For a new user, an address that is taken counts as invalid.
  'CheckUser.do': openText(({ fields, store }) => {
    const taken = !!accountOf(store, fields.get('u') ?? '');
    if (fields.get('json') === 'true') return { forward: taken ? 'bad' : 'good' };
    return taken ? 'Invalid User Name' : 'Valid User Name';
  }),
  'drills/RegisterNewUser.do': openText(register),

  'drills/SetTemporaryPassword.do': openText((request) =>
    mailPasswordLink(request, request.fields.get('ea') ?? '')
      ? 'A mail is on its way.'
      : 'Unfortunately no accounts were found to match the given details.',
  ),
  'SetupResetPassword.do': openText((request) => {
    const user = ownerOfLink(request)?.user;
    if (!user) return new Reply('', INVALID_LINK);
    const { userAccountId, fullName, portraitSrc, hasProfileImage, usersDirectory } = user;
    const seen = { userAccountId, fullName, portraitSrc, hasProfileImage, usersDirectory };
    return JSON.stringify({ ...seen, profileStatus: user['profileStatus'] });
  }),
  'ResetPassword.do': openJson(resetPassword),
  // The login page of the older website. The app leads there when somebody registers with an
  // address that has an account.
  'drills/utils/login.jsp': openText((request) => {
    const sent = mailPasswordLink(request, request.fields.get('iforgot') ?? '');
    const message = sent ? 'We have mailed you a link to reset your password.' : 'Please log in.';
    const page = `<!doctype html><html lang="en"><title>Kestrova</title><p>${message}</p></html>`;
    return new Reply(page, 200, { 'content-type': 'text/html; charset=utf-8' });
  }),

  'drills/utils/terms.jsp': openText(() => terms),
  'corvane/data/ipAddress.jsp': openText(() => JSON.stringify({ ip: '127.0.0.1' })),
};
