import { drillById, planShape } from '../drills/library.ts';
import { sketchById, sketchRecord } from '../sketches/sketch.ts';
import type { PlanRecord } from './plan-store.ts';
import type { Store } from '../store.ts';

/** Fills in a plan's drills and items as they are now: the app leaves their texts out when it saves. */
export function describeEntries(store: Store, record: PlanRecord): void {
  for (const entry of record.sessionPractices ?? []) {
    const drill = drillById(store, entry.practiceVariant?.practiceVariantId);
    if (drill) entry.practiceVariant = planShape(store, drill);
    const item = sketchById(store, entry.customPractice?.customPracticeId);
    if (item) entry.customPractice = sketchRecord(store, item);
  }
  for (const list of ['sections', 'practices', 'columns', 'notes']) {
    for (const child of record[list] ?? [])
      if (child && typeof child === 'object') describeEntries(store, child);
  }
}
