import { withoutDeleted } from '../plan-edits';
import type { SessionEntityBean } from '../session-plan';
import type { MovedKind } from './moves';
import { listAt, ownIndex, type PlanPosition } from './positions';

/** Returns a place as text, such as "0-2-1-0". */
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

/** For each kind of item, the field of a place that holds its index in its own list. */
export const OWN = {
  section: 'sectionIndex',
  practiceRow: 'practiceRowIndex',
  practiceNote: 'noteIndex',
  sessionPractice: 'spIndex',
} as const;

/** Returns the first place of each list that can hold this kind of item, in page order. */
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
  const own = OWN[kind];
  const count = (at: PlanPosition) => withoutDeleted(listAt(plan, at)?.list).length;
  const position = ownIndex(from);
  if (step < 0 && position > 0) return { ...from, [own]: position - 1 };
  // An item is moved to before its target, so passing the next item takes two positions.
  if (step > 0 && position < count(from) - 1) return { ...from, [own]: position + 2 };
  const lists = listsFor(plan, kind);
  const here = positionKey({ ...from, [own]: 0 });
  const next = lists[lists.findIndex((list) => positionKey(list) === here) + step];
  return next && (step > 0 ? next : { ...next, [own]: count(next) });
}

/**
 * Returns the item that took a deleted one's place, else the one before it, else what contained it.
 */
export function besideDeleted(
  plan: SessionEntityBean,
  position: PlanPosition,
): PlanPosition | undefined {
  const own = Object.values(OWN)
    .reverse()
    .find((member) => position[member] !== undefined);
  const left = withoutDeleted(listAt(plan, position)?.list).length;
  if (own && left) return { ...position, [own]: Math.min(ownIndex(position), left - 1) };
  const { sectionIndex, practiceRowIndex, column, noteIndex } = position;
  if (own === 'spIndex') return { sectionIndex, practiceRowIndex, column, noteIndex };
  return own === 'noteIndex' ? { sectionIndex, practiceRowIndex } : { sectionIndex };
}

/** Returns an item's place after its move. */
export function landedAt(kind: MovedKind, from: PlanPosition, target: PlanPosition): PlanPosition {
  const own = OWN[kind];
  const isSameList = positionKey({ ...from, [own]: 0 }) === positionKey({ ...target, [own]: 0 });
  const isBehind = isSameList && ownIndex(target) > ownIndex(from);
  return isBehind ? { ...target, [own]: ownIndex(target) - 1 } : target;
}
