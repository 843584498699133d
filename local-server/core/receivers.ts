import type { SignedInRequest } from '../action.ts';
import { isEmail } from '../incoming.ts';
import { type Account, accounts, findAccount } from '../samples/accounts.ts';
import { sendMail } from './mail.ts';

export interface Receivers {
  /** Other people with an account. */
  known: Account[];
  /** Email addresses without an account. */
  others: string[];
  /** Whether the senders also named themselves: they only get the e-mail. */
  isToSelf: boolean;
}

/** Returns everybody a request names by role or e-mail address, or undefined if that is nobody. */
export function receiversOf({ account, fields, store }: SignedInRequest): Receivers | undefined {
  const listed = (name: string) =>
    [...fields].filter(([field]) => field.startsWith(`${name}[`)).map(([, value]) => value.trim());
  const roles = [...listed('memberId'), ...listed('receiverIds')].map(Number);
  const addresses = listed('nonMember').filter(isEmail);
  const named = accounts(store).filter(
    (one) =>
      roles.includes(one.user.roleId) ||
      addresses.some((address) => findAccount(store, address) === one),
  );
  const others = addresses
    .filter((address) => !findAccount(store, address))
    .map((address) => address.toLowerCase());
  if (!named.length && !others.length) return undefined;
  const known = named.filter((one) => one !== account);
  return { known, others: [...new Set(others)], isToSelf: named.includes(account) };
}

/** The parts of an e-mail that the sender has not written. */
interface Letter {
  subject: string;
  /** Its link. */
  reference: string;
  /** Replaces the link for people without an account. */
  invitation?: string;
  /** Tells people without an account how to open the link; gets their address. */
  advice?: (address: string) => string;
}

/** Sends each receiver an e-mail with the sender's text and a link. */
export function mailReceivers(
  request: SignedInRequest,
  { isToSelf, known, others }: Receivers,
  { advice, invitation, reference, subject }: Letter,
): void {
  const { account, fields } = request;
  const message = fields.get('comment') ?? '';
  const mail = { sender: account.user.email, subject, message, reference };
  for (const { user } of isToSelf ? [...known, account] : known)
    sendMail(request, { ...mail, receiver: user.email });
  for (const receiver of others) {
    const text = [message, advice?.(receiver)].filter(Boolean).join('\n\n');
    sendMail(request, { ...mail, receiver, message: text, reference: invitation ?? reference });
  }
}
