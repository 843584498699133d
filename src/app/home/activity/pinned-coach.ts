import type { Person } from '../../core/records/person';

/** A sport may have a coach who always shows: fourth where the list lacks them, and ten in all. */
export function withPinned(coaches: readonly Person[], pinned: Person | undefined): Person[] {
  const isThere = coaches.some(({ userAccountId }) => userAccountId === pinned?.userAccountId);
  if (!pinned || isThere || !coaches.length) return [...coaches];
  return [...coaches.slice(0, 3), pinned, ...coaches.slice(3)].filter((_, index) => index !== 10);
}
