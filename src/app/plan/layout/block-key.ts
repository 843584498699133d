import { newUuid } from '../../core/uuid';
import { withoutDeleted } from '../plan-edits';
import type { SessionEntityBean } from '../session-plan';
import { blockAt, type PlanPosition } from './positions';

/*
 * A block that waits for a diagram gets a key on this device. Its position can change until then,
 * and so can its id: if another device deletes the block, but this one has edited it, it is saved
 * again as a new one.
 */

/** Returns the key for `findBlock`, which finds the block even if others have changed the plan. */
export function blockKeyAt(plan: SessionEntityBean, position: PlanPosition): string | undefined {
  const block = blockAt(plan, position);
  if (block) block.newKey ??= newUuid();
  return block?.newKey;
}

export function findBlock(plan: SessionEntityBean, blockKey: string): PlanPosition | undefined {
  return positionsOfBlocks(plan).find((position) => blockAt(plan, position)?.newKey === blockKey);
}

/** Gives the blocks of a saved plan the keys that they had before, because the server drops them. */
export function keepBlockKeys(sent: SessionEntityBean, saved: SessionEntityBean): void {
  for (const position of positionsOfBlocks(sent)) {
    const { newKey, practiceNoteId: id } = blockAt(sent, position)!;
    if (!newKey) continue;
    const isSame = (one: PlanPosition) => blockAt(saved, one)?.practiceNoteId === id;
    const found = id > 0 ? positionsOfBlocks(saved).find(isSame) : position;
    const block = found && blockAt(saved, found);
    if (block) block.newKey = newKey;
  }
}

function positionsOfBlocks({ sections }: SessionEntityBean): PlanPosition[] {
  return withoutDeleted(sections).flatMap(({ practices }, sectionIndex) =>
    withoutDeleted(practices).flatMap(({ columns = [] }, practiceRowIndex) =>
      columns.flatMap(({ notes }, column) =>
        withoutDeleted(notes).map((_, noteIndex) => ({
          sectionIndex,
          practiceRowIndex,
          column,
          noteIndex,
        })),
      ),
    ),
  );
}
