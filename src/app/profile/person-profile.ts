import type { PublicProfile, UserAccount } from '../account/user-details';
import { uniqueBy } from '../account/user-record';
import type { AnswerThread } from '../answers/answer-thread';
import type { CardSketch } from '../ui/cards/drill-card.component';

/** Key of the unsaved bio among the text drafts. */
export const BIO_DRAFT_KEY = 'bio';

/** What users can say about themselves. */
export interface ProfileStatus {
  /** HTML. */
  about?: string;
  availableForWork?: boolean;
  contactable?: boolean;
}

export interface ProfileSketch extends CardSketch {
  sportCodeId?: number | string;
  privateContent?: boolean;
}

/** A person's profile with the items that they have published. */
export interface PersonProfile extends PublicProfile {
  chalkBoards?: ProfileSketch[];
  questions?: AnswerThread[];
  answers?: AnswerThread[];
}

/** Returns the profile without duplicates in its lists of people. */
export function tidyProfile(profile: PublicProfile): PersonProfile {
  const { followers, following } = profile;
  return {
    ...(profile as PersonProfile),
    ...(followers && { followers: uniqueBy(followers, (one) => Number(one.userAccountId)) }),
    ...(following && { following: uniqueBy(following, (one) => Number(one.userAccountId)) }),
  };
}

/**
 * Returns the items that everybody may see. Drawings without a picture are left out, because they
 * are still empty.
 */
export function publicSketches(sketches: readonly ProfileSketch[] = []): ProfileSketch[] {
  return sketches.filter(
    ({ sportCodeId, customType, imageSource, privateContent }) =>
      Number(sportCodeId) > 0 &&
      (customType === 'AWSU' || imageSource !== '') &&
      privateContent === false,
  );
}

export function statusOf(account?: UserAccount): ProfileStatus {
  return account?.profileStatus?.kestrova ?? {};
}

/** Returns the bio. After the user deletes it, the server may store the word "null". */
export function bioOf(account?: UserAccount): string {
  const { about } = statusOf(account);
  return !about || about === 'null' ? '' : about;
}

/**
 * Returns the time of joining in epoch ms. The user's own record has it as text, others as a
 * number.
 */
export function joinedAt({
  madeDate,
  madeDateTimestamp,
}: Partial<UserAccount>): number | undefined {
  const time = Number(madeDateTimestamp) || Date.parse(madeDate ?? '');
  return time > 0 ? time : undefined;
}

/**
 * Returns a link for writing to a coach. The mail goes to our office, which needs the id to forward
 * it.
 */
export function contactLink(office: string, person: Partial<UserAccount>): string {
  const subject = `Contact Coach: ${person.fullName}, ${person.userAccountId}`;
  return `mailto:${office}?subject=${encodeURIComponent(subject)}`;
}
