import { json, numberField, type Actions, Reply, type SignedInRequest, text } from '../action.ts';
import { sendMail } from '../core/mail.ts';
import { isEmail } from '../incoming.ts';
import { notify } from '../notifications/notifications.ts';
import { accessToAccount, isClass, isOwner } from '../person.ts';
import { addGroupMember, leadsGroupOf } from '../profile/group-actions.ts';
import { type Account, accountById, accounts } from '../samples/accounts.ts';
import { drop, type Store } from '../store.ts';
import { byRole, follows, knownAddresses, type TeamLink, teamLinks } from './team.ts';

const joins = (link: TeamLink, one: number, other: number) =>
  (link.creatorId === one && link.roleId === other) ||
  (link.creatorId === other && link.roleId === one);

/** Returns the group that the new team member should also join. */
const groupIn = (request: SignedInRequest) =>
  request.fields.has('noltVoucherId') ? numberField(request, 'noltVoucherId') : undefined;

/**
 * Finds accounts by their e-mail addresses in lower case. The user then counts as knowing these
 * addresses.
 */
function search({ account, store }: SignedInRequest, wanted: string[]): Account[] {
  const found = accounts(store).filter(({ user }) => wanted.includes(user.email.toLowerCase()));
  const by = account.user.userAccountId;
  knownAddresses(store).push(...found.map((one) => ({ by, roleId: one.user.roleId })));
  return found;
}

/**
 * Sends a team request to an account, or accepts the one that it has sent. A second request reminds
 * the other side, and may change the group. Pupils can't accept requests, so their class gets a
 * teammate as soon as an administrator of its group asks.
 */
function ask(request: SignedInRequest, roleId: number): string {
  const { account, store } = request;
  const { roleId: own, userAccountId: by } = account.user;
  const byAddress = knownAddresses(store).some((one) => one.by === by && one.roleId === roleId);
  const asked = byRole(store, roleId);
  if (!asked || roleId === own) return '';
  const links = teamLinks(store);
  const groupId = groupIn(request);
  const isForClass = isClass({ store, account: asked });
  const known = links.find((one) => joins(one, own, roleId));
  const link: TeamLink = known ?? { creatorId: own, roleId, confirmed: false };
  if (!known) links.push(link);
  if (!link.confirmed && link.roleId === own) accept(store, account, link);
  else if (!link.confirmed && !isForClass) notifyOfRequest(store, asked, account);
  link.confirmed ||= isForClass && leadsGroupOf(account, asked);
  if (link.confirmed && groupId) {
    addGroupMember(store, account, asked, groupId);
  } else if (link.creatorId === own) {
    link.groupId = groupId ?? link.groupId;
    link.byAddress ||= byAddress;
  }
  return 'success';
}

function notifyOfRequest(store: Store, asked: Account, by: Account): void {
  notify(store, asked.user.userAccountId, {
    did: 'added',
    contentType: 'RoleLink',
    by: [by.user.userAccountId],
    confirmed: false,
  });
}

/** Passes on the team requests that were emailed to a new user before they registered. */
export function findTeamRequests(store: Store, newcomer: Account): void {
  const email = newcomer.user.email.toLowerCase();
  for (const link of teamLinks(store)) {
    const by = byRole(store, link.creatorId);
    if (link.invited?.email.toLowerCase() !== email || !by) continue;
    link.roleId = newcomer.user.roleId;
    delete link.invited;
    notifyOfRequest(store, newcomer, by);
  }
}

function accept(store: Store, account: Account, link: TeamLink): void {
  link.confirmed = true;
  const creator = byRole(store, link.creatorId);
  if (!creator) return;
  if (link.groupId) addGroupMember(store, creator, account, link.groupId);
  notify(store, creator.user.userAccountId, {
    did: 'accepted',
    contentType: 'RoleLink',
    by: [account.user.userAccountId],
    confirmed: true,
  });
}

/** Accepts or ends a team link. Only the invited side may accept; both may end it. */
function update(request: SignedInRequest): string {
  const { account, fields, store } = request;
  const own = account.user.roleId;
  const creatorId = numberField(request, 'creatorId');
  const roleId = numberField(request, 'roleId');
  const links = teamLinks(store);
  const index = links.findIndex((link) => joins(link, creatorId, roleId));
  const link = links[index];
  if (!link || ![creatorId, roleId].includes(own)) return 'error';
  if (fields.get('update') === 'remove') {
    links.splice(index, 1);
    // Whoever was also added to a group leaves it with the team.
    const other = link.confirmed && byRole(store, creatorId === own ? roleId : creatorId);
    if (other) drop(other.groups, ({ addedBy }) => addedBy === account.user.userAccountId);
    return 'success';
  }
  if (fields.get('update') !== 'add' || link.roleId !== own) return 'error';
  accept(store, account, link);
  return 'success';
}

function invite(request: SignedInRequest): string {
  const { account, fields, siteAddress, store } = request;
  const email = (fields.get('receiver') ?? '').trim();
  const fullName = (fields.get('receiversName') ?? '').trim();
  if (!isEmail(email)) return '';
  const [known] = search(request, [email.toLowerCase()]);
  if (known) return ask(request, known.user.roleId);
  const creatorId = account.user.roleId;
  const links = teamLinks(store);
  const invited = { fullName, email: email.toLowerCase() };
  const isSame = (link: TeamLink) =>
    link.creatorId === creatorId && link.invited?.email.toLowerCase() === invited.email;
  const former = links.find(isSame);
  const groupId = groupIn(request) ?? former?.groupId;
  drop(links, isSame);
  links.push({ creatorId, roleId: -1, confirmed: false, invited, groupId });
  const advice = `To join the team, register at Kestrova with the address ${email}.`;
  sendMail(request, {
    receiver: email,
    receiversName: fullName,
    sender: account.user.email,
    subject: `Join ${account.user.fullName}'s Team`,
    message: [fields.get('message'), advice].filter(Boolean).join('\n\n'),
    reference: siteAddress,
  });
  return 'success';
}

/**
 * The main server reports a refusal only in a header, which pages of other origins must be allowed
 * to read.
 */
const REFUSED = new Reply('', 200, {
  followError: 'refused',
  'access-control-expose-headers': 'followError',
});

/** Follows or unfollows an account; the other side isn't asked. */
function follow({ account, fields, store }: SignedInRequest, wanted: boolean): string | Reply {
  const id = Number(fields.get('postingId'));
  const others = account.following.filter((one) => one !== id);
  const followed = accountById(store, id);
  if (!followed || id === account.user.userAccountId) return 'error';
  if (wanted && followed.refusesFollowers) return REFUSED;
  if (wanted && others.length === account.following.length) {
    notify(store, id, {
      did: 'following',
      contentType: 'Following',
      by: [account.user.userAccountId],
      follows: id,
    });
  }
  const by = account.user.userAccountId;
  const known = follows(store).findIndex((one) => one.by === by && one.whom === id);
  if (known >= 0) follows(store).splice(known, 1);
  if (wanted) {
    follows(store).push({ by, whom: id, sportCodeId: Number(fields.get('scId')), at: Date.now() });
  }
  account.following = wanted ? [...others, id] : others;
  return 'success';
}

/** Wraps an action that changes the team, and refuses it to the pupils of a class. */
const changing = (act: (request: SignedInRequest) => string) =>
  text((request) => {
    const { account, person } = request;
    return isOwner(accessToAccount(person, account.user.userAccountId)) ? act(request) : 'error';
  });

export const teamActions: Actions = {
  'drills/AddMemberToMyTeam.do': changing((request) =>
    ask(request, numberField(request, 'roleId')),
  ),
  'drills/UpdateRoleLinks.do': changing(update),
  'drills/InviteMemberToMyTeam.do': changing(invite),
  'drills/FollowUser.do': text((request) => follow(request, true)),
  'drills/UnfollowUser.do': text((request) => follow(request, false)),
  'drills/SearchUsersForMyTeam.do': json((request) => {
    const wanted = [...request.fields]
      .filter(([name]) => name.startsWith('userName'))
      .map(([, value]) => value.trim().toLowerCase());
    return search(request, wanted).map(({ user }) => ({ rid: user.roleId, email: user.email }));
  }),
};
