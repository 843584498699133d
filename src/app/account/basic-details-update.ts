import type { Values } from '../core/http/query';
import type { UserAccount } from './user-details';

/** The parameters of "drills/UpdateBasicUserDetails.do", in their order. */
const FIELDS = [
  'address1',
  'address2',
  'address3',
  'city',
  'postCode',
  'state',
  'organisation',
  'countryId',
  'countryName',
  'preferredGreeting',
  'telNo',
  'guardianEmail',
  'userName',
  'email',
  'notes',
  'referrers',
  'title',
  'firstName',
  'lastName',
  'userAccountId',
] as const;

export type BasicDetails = Partial<Record<(typeof FIELDS)[number], string | number>>;

/**
 * The values that save changed details. The server stores every field it gets and empties those it
 * lacks, so the whole account goes with them.
 */
export function basicDetailsUpdate(account: UserAccount, changes: BasicDetails = {}): Values {
  const values: BasicDetails = { ...account, referrers: account.referrersRaw, ...changes };
  const fields = FIELDS.map((name) => [name, values[name] ?? '']);
  return { ...Object.fromEntries(fields), action: 'Save' };
}
