import { newUuid } from '../../core/uuid';
import { live } from '../plan-edits';
import type { SessionEntityBean } from '../session-plan';
import { blockAt, type Place } from './positions';

/*
 * A block that waits for a diagram gets a key on this device. Its place can change until then, and
 * so can its id: if another device deletes the block, but this one has edited it, it is saved again
 * as a new one.
 */

/** Returns the key by which a block is found again after others have changed the plan. */
export function blockKeyAt(plan: SessionEntityBean, place: Place): string | undefined {
  const block = blockAt(plan, place);
  if (block) block.newKey ??= newUuid();
  return block?.newKey;
}

export function findBlock(plan: SessionEntityBean, blockKey: string): Place | undefined {
  return placesOfBlocks(plan).find((place) => blockAt(plan, place)?.newKey === blockKey);
}

/** Gives the blocks of a saved plan the keys that they had before, because the server drops them. */
export function keepBlockKeys(sent: SessionEntityBean, saved: SessionEntityBean): void {
  for (const place of placesOfBlocks(sent)) {
    const { newKey, practiceNoteId: id } = blockAt(sent, place)!;
    if (!newKey) continue;
    const isSame = (one: Place) => blockAt(saved, one)?.practiceNoteId === id;
    const found = id > 0 ? placesOfBlocks(saved).find(isSame) : place;
    const block = found && blockAt(saved, found);
    if (block) block.newKey = newKey;
  }
}

function placesOfBlocks({ sections }: SessionEntityBean): Place[] {
  return live(sections).flatMap(({ practices }, sectionIndex) =>
    live(practices).flatMap(({ columns = [] }, practiceRowIndex) =>
      columns.flatMap(({ notes }, column) =>
        live(notes).map((_, noteIndex) => ({ sectionIndex, practiceRowIndex, column, noteIndex })),
      ),
    ),
  );
}
