import type { Person } from '../../core/records/person';

/**
 * Adds the sport's pinned coach in fourth place if they are missing. The list has ten coaches at
 * most.
 */
export function withPinned(coaches: readonly Person[], pinned: Person | undefined): Person[] {
  const exists = coaches.some(({ userAccountId }) => userAccountId === pinned?.userAccountId);
  if (!pinned || exists || !coaches.length) return [...coaches];
  return [...coaches.slice(0, 3), pinned, ...coaches.slice(3)].filter((_, index) => index !== 10);
}
