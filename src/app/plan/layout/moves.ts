import { moveRecord } from '../plan-edits';
import type { SessionEntityBean } from '../session-plan';
import { listAt, listIndex, ownIndex, type Place, recordAt } from './positions';

/** What can be moved, and only to places of its own kind. */
export type MovedKind = 'section' | 'practiceRow' | 'practiceNote' | 'sessionPractice';

/** A move on the page: the target is the place before which the item goes. */
export interface ReorderRecord {
  reorder: true;
  /** The place as the page named it; a drop reported twice has the same. */
  dropZoneId: string;
  target: Place & { type: MovedKind };
  original: Place & { type: MovedKind };
}

/** Moves an item of the plan; false, with nothing changed, when it or its target is not there. */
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
