import { live } from '../plan-edits';
import type { SessionEntityBean } from '../session-plan';
import type { MovedKind } from './moves';
import { listAt, ownIndex, type Place } from './positions';

/** Names a place in the document: "0-2-1-0". */
export function placeKey({
  sectionIndex,
  practiceRowIndex,
  column,
  noteIndex,
  spIndex,
}: Place): string {
  const steps = [sectionIndex, practiceRowIndex, column, noteIndex, spIndex];
  return steps.filter((step) => step !== undefined).join('-');
}

/** The member of a place that counts in its own list. */
export const OWN = {
  section: 'sectionIndex',
  practiceRow: 'practiceRowIndex',
  practiceNote: 'noteIndex',
  sessionPractice: 'spIndex',
} as const;

/** The first place of every list in which an item of this kind can stand, in the order of the page. */
function listsFor(plan: SessionEntityBean, kind: MovedKind): Place[] {
  if (kind === 'section') return [{ sectionIndex: 0 }];
  return live(plan.sections).flatMap((section, sectionIndex) => {
    if (kind === 'practiceRow') return [{ sectionIndex, practiceRowIndex: 0 }];
    return live(section.practices).flatMap((row, practiceRowIndex) =>
      (row.columns ?? []).flatMap((columnRecord, column) => {
        const first = { sectionIndex, practiceRowIndex, column, noteIndex: 0 };
        if (kind === 'practiceNote') return [first];
        return live(columnRecord.notes).map((_, noteIndex) => ({
          ...first,
          noteIndex,
          spIndex: 0,
        }));
      }),
    );
  });
}

/** Where an item goes one step up or down the page: past its neighbour, or into the next list. */
export function neighbour(
  plan: SessionEntityBean,
  kind: MovedKind,
  place: Place,
  step: 1 | -1,
): Place | undefined {
  const own = OWN[kind];
  const count = (at: Place) => live(listAt(plan, at)?.list).length;
  const position = ownIndex(place);
  if (step < 0 && position > 0) return { ...place, [own]: position - 1 };
  // A target lies before the item that stands there now: two on is behind the next one.
  if (step > 0 && position < count(place) - 1) return { ...place, [own]: position + 2 };
  const lists = listsFor(plan, kind);
  const here = placeKey({ ...place, [own]: 0 });
  const next = lists[lists.findIndex((list) => placeKey(list) === here) + step];
  return next && (step > 0 ? next : { ...next, [own]: count(next) });
}

/** What stands in a deleted item's place or before it, or else what held it. */
export function besideDeleted(plan: SessionEntityBean, place: Place): Place | undefined {
  const own = Object.values(OWN)
    .reverse()
    .find((member) => place[member] !== undefined);
  const left = live(listAt(plan, place)?.list).length;
  if (own && left) return { ...place, [own]: Math.min(ownIndex(place), left - 1) };
  const { sectionIndex, practiceRowIndex, column, noteIndex } = place;
  if (own === 'spIndex') return { sectionIndex, practiceRowIndex, column, noteIndex };
  return own === 'noteIndex' ? { sectionIndex, practiceRowIndex } : { sectionIndex };
}

/** Where a moved item stands afterwards. */
export function landedAt(kind: MovedKind, from: Place, target: Place): Place {
  const own = OWN[kind];
  const isSameList = placeKey({ ...from, [own]: 0 }) === placeKey({ ...target, [own]: 0 });
  const isBehind = isSameList && ownIndex(target) > ownIndex(from);
  return isBehind ? { ...target, [own]: ownIndex(target) - 1 } : target;
}
