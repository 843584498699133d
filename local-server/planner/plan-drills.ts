import { drillById, planShape } from '../drills/library.ts';
import type { PlanRecord } from './plan-store.ts';
import type { Store } from '../store.ts';

/** Fills in the texts of a plan's drills, which the app leaves out when it saves. */
export function describeEntries(store: Store, record: PlanRecord): void {
  for (const entry of record.sessionPractices ?? []) {
    const drill = drillById(store, entry.practiceVariant?.practiceVariantId);
    if (drill) entry.practiceVariant = planShape(store, drill);
  }
  for (const list of ['sections', 'practices', 'columns', 'notes']) {
    for (const child of record[list] ?? [])
      if (child && typeof child === 'object') describeEntries(store, child);
  }
}
