import type { PublicProfile, UserAccount } from '../account/user-details';
import { uniqueBy } from '../account/user-record';
import type { AnswerThread } from '../answers/answer-thread';
import type { CardSketch } from '../ui/cards/drill-card.component';

/** What a person tells of themselves. */
export interface ProfileStatus {
  /** Markup. */
  about?: string;
  availableForWork?: boolean;
  contactable?: boolean;
}

export interface ProfileSketch extends CardSketch {
  sportCodeId?: number | string;
  privateContent?: boolean;
}

/** A person's profile with the records of what they have published. */
export interface PersonProfile extends PublicProfile {
  chalkBoards?: ProfileSketch[];
  questions?: AnswerThread[];
  answers?: AnswerThread[];
}

/** A profile as the server sent it, with everybody in its lists once. */
export function tidyProfile(profile: PublicProfile): PersonProfile {
  const { followers, following } = profile;
  return {
    ...(profile as PersonProfile),
    ...(followers && { followers: uniqueBy(followers, (one) => Number(one.userAccountId)) }),
    ...(following && { following: uniqueBy(following, (one) => Number(one.userAccountId)) }),
  };
}

/** What everybody may see of somebody's items; a drawing without a picture is still empty. */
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

/** An emptied bio may be stored as the word "null". */
export function bioOf(account?: UserAccount): string {
  const { about } = statusOf(account);
  return !about || about === 'null' ? '' : about;
}

/** When somebody joined, in epoch ms; their own record has it as a date text. */
export function joinedAt({
  madeDate,
  madeDateTimestamp,
}: Partial<UserAccount>): number | undefined {
  const time = Number(madeDateTimestamp) || Date.parse(madeDate ?? '');
  return time > 0 ? time : undefined;
}

/** Mail to a coach goes by way of the office, which needs the id to pass it on. */
export function contactLink(office: string, person: Partial<UserAccount>): string {
  const subject = `Contact Coach: ${person.fullName}, ${person.userAccountId}`;
  return `mailto:${office}?subject=${encodeURIComponent(subject)}`;
}
