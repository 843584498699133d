import { placing } from '../folders/folder-contents.ts';
import type { Account } from '../samples/accounts.ts';
import type { Store } from '../store.ts';
import { describeEntries } from './plan-drills.ts';
import { type PlanRecord, rightsIn } from './plan-store.ts';

/**
 * A plan as the app opens it: with the texts of its drills, and what this person may do with it. Whoever
 * came by a public link may look at it.
 */
export function asOpened(store: Store, plan: PlanRecord, account?: Account): PlanRecord {
  const { editors: _editors, viewers: _viewers, ...record } = structuredClone(plan);
  describeEntries(store, record);
  return {
    ...record,
    ...(account && placing(store, plan, account)),
    canEdit: false,
    ...(account && rightsIn(store, plan, account)),
    canView: true,
  };
}
