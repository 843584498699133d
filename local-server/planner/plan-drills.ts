import { drillById, planShape } from '../drills/library.ts';
import { shownItem, sketchRecord } from '../sketches/sketch.ts';
import type { PlanRecord } from './plan-store.ts';
import type { Store } from '../store.ts';

/** What a plan, section, row or column holds; a block's "notes" are words. */
export const childrenOf = (record: PlanRecord): PlanRecord[] =>
  ['sections', 'practices', 'columns', 'notes']
    .flatMap((list) => record[list] ?? [])
    .filter((child) => child && typeof child === 'object');

/** Whether one of a plan's diagrams is this item. */
export function showsItem(record: PlanRecord, customPracticeId: number): boolean {
  return (
    !!record.sessionPractices?.some(
      (entry: PlanRecord) => entry.customPractice?.customPracticeId === customPracticeId,
    ) || childrenOf(record).some((child) => showsItem(child, customPracticeId))
  );
}

/** Fills in a plan's drills and items as they are now: the app leaves their texts out when it saves. */
export function describeEntries(store: Store, record: PlanRecord): void {
  for (const entry of record.sessionPractices ?? []) {
    const drill = drillById(store, entry.practiceVariant?.practiceVariantId);
    if (drill) entry.practiceVariant = planShape(store, drill);
    const item = shownItem(store, entry.customPractice?.customPracticeId);
    if (item) entry.customPractice = sketchRecord(store, item);
  }
  for (const child of childrenOf(record)) describeEntries(store, child);
}
