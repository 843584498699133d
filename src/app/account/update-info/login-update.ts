import type { Values } from '../../core/http/query';
import { splitName } from '../person-name';
import type { UserAccount } from '../user-details';

/**
 * Matches the reply that another account has the address. A successful reply can contain "taken",
 * too, as in "mistaken@club.org".
 */
export const ADDRESS_TAKEN = /^(?!.*success).*taken/s;

/**
 * Returns the parameters that set an account's e-mail address, and its name if that was changed.
 */
export function loginUpdate(account: UserAccount, fullName: string, email: string): Values {
  const un = email.toLowerCase();
  const updateName = fullName !== (account.fullName ?? '');
  return {
    un,
    un2: un,
    uaId: account.userAccountId,
    updateName,
    ...(updateName && splitName(fullName.trim())),
    confirmEmail: false,
    caseMatch: false,
    forward: 'ajax',
  };
}
