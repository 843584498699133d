import { EMAIL_PATTERN } from '../../account/email-pattern';
import type { MyTeam, TeamMember } from '../../account/team';
import { hasTerm } from '../../core/compare';

/** A recipient of a shared plan or folder. */
export interface ShareRecipient {
  /** The address as it is shown; for colleagues without one, the name. */
  email: string;
  /** A confirmed colleague, any other valid address, or text that is not an address. */
  type: 'team' | 'real' | 'fake';
  color: 'primary' | 'success' | 'danger';
}

const team = (email: string): ShareRecipient => ({ email, type: 'team', color: 'primary' });
const real = (email: string): ShareRecipient => ({ email, type: 'real', color: 'success' });
const fake = (email: string): ShareRecipient => ({ email, type: 'fake', color: 'danger' });

/** Returns a colleague's address, or the name: pupils don't see the addresses. */
const emailOf = ({ userAccount }: TeamMember): string =>
  userAccount.email ?? userAccount.fullName ?? '';

/** Returns the recipient for a person who was tapped in the suggestions. */
export const recipientOf = (member: TeamMember, list: 'myteam' | 'pending'): ShareRecipient =>
  (list === 'myteam' ? team : real)(emailOf(member));

/**
 * Returns a recipient for each word with an "@" in the typed text; those that are no e-mail address
 * are "fake". Text without an "@" may be a name: then returns the only person suggested for it,
 * nobody if there are several, and the last word as "fake" if there is none.
 */
export function recipientsFrom(
  typed: string,
  confirmed: readonly TeamMember[],
  suggested: readonly ShareRecipient[] = [],
): ShareRecipient[] {
  const words = typed.toLowerCase().match(/[^\s,;<>]+/g) ?? [];
  const addresses = words.filter((word) => word.includes('@'));
  if (!addresses.length) {
    if (suggested.length) return suggested.length > 1 ? [] : [...suggested];
    return words.slice(-1).map(fake);
  }
  return addresses.map((word) => {
    const member = confirmed.find((one) => emailOf(one).toLowerCase() === word);
    if (member) return team(emailOf(member));
    return EMAIL_PATTERN.test(word) ? real(word) : fake(word);
  });
}

/** Returns the people whose name or address contains the text. */
export function matching(members: readonly TeamMember[], text: string): TeamMember[] {
  if (!text.trim()) return [];
  return members.filter(({ userAccount: { email, fullName } }) =>
    [fullName, email].some((value) => hasTerm(value, text)),
  );
}

/** Returns the addresses outside the team. The server is asked which of them have an account. */
export const outsiders = (recipients: readonly ShareRecipient[]): string[] =>
  recipients.filter(({ type }) => type === 'real').map(({ email }) => email);

export interface FoundAccount {
  rid: number;
  email: string;
}

/**
 * Returns the form fields for the recipients: `memberId` for accounts found by address,
 * `receiverIds` for colleagues, `nonMember` for all others.
 */
export function receiverFields(
  recipients: readonly ShareRecipient[],
  found: readonly FoundAccount[],
  { confirmedTeam = [] }: MyTeam,
): [name: string, value: string | number][] {
  const numbered = (name: string, values: readonly (string | number)[]) =>
    values.map((value, index): [string, string | number] => [`${name}[${index}]`, value]);
  const known = new Set(found.map(({ email }) => email.toLowerCase()));
  const chosen = new Set(recipients.map(({ email }) => email));
  const memberIds = found.map(({ rid }) => rid);
  const colleagues = confirmedTeam.filter((member) => chosen.has(emailOf(member)));
  const receiverIds = colleagues.map(({ roleId }) => roleId);
  const others = outsiders(recipients).filter((email) => !known.has(email.toLowerCase()));
  return [
    ...numbered('memberId', memberIds),
    ...numbered('receiverIds', receiverIds),
    ...numbered('nonMember', others),
  ];
}
