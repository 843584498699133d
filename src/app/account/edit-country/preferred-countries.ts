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

/**
 * Returns the short list above the table. The account's own country comes first if it isn't one of
 * the usual ones.
 */
export function preferredCountries(account?: UserAccount): readonly Country[] {
  // Accounts store the id as a text or as a number.
  const id = String(account?.countryId || '');
  if (!id || USUAL.some(([usual]) => usual === id)) return USUAL;
  return [[id, account?.countryName ?? ''], ...USUAL];
}
