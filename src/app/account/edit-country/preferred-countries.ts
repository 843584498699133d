import type { UserAccount } from '../user-details';
import type { Country } from './country-table';

const USUAL: readonly Country[] = [
  ['1237', 'England'],
  ['1238', 'Northern Ireland'],
  ['1239', 'Scotland'],
  ['1240', 'Wales'],
  ['1001', 'Ireland'],
  ['1002', 'United States'],
];

/** The short list above the table: the account's own country comes first when it is no usual one. */
export function preferredCountries(account?: UserAccount): readonly Country[] {
  // Accounts hold the id as a text or as a number.
  const id = String(account?.countryId || '');
  if (!id || USUAL.some(([usual]) => usual === id)) return USUAL;
  return [[id, account?.countryName ?? ''], ...USUAL];
}
