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

/** Returns an account's team, the requests it has received and those it has sent. */
export function teamOf(store: Store, { user }: Account): object {
  const own = user.roleId;
  const member = (roleId: number) => {
    const account = byRole(store, roleId);
    if (!account) return [];
    return [{ roleId, userAccount: { ...personRecord(account), email: account.user.email } }];
  };
  /** Returns an invited coach. The e-mail address is left out unless the sender knows it. */
  const stranger = ({ byAddress, roleId }: TeamLink) => {
    const account = byRole(store, roleId);
    if (byAddress || !account) return member(roleId);
    return [{ roleId, userAccount: personRecord(account) }];
  };
  const links = teamLinks(store);
  const asked = links.filter(({ creatorId }) => creatorId === own);
  const asking = links.filter(({ roleId }) => roleId === own);
  return {
    confirmedTeam: links
      .filter((one) => one.confirmed && [one.creatorId, one.roleId].includes(own))
      .flatMap((one) => member(one.creatorId === own ? one.roleId : one.creatorId)),
    unconfirmedTeam: asking
      .filter(({ confirmed }) => !confirmed)
      .flatMap(({ creatorId }) => member(creatorId)),
    pendingInvites: asked
      .filter(({ confirmed }) => !confirmed)
      .flatMap((one) =>
        one.invited ? [{ roleId: one.roleId, userAccount: one.invited }] : stranger(one),
      ),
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
