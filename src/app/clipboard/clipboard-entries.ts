import type { UserDetails } from '../account/user-details';
import { tidyDescription } from '../core/general-utils.service';
import type { SessionEntityBean, SessionPracticeBean } from '../plan/session-plan';

/** The clipboard that a user record names, a pupil's own in a shared account; 0 for none. */
export function clipboardIdIn({ user, userProfile }: UserDetails): number | null {
  const id = user?.isStudentUser ? userProfile?.clipboardId : user?.clipboardId;
  return id === undefined || id === null ? null : Math.max(0, Number(id) || 0);
}

/** How the entries of this device take part when they meet those of the server. */
interface Terms {
  /** The order was made here, and the server has not got it yet. */
  isArranged: boolean;
  /** Whether an entry stays that the server does not have. */
  isWanted: (entry: SessionPracticeBean) => boolean;
}

/**
 * Brings the entries on this device and those that the server keeps together. Stored ones give their
 * ids and texts to the entries they belong to; what was added on another device joins, and what the
 * server no longer has goes.
 */
export function mergeEntries(
  local: readonly SessionPracticeBean[],
  stored: readonly SessionPracticeBean[],
  { isArranged, isWanted }: Terms,
): SessionPracticeBean[] {
  const partners = new Map<SessionPracticeBean, SessionPracticeBean>();
  const merged = stored.map((entry, place) => {
    const own = partnerOf(
      entry,
      local.filter((one) => !partners.has(one)),
    );
    // A save that was given up and came through after all brings its entries a second time.
    const isTwin = stored.slice(0, place).some((one) => isSameEntry(one, entry));
    const { deleted = false, row = entry.row, orderCode = entry.orderCode } = own ?? {};
    const joined = { ...entry, row, orderCode, deleted: deleted || isTwin };
    if (own) partners.set(own, joined);
    return joined;
  });
  const own = local.flatMap((entry) => partners.get(entry) ?? (isWanted(entry) ? entry : []));
  const [first, second] = isArranged ? [own, merged] : [merged, own];
  return [...new Set([...first, ...second])].map((entry, orderIndex) => {
    return { ...entry, orderIndex, modified: isArranged || entry.deleted || isNew(entry) };
  });
}

/** Which entry of this device a stored one is. A server may not send back how they are told apart. */
function partnerOf(
  stored: SessionPracticeBean,
  local: readonly SessionPracticeBean[],
): SessionPracticeBean | undefined {
  const own = local.find((one) => isSameEntry(one, stored));
  if (own || stored.row !== undefined) return own;
  return local.find((one) => isNew(one) && contentOf(one) === contentOf(stored));
}

/** What tells an entry from the others. */
export type EntryMark = Pick<SessionPracticeBean, 'row' | 'sessionPracticeId'>;

export const markOf = ({ row, sessionPracticeId }: SessionPracticeBean): EntryMark => ({
  row,
  sessionPracticeId,
});

export function isSameEntry(one: EntryMark, other: EntryMark): boolean {
  const { row, sessionPracticeId: id } = one;
  return (row !== undefined && row === other.row) || (id > 0 && id === other.sessionPracticeId);
}

const isNew = ({ sessionPracticeId }: SessionPracticeBean): boolean => sessionPracticeId <= 0;

/** Whether an entry is wanted here and not stored yet, as far as this device knows. */
export const isPicked = (entry: SessionPracticeBean): boolean => isNew(entry) && !entry.deleted;

/** What an entry shows, whatever its id. */
function contentOf({ practiceVariant, customPractice, externalFile }: SessionPracticeBean): string {
  return practiceVariant
    ? `drill ${practiceVariant.practiceVariantId}`
    : customPractice
      ? `item ${customPractice.customPracticeId}`
      : `film ${externalFile}`;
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
