import { sectionsOf } from './clipboard-plan';
import { addRecord, withoutDeleted } from './plan-edits';
import {
  LEVELS,
  nameNewRecords,
  type PlanTree,
  ROOT,
  type TreeNode,
  type TreeRecord,
  treeOf,
} from './plan-tree';
import { layOutAlike } from './same-clipboard';
import type { HeaderField, SessionEntityBean, SessionPracticeBean } from './session-plan';

/**
 * Fields that aren't compared: ids, positions, flags, and fields that exist only on this device.
 */
const NOT_COMPARED = new Set<string>([
  ...LEVELS.map(({ id }) => id),
  ...['orderIndex', 'orderCode', 'modified', 'deleted', 'sessionPracticeCount', 'headerFields'],
  ...['tidyDescription', 'calcScale', 'row', 'newKey'],
]);

const LISTS = new Set<string>(LEVELS.map(({ list }) => list));

/**
 * Merges the plan on this device (`mine`) with the one on the server (`theirs`); `opened` is the
 * plan before both were changed. Changes from both sides are kept; if both changed the same text,
 * the one from this device wins. A record that one side deleted while the other edited it is kept.
 * Save the result as a whole. Only `mine` is changed: its records get keys and ids.
 */
export function mergePlans(
  opened: SessionEntityBean,
  mine: SessionEntityBean,
  theirs: SessionEntityBean,
): SessionEntityBean {
  if (!opened.sections?.length && theirs.sections?.length) {
    return mergePlans(layOutAlike(opened, mine, theirs), mine, theirs);
  }
  const added = addedToClipboard(opened, theirs);
  const removedDiagrams = new Set(
    addedToClipboard(theirs, opened).map((entry) => `${LEVELS[4].id} ${entry.sessionPracticeId}`),
  );
  const openedTree = treeOf(opened);
  nameNewRecords(mine);
  const plan = new Merge(openedTree, treeOf(mine), treeOf(theirs), removedDiagrams).plan();
  if (plan.sections?.length && added.length) {
    const [section] = plan.sections;
    const clipboard = { ...theirs, sections: [], sessionPractices: added };
    const rows = sectionsOf(clipboard)[0].practices ?? [];
    for (const row of rows) addRecord((section.practices ??= []), row, section);
  }
  return plan;
}

/** Returns the diagrams that were added to a clipboard. */
function addedToClipboard(
  before: SessionEntityBean,
  now: SessionEntityBean,
): SessionPracticeBean[] {
  const known = new Set(before.sessionPractices?.map((entry) => entry?.sessionPracticeId));
  return withoutDeleted(now.sessionPractices).filter(({ sessionPracticeId: id }) => !known.has(id));
}

class Merge {
  /** The key of the parent for each record that is kept. */
  private readonly parents = new Map<string, string>();
  /** Records that were edited here but deleted on the server; they are saved again as new ones. */
  private readonly revived = new Set<string>();

  constructor(
    private readonly opened: PlanTree,
    private readonly mine: PlanTree,
    private readonly theirs: PlanTree,
    /**
     * Diagrams removed from the clipboard after this plan was made from it; they stay in the plan.
     */
    private readonly removedDiagrams: ReadonlySet<string>,
  ) {
    // Parents first, because a record can only be kept inside a parent that is kept.
    const all = [...new Set([...mine.keys(), ...theirs.keys()])].filter((key) => key !== ROOT);
    const level = (key: string) => (mine.get(key) ?? theirs.get(key))!.level;
    for (const key of all.sort((a, b) => level(a) - level(b))) this.chooseParent(key);
  }

  plan(): SessionEntityBean {
    const fields = mergeHeader(this.opened, this.mine, this.theirs);
    return { ...this.build(ROOT), headerFields: fields } as unknown as SessionEntityBean;
  }

  // --- What stays, and where -----------------------------------------------------------------

  private chooseParent(key: string): void {
    const [opened, mine, theirs] = [this.opened, this.mine, this.theirs].map((t) => t.get(key));
    if (!this.stays(key, opened, mine, theirs)) return;
    const isMovedHere = !!mine && mine.parent !== opened?.parent;
    const candidates = isMovedHere ? [mine, theirs, opened] : [theirs, mine, opened];
    const exists = (parent: string | undefined) =>
      parent === ROOT || this.parents.has(parent ?? '-');
    const parent = candidates.map((node) => node?.parent).find(exists);
    if (parent !== undefined) this.parents.set(key, parent);
  }

  private stays(key: string, opened?: TreeNode, mine?: TreeNode, theirs?: TreeNode): boolean {
    if (mine && theirs) return true;
    if (!opened) {
      if (this.removedDiagrams.has(key)) this.revived.add(key);
      return true;
    }
    if (theirs) return isTouched(key, this.theirs, this.opened) || this.isDeletedWithParent(theirs);
    const isRevived = isTouched(key, this.mine, this.opened) || this.revived.has(mine!.parent);
    if (isRevived) this.revived.add(key);
    return isRevived;
  }

  /**
   * Whether the record was deleted here only with its parent, which is kept because of edits on the
   * server.
   */
  private isDeletedWithParent({ parent }: TreeNode): boolean {
    return parent !== ROOT && !this.mine.has(parent) && this.parents.has(parent);
  }

  // --- The records ---------------------------------------------------------------------------

  private build(key: string): TreeRecord {
    const [mine, theirs] = [this.mine.get(key), this.theirs.get(key)];
    const level = (mine ?? theirs)!.level;
    const record = this.fields(key);
    const below = LEVELS[level + 1];
    if (!below) return record;
    const children = this.order(key).map((child, orderIndex) => ({
      ...this.build(child),
      orderIndex,
    }));
    record[below.list] = [...children, ...this.deletedIn(key)];
    if (below.list === 'sessionPractices') record['sessionPracticeCount'] = children.length;
    return record;
  }

  /** Returns the record with each field from the side that changed it. */
  private fields(key: string): TreeRecord {
    const [opened, mine, theirs] = [this.opened, this.mine, this.theirs].map(
      (tree) => tree.get(key)?.record,
    );
    const record = { ...theirs, ...mine, modified: true, deleted: false } as TreeRecord;
    for (const name of Object.keys(theirs ?? {})) {
      if (!mine || !isCompared(name, theirs![name])) continue;
      if (isSame(mine[name], opened?.[name])) record[name] = theirs![name];
    }
    if (this.revived.has(key)) record[LEVELS[this.mine.get(key)!.level].id] = -1;
    return record;
  }

  /**
   * Returns the deleted records with their flag, because the server keeps any record that a save
   * leaves out.
   */
  private deletedIn(parent: string): TreeRecord[] {
    return (this.theirs.get(parent)?.children ?? [])
      .filter((key) => !this.parents.has(key))
      .map((key) => ({ ...this.theirs.get(key)!.record, deleted: true, modified: true }));
  }

  /**
   * Returns the children in the order of the side that changed it; those that only the other side
   * has follow their neighbours.
   */
  private order(parent: string): string[] {
    const isChild = (key: string) => this.parents.get(key) === parent;
    const [opened, mine, theirs] = [this.opened, this.mine, this.theirs].map(
      (tree) => tree.get(parent)?.children.filter(isChild) ?? [],
    );
    const known = new Set(opened);
    const isSorted = !isSame(
      mine.filter((key) => known.has(key)),
      opened.filter((key) => mine.includes(key)),
    );
    const [first, second] = isSorted ? [mine, theirs] : [theirs, mine];
    const result = [...first];
    second.forEach((key, index) => {
      if (result.includes(key)) return;
      const before = second
        .slice(0, index)
        .filter((one) => result.includes(one))
        .at(-1);
      result.splice(before === undefined ? 0 : result.indexOf(before) + 1, 0, key);
    });
    // Records whose new parent was deleted come back to this one.
    const others = [...this.parents.keys()].filter((key) => isChild(key) && !result.includes(key));
    return [...result, ...others];
  }
}

/** Whether a record or anything in it was changed or added since the plan was opened. */
function isTouched(key: string, tree: PlanTree, opened: PlanTree): boolean {
  const [now, before] = [tree.get(key), opened.get(key)];
  if (!now) return false;
  if (!before) return true;
  const isChanged = Object.keys(now.record).some(
    (name) => isCompared(name, now.record[name]) && !isSame(now.record[name], before.record[name]),
  );
  return isChanged || now.children.some((child) => isTouched(child, tree, opened));
}

/** Header fields are matched by their position. */
function mergeHeader(...trees: PlanTree[]): HeaderField[] {
  const [opened, mine, theirs] = trees.map(
    (tree) => (tree.get(ROOT)?.record['headerFields'] ?? []) as HeaderField[],
  );
  const length = Math.max(mine.length, theirs.length);
  return Array.from({ length }, (_, index) => {
    const value = mine[index]?.value ?? '';
    const isMine = value !== (opened[index]?.value ?? '');
    const known = theirs[index] ?? mine[index];
    return isMine ? { ...known, value, modified: true } : { ...known };
  });
}

/** Lists of records are merged separately. "notes" can be such a list or a text. */
function isCompared(name: string, value: unknown): boolean {
  return !NOT_COMPARED.has(name) && !(Array.isArray(value) && LISTS.has(name));
}

function isSame(one: unknown, other: unknown): boolean {
  return JSON.stringify(comparable(one)) === JSON.stringify(comparable(other));
}

/**
 * Returns the id of a diagram's drill or item, because its texts and ratings can change without the
 * plan. A missing value equals an empty text.
 */
function comparable(value: unknown): unknown {
  const { customPracticeId, practiceVariantId } = Object(value);
  return customPracticeId ?? practiceVariantId ?? value ?? '';
}
