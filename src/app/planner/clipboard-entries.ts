import type { UserDetails } from '../account/user-details';
import { tidyDescription } from '../core/general-utils.service';
import type { IClipboardSession, SessionEntityBean, SessionPracticeBean } from './session-plan';

/** Tells people apart, the account and the pupil in a shared one; empty for nobody. */
export function ownerOf({ user, userProfile }: UserDetails): string {
  return user ? `${user.userAccountId} ${userProfile?.userProfileId ?? ''}` : '';
}

/** The clipboard that a user record names, a pupil's own in a shared account; 0 for none. */
export function clipboardIdIn({ user, userProfile }: UserDetails): number | null {
  const id = user?.isStudentUser ? userProfile?.clipboardId : user?.clipboardId;
  return id === undefined || id === null ? null : Math.max(0, Number(id) || 0);
}

/**
 * Brings the entries on this device and those that the server keeps together. Stored ones give their
 * ids and texts to the entries they belong to; what was added here since stays, what was added on
 * another device joins, and what the server no longer has goes. The order is the server's unless the
 * entries were arranged here since.
 */
export function mergeEntries(
  local: readonly SessionPracticeBean[],
  stored: readonly SessionPracticeBean[],
): SessionPracticeBean[] {
  const matches = new Map<SessionPracticeBean, SessionPracticeBean>();
  const merged = stored.map((entry) => {
    const own =
      local.find(({ sessionPracticeId: id }) => id > 0 && id === entry.sessionPracticeId) ??
      local.find((one) => isNew(one) && !matches.has(one) && contentOf(one) === contentOf(entry));
    const joined = own ? adopt(own, entry) : entry;
    if (own) matches.set(own, joined);
    return joined;
  });
  const own = local.flatMap((entry) => matches.get(entry) ?? (isPicked(entry) ? [entry] : []));
  const [first, second] = local.some(isArranged) ? [own, merged] : [merged, own];
  return [...new Set([...first, ...second])].map((entry, orderIndex) => ({ ...entry, orderIndex }));
}

const isNew = ({ sessionPracticeId }: SessionPracticeBean): boolean => sessionPracticeId <= 0;

/** Whether an entry is wanted here and not stored yet, as far as this device knows. */
export const isPicked = (entry: SessionPracticeBean): boolean => isNew(entry) && !entry.deleted;

const isArranged = ({ orderCode, modified, deleted }: SessionPracticeBean): boolean =>
  orderCode !== undefined && modified && !deleted;

/** Whether this device holds something that the server has not been told, or not for certain. */
export function hasNews({ modified, sessionPractices }: IClipboardSession): boolean {
  return modified || sessionPractices.some((entry) => isNew(entry) || entry.modified);
}

/** What an entry shows, whatever its id. */
function contentOf({ practiceVariant, customPractice, externalFile }: SessionPracticeBean): string {
  return practiceVariant
    ? `drill ${practiceVariant.practiceVariantId}`
    : customPractice
      ? `item ${customPractice.customPracticeId}`
      : `film ${externalFile}`;
}

/** The entry as stored, with the place and the deletion that this device has meanwhile given it. */
function adopt(local: SessionPracticeBean, stored: SessionPracticeBean): SessionPracticeBean {
  const { orderCode, deleted, modified, row } = local;
  return { ...stored, orderCode, deleted, modified, row };
}

/** Marks every entry as the server has it, once nothing newer waits here. */
export function settle(entries: SessionPracticeBean[]): SessionPracticeBean[] {
  return entries
    .filter(({ deleted }) => !deleted)
    .map((entry, orderIndex) => ({ ...entry, orderIndex, modified: false }));
}

/** A stored record's entries with the texts that lists show. */
export function withTexts({ sessionPractices = [] }: SessionEntityBean): SessionPracticeBean[] {
  for (const entry of sessionPractices) {
    const { practiceVariant: drill, customPractice } = entry;
    if (drill) {
      drill.description = drill.practice?.practiceDetail?.description ?? '';
      drill.coachingPoints = drill.practiceVariantDetail?.coachingPoints ?? '';
    }
    const item = drill ? { practiceVariant: drill } : customPractice;
    entry.tidyDescription = item ? tidyDescription(item) : '';
  }
  return sessionPractices;
}
