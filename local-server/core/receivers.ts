import type { SignedInRequest } from '../action.ts';
import { isAddress } from '../incoming.ts';
import { type Account, accounts, findAccount } from '../samples/accounts.ts';
import { sendMail } from './mail.ts';

export interface Receivers {
  known: Account[];
  /** Email addresses without an account. */
  others: string[];
}

/** Returns everybody a request names by role or email address, each of them once. */
export function receiversOf({ account, fields, store }: SignedInRequest): Receivers {
  const named = (name: string) =>
    [...fields].filter(([field]) => field.startsWith(`${name}[`)).map(([, value]) => value.trim());
  const roles = [...named('memberId'), ...named('receiverIds')].map(Number);
  const addresses = named('nonMember').filter(isAddress);
  const known = accounts(store).filter(
    (one) =>
      one !== account &&
      (roles.includes(one.user.roleId) ||
        addresses.some((address) => findAccount(store, address) === one)),
  );
  const others = addresses
    .filter((address) => !findAccount(store, address))
    .map((address) => address.toLowerCase());
  return { known, others: [...new Set(others)] };
}

/**
 * Sends each receiver an email with the sender's text and a link. People without an account get
 * `invitation` as their link.
 */
export function mailReceivers(
  request: SignedInRequest,
  { known, others }: Receivers,
  subject: string,
  reference: string,
  invitation = reference,
): void {
  const { account, fields } = request;
  const mail = { sender: account.user.email, subject, message: fields.get('comment') ?? '' };
  for (const { user } of known) sendMail(request, { ...mail, receiver: user.email, reference });
  for (const receiver of others) sendMail(request, { ...mail, receiver, reference: invitation });
}
