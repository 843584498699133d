import { drillById, planShape } from '../drills/library.ts';
import { type SignedInPerson, ownerOf, type Person, pupilIdOf } from '../person.ts';
import { accessToSketch } from '../sketches/rights.ts';
import type { Sketch } from '../sketches/sketch-record.ts';
import { shownItem, sketchById, sketchRecord } from '../sketches/sketch.ts';
import { isOnItsWay } from '../sketches/uploads.ts';
import type { Store } from '../store.ts';
import type { PlanRecord } from './plan-record.ts';
import { plans } from './plan-store.ts';
import { accessToPlan } from './rights.ts';

/** Returns the records in these lists. Texts are skipped, such as the `notes` of a block. */
const recordsIn = (record: PlanRecord, lists: string[]): PlanRecord[] =>
  lists.flatMap((list) => record[list] ?? []).filter((one) => one && typeof one === 'object');

/** Returns the records directly inside a plan, section, row or column. */
const childrenOf = (record: PlanRecord): PlanRecord[] =>
  recordsIn(record, ['sections', 'practices', 'columns', 'notes']);

const entriesIn = (record: PlanRecord): PlanRecord[] => [
  ...recordsIn(record, ['sessionPractices']),
  ...childrenOf(record).flatMap(entriesIn),
];

const itemOf = ({ customPractice }: PlanRecord) => Number(customPractice?.customPracticeId);

const entriesWith = (plan: PlanRecord, id: number): PlanRecord[] =>
  entriesIn(plan).filter((entry) => itemOf(entry) === id);

/** Whether a plan contains the item in one of its diagrams. */
export const showsItem = (plan: PlanRecord, id: number): boolean =>
  entriesWith(plan, id).length > 0;

/** Returns the person who added an entry to a plan. In older plans, that is the owner. */
function adderOf(store: Store, plan: PlanRecord, { addedBy }: PlanRecord): Person {
  const [account, pupil] = addedBy ?? [plan.ownerId, plan.userProfileId];
  return ownerOf(store, account, pupil);
}

/**
 * Whether a plan may show an item that it contains: one of those who added it must still have
 * access to it. Deleted items stay visible, because access to them can't be withdrawn any more.
 */
function isShown(store: Store, plan: PlanRecord, item: Sketch, passed?: Set<PlanRecord>): boolean {
  const { customPracticeId: id } = item;
  return (
    !sketchById(store, id) ||
    entriesWith(plan, id).some((entry) => seesItem(adderOf(store, plan, entry), item, passed))
  );
}

/**
 * Whether a person can see an item, either directly or in a plan that shows it. They may then also
 * use it in their own plans.
 */
function seesItem(person: Person, item: Sketch, passed = new Set<PlanRecord>()): boolean {
  const { store } = person;
  const isFresh = (plan: PlanRecord) => !passed.has(plan) && !!passed.add(plan);
  const isReader = (plan: PlanRecord) =>
    showsItem(plan, item.customPracticeId) && !!accessToPlan(person, plan);
  return (
    !!accessToSketch(person, item) ||
    plans(store).some(
      (plan) => isReader(plan) && isFresh(plan) && isShown(store, plan, item, passed),
    )
  );
}

/**
 * Call this before an item is deleted. It removes the item from plans that don't show it; the
 * others keep it.
 */
export function forgetHidden(store: Store, item: Sketch): void {
  for (const plan of plans(store)) {
    if (!showsItem(plan, item.customPracticeId) || isShown(store, plan, item)) continue;
    for (const entry of entriesIn(plan))
      if (itemOf(entry) === item.customPracticeId) entry.customPractice = null;
  }
}

/**
 * Records who adds each item to a plan, since that decides whether the plan shows it. Items that
 * the person can't see are kept, because their author may have made them private later. Ids of
 * deleted or future items are dropped unless the plan already has them.
 */
export function checkItems(
  person: SignedInPerson,
  record: PlanRecord,
  stored: PlanRecord = {},
): void {
  const isKnown = (entry: PlanRecord) => {
    const id = itemOf(entry);
    const item = shownItem(person.store, id);
    const adder = [person.account.user.userAccountId, pupilIdOf(person)];
    const former = formerOf(person, entry, stored);
    entry.addedBy = former ? former.addedBy : adder;
    if (!id || showsItem(stored, id) || sketchById(person.store, id)) return true;
    return item ? seesItem(person, item) : isOnItsWay(person, id);
  };
  if (record.sessionPractices) record.sessionPractices = record.sessionPractices.filter(isKnown);
  for (const child of childrenOf(record)) checkItems(person, child, stored);
}

/**
 * Returns the stored entry that was sent again or copied. A copy counts as added by the person who
 * made it if they have access to the item themselves.
 */
function formerOf(
  person: SignedInPerson,
  entry: PlanRecord,
  stored: PlanRecord,
): PlanRecord | undefined {
  const { store } = person;
  const id = itemOf(entry);
  const known = entriesWith(stored, id);
  const same = known.find((one) => one.sessionPracticeId === entry.sessionPracticeId);
  const item = sketchById(store, id);
  if (same || (item && accessToSketch(person, item))) return same;
  // Seeing the item in this plan doesn't count.
  const isSeen = (one: PlanRecord) =>
    !!item && seesItem(adderOf(store, stored, one), item, new Set([stored]));
  return known.find(isSeen) ?? known[0];
}

/**
 * Adds the current texts of a plan's drills and items, which the app leaves out when it saves. An
 * item that may not be shown keeps its entry, without content.
 */
export function describeEntries(person: Person, plan: PlanRecord): void {
  const { store } = person;
  for (const entry of entriesIn(plan)) {
    const drill = drillById(store, entry.practiceVariant?.practiceVariantId);
    if (drill) entry.practiceVariant = planShape(store, drill);
    const item = shownItem(store, itemOf(entry));
    if (!item) continue;
    const { customPracticeId } = item;
    const isSeen = accessToSketch(person, item) || isShown(store, plan, item);
    entry.customPractice = isSeen ? sketchRecord(store, item) : { customPracticeId };
  }
  for (const entry of entriesIn(plan)) delete entry.addedBy;
}
