import { fieldsForReader } from '../folders/folder-contents.ts';
import type { Person } from '../person.ts';
import { describeEntries } from './plan-items.ts';
import type { PlanRecord } from './plan-record.ts';

/** Returns a plan as the app opens it: with the texts of its drills and the person's rights. */
export function asOpened(person: Person, plan: PlanRecord): PlanRecord {
  const { editors: _editors, viewers: _viewers, ...record } = structuredClone(plan);
  describeEntries(person, record);
  return {
    ...record,
    modifiedTime: plan.modifiedMillis,
    ...fieldsForReader(person, plan),
    canView: true,
  };
}
