import { toPlan } from './clipboard-plan';
import {
  idOf,
  LEVELS,
  nameNewRecords,
  type PlanTree,
  ROOT,
  type TreeNode,
  type TreeRecord,
  treeOf,
} from './plan-tree';
import type { HeaderField, SessionEntityBean } from './session-plan';
import { PLAN_FIELDS } from './templates/plan-template';

/** Fields that only users write; the server may change any other. */
const TEXT_FIELDS = [...PLAN_FIELDS, 'duration', 'heading', 'notes', 'externalFile'];

/**
 * Checks whether a save that got no reply has reached the server. If so, the plan's new records get
 * the server's ids, so that the next save doesn't store them twice. Returns the plan as it was
 * sent, or nothing if the save hasn't arrived. `opened` is the last version known before `stored`;
 * `base` is the one from before the save.
 */
export function recogniseSent(
  plan: SessionEntityBean,
  sent: SessionEntityBean,
  opened: SessionEntityBean | undefined,
  stored: SessionEntityBean,
  base = opened,
): SessionEntityBean | undefined {
  if (opened && isOthersPlan(sent, opened, stored)) return undefined;
  const before = opened && treeOf(opened);
  const [sentTree, storedTree] = [treeOf(sent), treeOf(stored)];
  if (base && lacksChange(sentTree, storedTree, treeOf(base))) return undefined;
  const ids = idsOf(sentTree, storedTree, before);
  if (!ids.size && !(before && hasArrived(sentTree, storedTree, before))) return undefined;
  const asSent = structuredClone(sent);
  const ours = treeOf(plan);
  for (const tree of [ours, treeOf(asSent)]) {
    for (const { level, record } of tree.values()) {
      if (level < 0 || idOf(record, level) > 0) continue;
      const id = ids.get(record['newKey'] as string);
      if (id) record[LEVELS[level].id] = id;
      // This record didn't reach the server. Leave it out, or the merge takes it for one deleted
      // there.
      else if (tree !== ours) record.deleted = true;
    }
  }
  return asSent;
}

/**
 * Whether another device made the stored plan from the same clipboard: it has the clipboard's
 * texts, but none of those written here.
 */
function isOthersPlan(
  sent: SessionEntityBean,
  opened: SessionEntityBean,
  stored: SessionEntityBean,
): boolean {
  if (opened.sections?.length) return false;
  const clipboard = toPlan(opened);
  nameNewRecords(clipboard);
  const [clipboardTexts, sentTexts, storedTexts] = [clipboard, sent, stored].map((plan) => {
    const tree = treeOf(plan);
    return allTexts(tree.get(ROOT)!, tree);
  });
  const own = sentTexts.filter((text) => !clipboardTexts.includes(text));
  return own.length > 0 && !own.some((text) => storedTexts.includes(text));
}

/** Whether a stored plan is the one that this device sent as a new plan. */
export function isSentPlan(sent: SessionEntityBean, stored: SessionEntityBean): boolean {
  const [sentTree, storedTree] = [treeOf(sent), treeOf(stored)];
  return (
    isAlike(sentTree.get(ROOT)!.record, storedTree.get(ROOT)!.record) &&
    idsOf(sentTree, storedTree, undefined).size === sentTree.size - 1
  );
}

/**
 * Returns the server's ids of the records that were new when they were sent, by their keys on this
 * device.
 */
function idsOf(
  sentTree: PlanTree,
  storedTree: PlanTree,
  before: PlanTree | undefined,
): Map<string, number> {
  const ids = new Map<string, number>();
  const unmatched = new Set([...storedTree.values()].filter(({ key }) => key && !before?.has(key)));
  /** The server's key for each record found so far, by its key on this device. */
  const found = new Map<string, string>([[ROOT, ROOT]]);
  // Parents first. On each level, match records that are still as sent before those changed since.
  for (let level = 0; level < LEVELS.length; level++) {
    const sent = [...sentTree.values()].filter((node) => node.level === level);
    const isNew = (node: TreeNode) => !(idOf(node.record, level) > 0);
    for (const node of sent) if (!isNew(node)) found.set(node.key, node.key);
    for (const mustBeEqual of [true, false]) {
      for (const node of sent.filter((one) => isNew(one) && !ids.has(one.key))) {
        const match = [...unmatched].find((other) =>
          other.level !== level
            ? false
            : mustBeEqual
              ? other.parent === found.get(node.parent) &&
                isAlike(node.record, other.record) &&
                (!isUntitledPractice(node) || haveSameTexts(node, sentTree, other, storedTree))
              : sharesMostTexts(node, sentTree, other, storedTree),
        );
        if (!match) continue;
        unmatched.delete(match);
        ids.set(node.key, idOf(match.record, level));
        found.set(node.key, match.key);
      }
    }
  }
  return ids;
}

const isUntitledPractice = ({ level, record }: TreeNode) =>
  LEVELS[level].list === 'practices' && !record['title'];

/** Whether two records share a text, or both have none. */
function haveSameTexts(
  one: TreeNode,
  oneTree: PlanTree,
  other: TreeNode,
  otherTree: PlanTree,
): boolean {
  const isEmpty = !allTexts(one, oneTree).length && !allTexts(other, otherTree).length;
  return isEmpty || sharesMostTexts(one, oneTree, other, otherTree);
}

/**
 * Whether most texts of one record are also in the other. They can be the same one, moved or edited
 * since.
 */
function sharesMostTexts(
  one: TreeNode,
  oneTree: PlanTree,
  other: TreeNode,
  otherTree: PlanTree,
): boolean {
  const otherTexts = new Set(allTexts(other, otherTree));
  const texts = allTexts(one, oneTree);
  return texts.filter((text) => otherTexts.has(text)).length > texts.length / 2;
}

function allTexts({ children, record }: TreeNode, tree: PlanTree): string[] {
  const own = TEXT_FIELDS.map((name) => record[name]).filter(
    (text): text is string => typeof text === 'string' && !!text.trim(),
  );
  return [...own, ...children.flatMap((key) => allTexts(tree.get(key)!, tree))];
}

/**
 * Whether the server still has a text that this save changed, or a record that it deleted. A save
 * arrives as a whole or not at all.
 */
function lacksChange(sentTree: PlanTree, storedTree: PlanTree, before: PlanTree): boolean {
  return [...before].some(([key, { record }]) => {
    const [sent, now] = [sentTree.get(key)?.record, storedTree.get(key)?.record];
    if (!now) return false;
    if (!sent) return true;
    const [old, asSent, asStored] = [record, sent, now].map(textsOf);
    return asSent.some((text, index) => text !== old[index] && asStored[index] === old[index]);
  });
}

/** Returns a record's own texts, always in the same order. */
function textsOf(record: TreeRecord): unknown[] {
  const fields = (record['headerFields'] ?? []) as HeaderField[];
  const texts = [...TEXT_FIELDS.map((name) => record[name]), ...fields.map(({ value }) => value)];
  return texts.map((text) => text || undefined);
}

/** Whether a change from this save is on the server now and wasn't there before. */
function hasArrived(sentTree: PlanTree, storedTree: PlanTree, before: PlanTree): boolean {
  return [...sentTree.values()].some(({ key, record }) => {
    const [old, now] = [before.get(key)?.record, storedTree.get(key)?.record];
    return !!old && !!now && isAlike(record, now) && !isAlike(record, old);
  });
}

function isAlike(one: TreeRecord, other: TreeRecord): boolean {
  const isLike = (name: string) =>
    Array.isArray(one[name]) || (one[name] || '') === (other[name] || '');
  return TEXT_FIELDS.every(isLike) && contentOf(one) === contentOf(other);
}

/** Identifies the drill or item in a diagram. */
export function contentOf({ customPractice, practiceVariant }: TreeRecord): string {
  const { customPracticeId } = (customPractice ?? {}) as { customPracticeId?: number };
  const { practiceVariantId } = (practiceVariant ?? {}) as { practiceVariantId?: number };
  return `${customPracticeId ?? ''} ${practiceVariantId ?? ''}`;
}
