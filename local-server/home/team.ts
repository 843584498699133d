import { isPupil, type SignedInPerson } from '../person.ts';
import { type Account, accounts, personRecord } from '../samples/accounts.ts';
import { collection, type Store } from '../store.ts';

/** A link between two coaches: one has sent a team request, which the other may have accepted. */
export interface TeamLink {
  /** Role id of the coach who sent the request. */
  creatorId: number;
  /** Role id of the invited coach; -1 without an account. */
  roleId: number;
  confirmed: boolean;
  /** Set if the invited person has no account. */
  invited?: { fullName: string; email: string };
  /** Whether the sender knows the other's e-mail address. */
  byAddress?: boolean;
  /** Group that the invited coach joins on accepting. */
  groupId?: number;
}

const roleOf = (userAccountId: number) => userAccountId + 500_000;
const link = (from: number, to: number, confirmed = true): TeamLink => ({
  creatorId: roleOf(from),
  roleId: roleOf(to),
  confirmed,
});

export const teamLinks = collection<TeamLink>(
  'teamLinks',
  () => [
    link(4102, 4101),
    link(4101, 4111),
    link(4101, 4112),
    link(4113, 4101),
    link(4114, 4101),
    link(4102, 4111),
    link(4116, 4101, false),
    { ...link(4101, 4117, false), byAddress: true },
    {
      creatorId: roleOf(4101),
      roleId: -1,
      confirmed: false,
      invited: { fullName: 'Ines Duarte', email: 'ines@example.test' },
    },
  ],
  ({ creatorId, roleId }, person) => [creatorId, roleId].includes(Number(person['roleId'])),
);

/** Whose e-mail address a user knows, because they searched for it. */
export const knownAddresses = collection<{ by: number; roleId: number }>(
  'knownAddresses',
  () => [],
  'by',
);

/** Who follows whom, since when, and in which sport they started. */
export const follows = collection<{ by: number; whom: number; sportCodeId: number; at: number }>(
  'follows',
  () => [],
  ({ by, whom }, { userAccountId }) => [by, whom].includes(userAccountId),
);

export const byRole = (store: Store, roleId: number): Account | undefined =>
  accounts(store).find(({ user }) => user.roleId === roleId);

/**
 * Returns a person's team, the requests they have received and those they have sent. Pupils don't
 * see the e-mail addresses of their class's teammates.
 */
export function teamOf(person: SignedInPerson): object {
  const { account, store } = person;
  const own = account.user.roleId;
  const member = (roleId: number, isKnown = true) => {
    const found = byRole(store, roleId);
    if (!found) return [];
    const email = isKnown && !isPupil(person) ? found.user.email : undefined;
    return [{ roleId, userAccount: { ...personRecord(found), email } }];
  };
  /** Returns somebody whom the user has asked. The address is left out unless the user knows it. */
  const invited = ({ byAddress, invited: stranger, roleId }: TeamLink) => {
    if (!stranger) return member(roleId, !!byAddress);
    const email = isPupil(person) ? undefined : stranger.email;
    return [{ roleId, userAccount: { ...stranger, email } }];
  };
  const links = teamLinks(store).filter((one) => [one.creatorId, one.roleId].includes(own));
  const open = links.filter(({ confirmed }) => !confirmed);
  return {
    confirmedTeam: links
      .filter(({ confirmed }) => confirmed)
      .flatMap((one) => member(one.creatorId === own ? one.roleId : one.creatorId)),
    unconfirmedTeam: open
      .filter(({ roleId }) => roleId === own)
      .flatMap(({ creatorId }) => member(creatorId)),
    pendingInvites: open.filter(({ creatorId }) => creatorId === own).flatMap(invited),
  };
}

/** Returns the ids of all confirmed team members. */
export function teamIds(store: Store, account: Account): number[] {
  const own = account.user.roleId;
  return teamLinks(store)
    .filter((link) => link.confirmed && [link.creatorId, link.roleId].includes(own))
    .map((link) => (link.creatorId === own ? link.roleId : link.creatorId))
    .flatMap((roleId) => byRole(store, roleId)?.user.userAccountId ?? []);
}
