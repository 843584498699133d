import { keyOf, LEVELS, nameNewRecords, ROOT, treeOf } from '../plan-tree';
import type { SessionEntityBean } from '../session-plan';
import { blockAt, type Place } from './positions';

const BLOCK = LEVELS.findIndex(({ list }) => list === 'notes');

/** Returns the key by which a block is found again after others have changed the plan. */
export function blockKeyAt(plan: SessionEntityBean, place: Place): string | undefined {
  nameNewRecords(plan);
  const block = blockAt(plan, place);
  return block && keyOf({ ...block }, BLOCK);
}

/** Finds a block by its key, or by the one that it had before the server numbered it. */
export function findBlock(
  plan: SessionEntityBean,
  blockKey: string,
): { key: string; place: Place } | undefined {
  const tree = treeOf(plan);
  const isIt = ({ key, record }: { key: string; record: { newKey?: string } }) =>
    key === blockKey || record.newKey === blockKey;
  const block = [...tree.values()].find(isIt);
  if (!block) return undefined;
  const steps: number[] = [];
  for (let { key, parent } = block; key !== ROOT; { key, parent } = tree.get(parent)!) {
    steps.unshift(tree.get(parent)!.children.indexOf(key));
  }
  const [sectionIndex, practiceRowIndex, column, noteIndex] = steps;
  return { key: block.key, place: { sectionIndex, practiceRowIndex, column, noteIndex } };
}

/** Returns the block's key after a save: the reply has new ids, but not this device's keys. */
export function blockKeyAfterSave(
  sent: SessionEntityBean,
  saved: SessionEntityBean,
  blockKey: string,
): string | undefined {
  const block = findBlock(sent, blockKey);
  return block && (findBlock(saved, block.key)?.key ?? blockKeyAt(saved, block.place));
}
