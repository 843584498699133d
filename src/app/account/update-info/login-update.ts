import type { Values } from '../../core/http/query';
import type { UserAccount } from '../user-details';

/** The first name ends at the first blank; a single word is a last name. */
function splitName(fullName: string): { firstName: string; lastName: string } {
  const blank = Math.max(0, fullName.indexOf(' '));
  return { firstName: fullName.slice(0, blank), lastName: fullName.slice(blank) };
}

/** The values that give an account its e-mail address, and a new name when it was changed. */
export function loginUpdate(account: UserAccount, fullName: string, email: string): Values {
  const un = email.toLowerCase();
  const updateName = fullName !== (account.fullName ?? '');
  return {
    un,
    un2: un,
    uaId: account.userAccountId,
    updateName,
    ...(updateName && splitName(fullName)),
    confirmEmail: false,
    caseMatch: false,
    forward: 'ajax',
  };
}
