import type { Values } from '../../core/http/query';
import { splitName } from '../person-name';
import type { UserAccount } from '../user-details';

/** Says that the address belongs to another account. A success may repeat one like "mistaken@club.org". */
export const ADDRESS_TAKEN = /^(?!.*success).*taken/s;

/** The values that give an account its e-mail address, and a new name when it was changed. */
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
