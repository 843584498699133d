import { withoutDeleted } from '../plan-edits';
import type { SessionEntityBean } from '../session-plan';
import type { MovedKind } from './moves';
import { listAt, ownIndex, type PlanPosition } from './positions';

/** Returns a position as text, such as "0-2-1-0". */
export function positionKey({
  sectionIndex,
  practiceRowIndex,
  column,
  noteIndex,
  spIndex,
}: PlanPosition): string {
  const steps = [sectionIndex, practiceRowIndex, column, noteIndex, spIndex];
  return steps.filter((step) => step !== undefined).join('-');
}

/** For each kind of item, the field of `PlanPosition` with its index in its own list. */
export const INDEX_FIELDS = {
  section: 'sectionIndex',
  practiceRow: 'practiceRowIndex',
  practiceNote: 'noteIndex',
  sessionPractice: 'spIndex',
} as const;

/** Returns the first position of each list that can hold this kind of item, in page order. */
function listsFor(plan: SessionEntityBean, kind: MovedKind): PlanPosition[] {
  if (kind === 'section') return [{ sectionIndex: 0 }];
  return withoutDeleted(plan.sections).flatMap((section, sectionIndex) => {
    if (kind === 'practiceRow') return [{ sectionIndex, practiceRowIndex: 0 }];
    return withoutDeleted(section.practices).flatMap((row, practiceRowIndex) =>
      (row.columns ?? []).flatMap((columnRecord, column) => {
        const first = { sectionIndex, practiceRowIndex, column, noteIndex: 0 };
        if (kind === 'practiceNote') return [first];
        return withoutDeleted(columnRecord.notes).map((_, noteIndex) => ({
          ...first,
          noteIndex,
          spIndex: 0,
        }));
      }),
    );
  });
}

/**
 * Returns the target for moving an item one step up or down: past its neighbour, or into the next
 * list.
 */
export function neighbour(
  plan: SessionEntityBean,
  kind: MovedKind,
  from: PlanPosition,
  step: 1 | -1,
): PlanPosition | undefined {
  const indexField = INDEX_FIELDS[kind];
  const count = (at: PlanPosition) => withoutDeleted(listAt(plan, at)?.list).length;
  const position = ownIndex(from);
  if (step < 0 && position > 0) return { ...from, [indexField]: position - 1 };
  // An item is moved to before its target, so passing the next item takes two positions.
  if (step > 0 && position < count(from) - 1) return { ...from, [indexField]: position + 2 };
  const lists = listsFor(plan, kind);
  const here = positionKey({ ...from, [indexField]: 0 });
  const next = lists[lists.findIndex((list) => positionKey(list) === here) + step];
  return next && (step > 0 ? next : { ...next, [indexField]: count(next) });
}

/**
 * Returns the position of the item that followed a deleted one, else of the one before it, else of
 * what contained it.
 */
export function positionAfterDeletion(
  plan: SessionEntityBean,
  position: PlanPosition,
): PlanPosition | undefined {
  const indexField = Object.values(INDEX_FIELDS)
    .reverse()
    .find((member) => position[member] !== undefined);
  const left = withoutDeleted(listAt(plan, position)?.list).length;
  if (indexField && left)
    return { ...position, [indexField]: Math.min(ownIndex(position), left - 1) };
  const { sectionIndex, practiceRowIndex, column, noteIndex } = position;
  if (indexField === 'spIndex') return { sectionIndex, practiceRowIndex, column, noteIndex };
  return indexField === 'noteIndex' ? { sectionIndex, practiceRowIndex } : { sectionIndex };
}

/** Returns an item's position after its move to before `target`. */
export function positionAfterMove(
  kind: MovedKind,
  from: PlanPosition,
  target: PlanPosition,
): PlanPosition {
  const indexField = INDEX_FIELDS[kind];
  const isSameList =
    positionKey({ ...from, [indexField]: 0 }) === positionKey({ ...target, [indexField]: 0 });
  const isBehind = isSameList && ownIndex(target) > ownIndex(from);
  return isBehind ? { ...target, [indexField]: ownIndex(target) - 1 } : target;
}
