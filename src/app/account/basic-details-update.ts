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
 * Returns the parameters for saving changed details. They include the whole account, because the
 * server empties every field that is missing.
 */
export function basicDetailsUpdate(account: UserAccount, changes: BasicDetails = {}): Values {
  const values: BasicDetails = { ...account, referrers: account.referrersRaw, ...changes };
  const fields = FIELDS.map((name) => [name, values[name] ?? '']);
  return { ...Object.fromEntries(fields), action: 'Save' };
}
