import { placing } from '../folders/folder-contents.ts';
import { LONGEST } from '../incoming.ts';
import type { Person } from '../person.ts';
import { planSummary } from './plan-store.ts';
import type { PlanRecord } from './plan-record.ts';

const lengthOf = (plan: PlanRecord): number => JSON.stringify(planSummary(plan)).length;

/**
 * Whether a plan would get too long for lists, which contain its texts. A stored plan that is too
 * long already may still be changed if it doesn't grow.
 */
export function isTooLong(person: Person, changed: PlanRecord, stored?: PlanRecord): boolean {
  const length = lengthOf(changed);
  // The app sends back what it has received, which is more than the stored record.
  return (
    length > LONGEST && !(stored && length <= lengthOf({ ...stored, ...placing(person, stored) }))
  );
}
