import { LONGEST } from '../incoming.ts';
import type { PlanRecord } from './plan-record.ts';
import { planSummary } from './plan-store.ts';

const lengthOf = (value: unknown): number => JSON.stringify(value).length;

/** Returns the length of a plan's long texts, and that of everything else that lists contain. */
function lengthsOf(plan: PlanRecord): { texts: number; rest: number } {
  const { purpose = '', shortStory = '', longStory = '', ...rest } = planSummary(plan);
  return { texts: lengthOf([purpose, shortStory, longStory]), rest: lengthOf(rest) };
}

/**
 * Whether a change makes a plan too long for lists. A stored plan that is too long already may still
 * be changed if its long texts don't grow.
 */
export function isTooLong(changed: PlanRecord, stored: PlanRecord = {}): boolean {
  const [now, before] = [lengthsOf(changed), lengthsOf(stored)];
  if (now.texts + now.rest <= LONGEST) return false;
  const wasTooLong = before.texts + before.rest > LONGEST;
  const hasGrown = now.texts > before.texts || now.rest > Math.max(before.rest, LONGEST);
  return !wasTooLong || hasGrown;
}
