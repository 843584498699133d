import { moveRecord } from '../plan-edits';
import type { SessionEntityBean } from '../session-plan';
import { listAt, listIndex, ownIndex, type PlanPosition, recordAt } from './positions';

/** The kinds of items that can be moved. */
export type MovedKind = 'section' | 'practiceRow' | 'practiceNote' | 'sessionPractice';

/** A move on the page: the item goes before the one that is now at the target. */
export interface ReorderRecord {
  reorder: true;
  /** Id of the drop zone on the page; the same if a drop is reported twice. */
  dropZoneId: string;
  target: PlanPosition & { type: MovedKind };
  original: PlanPosition & { type: MovedKind };
}

/**
 * Moves an item of the plan. Returns false and changes nothing if the item or its target is
 * missing.
 */
export function applyMove(
  plan: SessionEntityBean,
  { original, target }: Pick<ReorderRecord, 'original' | 'target'>,
): boolean {
  const source = listAt(plan, original);
  const goal = listAt(plan, target);
  const record = recordAt(plan, original);
  if (!source || !goal || !record) return false;
  if (original.type === 'section') plan.modified = true;
  const from = source.list.indexOf(record);
  moveRecord(source, from, goal, listIndex(goal.list, ownIndex(target)));
  return true;
}
