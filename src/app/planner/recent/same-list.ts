import type { RecentPlan } from '../recent-plans.service';

/** Whether two lists have the same plans in the same order, with no changes since. */
export function isSameList(one: RecentPlan[] | undefined, other: RecentPlan[]): boolean {
  return (
    one?.length === other.length &&
    one.every(({ sessionEntityId, title, modifiedMillis }, index) => {
      const twin = other[index];
      return (
        sessionEntityId === twin.sessionEntityId &&
        title === twin.title &&
        modifiedMillis === twin.modifiedMillis
      );
    })
  );
}
