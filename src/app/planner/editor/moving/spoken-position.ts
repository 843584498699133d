/*
 * Turns an item's indexes into a phrase with its number, the size of its list without deleted
 * items, and the levels that contain it.
 */
import type { MovedKind } from '../../../plan/layout/moves';
import { listAt, ownIndex, type PlanPosition } from '../../../plan/layout/positions';
import { withoutDeleted } from '../../../plan/plan-edits';
import type { SessionEntityBean } from '../../../plan/session-plan';

/**
 * A name that equals a level key in `spokenPosition` keeps that level out of the context;
 * "diagram" equals none.
 */
export const KIND_NAMES: Record<MovedKind, string> = {
  section: 'section',
  practiceRow: 'practice',
  practiceNote: 'text block',
  sessionPractice: 'diagram',
};

/** Describes an item's position for screen readers, such as "Practice 2 of 3 in section 1". */
export function spokenPosition(
  plan: SessionEntityBean,
  kind: MovedKind,
  position: PlanPosition,
): string {
  const name = KIND_NAMES[kind];
  const count = withoutDeleted(listAt(plan, position)?.list).length;
  const own = `${name[0].toUpperCase()}${name.slice(1)} ${ownIndex(position) + 1} of ${count}`;
  // For a text block at section 0, row 1, column 1, note 1, the own level is skipped and "column
  // 2, practice 2, section 1" remains.
  const context = Object.entries({
    'text block': position.noteIndex,
    column: position.column,
    practice: position.practiceRowIndex,
    section: position.sectionIndex,
  }).flatMap(([level, index]) =>
    index === undefined || level === name ? [] : `${level} ${index + 1}`,
  );
  return context.length ? `${own} in ${context.join(', ')}` : own;
}
