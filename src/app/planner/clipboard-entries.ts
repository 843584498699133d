import type { SessionPracticeBean } from './session-plan';

/**
 * Brings the entries on this device and those that the server keeps together. Stored ones give their
 * ids and texts to the entries they belong to; what was added here since stays, what was added on
 * another device joins, and what the server no longer has goes.
 */
export function mergeEntries(
  local: readonly SessionPracticeBean[],
  stored: readonly SessionPracticeBean[],
): SessionPracticeBean[] {
  const matches = new Map<SessionPracticeBean, SessionPracticeBean>();
  const unmatched: SessionPracticeBean[] = [];
  for (const entry of stored) {
    const own =
      local.find(({ sessionPracticeId: id }) => id > 0 && id === entry.sessionPracticeId) ??
      local.find((one) => isNew(one) && !matches.has(one) && contentOf(one) === contentOf(entry));
    if (own) matches.set(own, entry);
    else unmatched.push(entry);
  }
  const kept = local
    .filter((entry) => matches.has(entry) || (isNew(entry) && !entry.deleted))
    .map((entry) => adopt(entry, matches.get(entry)));
  return [...kept, ...unmatched];
}

const isNew = ({ sessionPracticeId }: SessionPracticeBean): boolean => sessionPracticeId <= 0;

/** What an entry shows, whatever its id. */
function contentOf({ practiceVariant, customPractice, externalFile }: SessionPracticeBean): string {
  return practiceVariant
    ? `drill ${practiceVariant.practiceVariantId}`
    : customPractice
      ? `item ${customPractice.customPracticeId}`
      : `film ${externalFile}`;
}

/** The entry as stored, with the order and the deletion that this device has meanwhile given it. */
function adopt(
  local: SessionPracticeBean,
  stored: SessionPracticeBean | undefined,
): SessionPracticeBean {
  if (!stored) return local;
  const { orderIndex, deleted, modified } = local;
  return { ...stored, orderIndex, deleted, modified };
}

/** Marks every entry as the server has it, once nothing newer waits here. */
export function settle(entries: SessionPracticeBean[]): SessionPracticeBean[] {
  return entries
    .filter(({ deleted }) => !deleted)
    .map((entry, orderIndex) => ({ ...entry, orderIndex, modified: false }));
}
