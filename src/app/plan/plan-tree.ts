import { newUuid } from '../core/uuid';
import { withoutDeleted } from './plan-edits';
import type { ListedRecord, SessionEntityBean } from './session-plan';

/** The levels of a plan, from the top down: the name of the list and of its records' ids. */
export const LEVELS = [
  { list: 'sections', id: 'sessionSectionId' },
  { list: 'practices', id: 'sectionPracticeId' },
  { list: 'columns', id: 'practiceColumnId' },
  { list: 'notes', id: 'practiceNoteId' },
  { list: 'sessionPractices', id: 'sessionPracticeId' },
] as const;

/** A record of any level. */
export type TreeRecord = ListedRecord & Record<string, unknown>;

/** A record and its position in the plan. Its key stays the same when it moves. */
export interface TreeNode {
  key: string;
  level: number;
  record: TreeRecord;
  /** The key of the record whose list holds it; '' for the plan itself. */
  parent: string;
  children: string[];
}

export type PlanTree = Map<string, TreeNode>;

export const ROOT = '';

/** Returns the plan's records by key, without deleted ones and everything in them. */
export function treeOf(plan: SessionEntityBean): PlanTree {
  const record = plan as unknown as TreeRecord;
  const tree: PlanTree = new Map();
  const visit = (node: TreeNode) => {
    tree.set(node.key, node);
    for (const child of childrenOf(node.record, node.level + 1)) {
      const key = keyOf(child, node.level + 1);
      node.children.push(key);
      visit({ key, level: node.level + 1, record: child, parent: node.key, children: [] });
    }
  };
  visit({ key: ROOT, level: -1, record, parent: ROOT, children: [] });
  return tree;
}

export function childrenOf(record: TreeRecord, level: number): TreeRecord[] {
  const list = LEVELS[level]?.list;
  return list ? withoutDeleted(record[list] as TreeRecord[] | undefined) : [];
}

export function keyOf(record: TreeRecord, level: number): string {
  const id = idOf(record, level);
  return id > 0 ? `${LEVELS[level].id} ${id}` : (record['newKey'] as string);
}

export function idOf(record: TreeRecord, level: number): number {
  return Number(record[LEVELS[level].id]);
}

/** Gives a key to each record that has no id from the server yet. */
export function nameNewRecords(plan: SessionEntityBean): void {
  const visit = (record: TreeRecord, level: number) => {
    for (const child of childrenOf(record, level)) {
      if (!(idOf(child, level) > 0)) child['newKey'] ??= newUuid();
      visit(child, level + 1);
    }
  };
  visit(plan as unknown as TreeRecord, 0);
}
