import { toPlan } from './clipboard-plan';
import {
  childrenOf,
  idOf,
  keyOf,
  LEVELS,
  nameNewRecords,
  type PlanTree,
  ROOT,
  type TreeNode,
  treeOf,
} from './plan-tree';
import { contentOf } from './recognise-sent';
import type { SessionEntityBean } from './session-plan';

/**
 * For two devices that made a plan from the same clipboard, where only `theirs` has ids. Gives
 * matching records of `mine` the same ids, and returns the clipboard laid out as a plan with the
 * same ids.
 */
export function layOutAlike(
  clipboard: SessionEntityBean,
  mine: SessionEntityBean,
  theirs: SessionEntityBean,
): SessionEntityBean {
  const plan = toPlan(clipboard);
  adoptIds(mine, theirs);
  adoptIds(plan, theirs);
  // Records deleted in `theirs` have no id there, so they get their keys from `mine`.
  adoptIds(plan, mine);
  return plan;
}

/** Copies ids and keys to the diagrams that both plans have, and to the records around them. */
function adoptIds(plan: SessionEntityBean, other: SessionEntityBean): void {
  nameNewRecords(plan);
  const [own, others] = [treeOf(plan), treeOf(other)];
  const taken = new Set(own.keys());
  // If a diagram was removed from the clipboard, its copy in this plan has no id any more.
  const level = LEVELS.length - 1;
  const lost = new Set(
    childrenOf(own.get(ROOT)!.record, level)
      .filter((entry) => !own.has(keyOf(entry, level)))
      .map(contentOf),
  );
  for (const diagram of own.values()) {
    if (diagram.level !== level) continue;
    let node = diagram;
    let twin = others.get(diagram.key);
    // Two devices may add the same drill to different practices.
    const isOfClipboard = idOf(diagram.record, level) > 0 || lost.has(contentOf(diagram.record));
    if (isOfClipboard) twin ??= findAlike(diagram, others, taken);
    while (twin && node.key !== ROOT) {
      const isNumbered = node !== diagram && idOf(node.record, node.level) > 0;
      if (!isNumbered && !taken.has(twin.key)) {
        taken.add(twin.key);
        const { id } = LEVELS[node.level];
        const { [id]: value, newKey = node.record.newKey } = twin.record;
        Object.assign(node.record, { [id]: value, newKey });
      }
      node = own.get(node.parent)!;
      twin = others.get(twin.parent);
    }
  }
}

/**
 * Finds a diagram by its content: one that was removed from the clipboard has a new id in the other
 * plan.
 */
function findAlike(
  { level, record }: TreeNode,
  others: PlanTree,
  taken: ReadonlySet<string>,
): TreeNode | undefined {
  const content = contentOf(record);
  if (!content.trim()) return undefined;
  return [...others.values()].find(
    (one) => one.level === level && !taken.has(one.key) && contentOf(one.record) === content,
  );
}
