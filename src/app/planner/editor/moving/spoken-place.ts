/*
 * Builds a spoken phrase from an item's indexes: its kind, its number among the items that `live`
 * keeps, then the levels around it from the inside out.
 */
import { live } from '../../../plan/plan-edits';
import type { MovedKind } from '../../../plan/layout/moves';
import { listAt, ownIndex, type Place } from '../../../plan/layout/positions';
import type { SessionEntityBean } from '../../../plan/session-plan';

/**
 * The names must match the level keys in `spokenPlace`, or an item's own level would be repeated
 * after "in".
 */
export const KIND_NAMES: Record<MovedKind, string> = {
  section: 'section',
  practiceRow: 'practice',
  practiceNote: 'text block',
  sessionPractice: 'diagram',
};

/** Describes an item's position for screen readers, such as "Practice 2 of 3 in section 1". */
export function spokenPlace(plan: SessionEntityBean, kind: MovedKind, place: Place): string {
  const name = KIND_NAMES[kind];
  const count = live(listAt(plan, place)?.list).length;
  const own = `${name[0].toUpperCase()}${name.slice(1)} ${ownIndex(place) + 1} of ${count}`;
  // Indexes start at 0 and are spoken from 1; undefined levels are left out.
  const around = Object.entries({
    'text block': place.noteIndex,
    column: place.column,
    practice: place.practiceRowIndex,
    section: place.sectionIndex,
  }).flatMap(([level, index]) =>
    index === undefined || level === name ? [] : `${level} ${index + 1}`,
  );
  return around.length ? `${own} in ${around.join(', ')}` : own;
}
