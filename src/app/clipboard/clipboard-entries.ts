import type { UserDetails } from '../account/user-details';
import { isPupil } from '../account/user-record';
import { tidyDescription } from '../core/general-utils.service';
import type { SessionEntityBean, SessionPracticeBean } from '../plan/session-plan';

/**
 * Returns the clipboard id in a user record; for pupils, their own. 0 means no clipboard, null that
 * the record doesn't say.
 */
export function clipboardIdIn(record: UserDetails): number | null {
  const id = (isPupil(record) ? record.userProfile : record.user)?.clipboardId;
  return id === undefined || id === null ? null : Math.max(0, Number(id) || 0);
}

/** How to merge local entries with those on the server. */
interface MergeOptions {
  /** Whether the local order is newer than the server's. */
  isArranged: boolean;
  /** Returns whether to keep a local entry that the server doesn't have. */
  isWanted: (entry: SessionPracticeBean) => boolean;
}

/**
 * Merges the local entries with those on the server. Local entries get the ids and texts of their
 * stored versions; entries from other devices are added, and entries deleted on the server are
 * removed.
 */
export function mergeEntries(
  local: readonly SessionPracticeBean[],
  stored: readonly SessionPracticeBean[],
  { isArranged, isWanted }: MergeOptions,
): SessionPracticeBean[] {
  const mergedByLocal = new Map<SessionPracticeBean, SessionPracticeBean>();
  const merged = stored.map((entry, index) => {
    const own = findLocalEntry(
      entry,
      local.filter((one) => !mergedByLocal.has(one)),
    );
    // If a save was given up but arrived after all, the server has its entries twice.
    const isTwin = stored.slice(0, index).some((one) => isSameEntry(one, entry));
    const { deleted = false, row = entry.row, orderCode = entry.orderCode } = own ?? {};
    const joined = { ...entry, row, orderCode, deleted: deleted || isTwin };
    if (own) mergedByLocal.set(own, joined);
    return joined;
  });
  const own = local.flatMap((entry) => mergedByLocal.get(entry) ?? (isWanted(entry) ? entry : []));
  const [first, second] = isArranged ? [own, merged] : [merged, own];
  return [...new Set([...first, ...second])].map((entry, orderIndex) => {
    return { ...entry, orderIndex, modified: isArranged || entry.deleted || isNew(entry) };
  });
}

/**
 * Returns the local entry that a stored entry belongs to. Compares the contents if the server
 * didn't return `row`.
 */
function findLocalEntry(
  stored: SessionPracticeBean,
  local: readonly SessionPracticeBean[],
): SessionPracticeBean | undefined {
  const own = local.find((one) => isSameEntry(one, stored));
  if (own || stored.row !== undefined) return own;
  return local.find((one) => isNew(one) && contentOf(one) === contentOf(stored));
}

/** Identify an entry, even if the server has not given it an id yet. */
export type EntryIds = Pick<SessionPracticeBean, 'row' | 'sessionPracticeId'>;

export const idsOf = ({ row, sessionPracticeId }: SessionPracticeBean): EntryIds => ({
  row,
  sessionPracticeId,
});

export function isSameEntry(one: EntryIds, other: EntryIds): boolean {
  const { row, sessionPracticeId: id } = one;
  return (row !== undefined && row === other.row) || (id > 0 && id === other.sessionPracticeId);
}

const isNew = ({ sessionPracticeId }: SessionPracticeBean): boolean => sessionPracticeId <= 0;

/**
 * Returns whether an entry was picked here and, as far as this device knows, isn't on the server
 * yet.
 */
export const isPicked = (entry: SessionPracticeBean): boolean => isNew(entry) && !entry.deleted;

export const sportOf = ({ practiceVariant, customPractice }: SessionPracticeBean): number =>
  practiceVariant?.practice?.sportDetail?.sportCodeId ?? customPractice?.sportCodeId ?? -1;

/** Returns a text that identifies an entry's content, whatever the entry's id. */
function contentOf({ practiceVariant, customPractice, externalFile }: SessionPracticeBean): string {
  return practiceVariant
    ? `drill ${practiceVariant.practiceVariantId}`
    : customPractice
      ? `item ${customPractice.customPracticeId}`
      : `video ${externalFile}`;
}

/** Returns the entries of a stored record, with the texts that lists show. */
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
