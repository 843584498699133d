import { drillById, planShape } from '../drills/library.ts';
import { type Member, ownerOf, type Person, pupilIdOf } from '../person.ts';
import { accessToSketch } from '../sketches/rights.ts';
import { shownItem, sketchById, sketchRecord } from '../sketches/sketch.ts';
import type { Sketch } from '../sketches/sketch-record.ts';
import { isOnItsWay } from '../sketches/uploads.ts';
import type { Store } from '../store.ts';
import { plans } from './plan-store.ts';
import type { PlanRecord } from './plan-record.ts';
import { accessToPlan } from './rights.ts';

/** What a plan, section, row or column holds; a block's "notes" are words. */
const childrenOf = (record: PlanRecord): PlanRecord[] =>
  ['sections', 'practices', 'columns', 'notes']
    .flatMap((list) => record[list] ?? [])
    .filter((child) => child && typeof child === 'object');

const entriesIn = (record: PlanRecord): PlanRecord[] => [
  ...(record.sessionPractices ?? []),
  ...childrenOf(record).flatMap(entriesIn),
];

const itemOf = ({ customPractice }: PlanRecord) => Number(customPractice?.customPracticeId);

/** Whether one of a plan's diagrams is this item. */
export const showsItem = (plan: PlanRecord, id: number): boolean =>
  entriesIn(plan).some((entry) => itemOf(entry) === id);

/**
 * Whether a plan still shows an item that it holds: for as long as whoever put it in may see it. Older plans
 * don't tell who, and mean their owner. What is deleted can't be taken back any more.
 */
function isShown(store: Store, plan: PlanRecord, item: Sketch, passed?: Set<PlanRecord>): boolean {
  const { addedBy } = entriesIn(plan).find((one) => itemOf(one) === item.customPracticeId) ?? {};
  const [account, pupil] = addedBy ?? [plan.ownerId, plan.userProfileId];
  const isDeleted = !sketchById(store, item.customPracticeId);
  return isDeleted || seesItem(ownerOf(store, account, pupil), item, passed);
}

/** Whether somebody sees an item, by itself or in a plan that shows it: they may build on that. */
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

/** An item is about to be deleted: plans that show it keep it, and the others forget it. */
export function forgetHidden(store: Store, item: Sketch): void {
  for (const plan of plans(store)) {
    if (!showsItem(plan, item.customPracticeId) || isShown(store, plan, item)) continue;
    for (const entry of entriesIn(plan))
      if (itemOf(entry) === item.customPracticeId) entry.customPractice = null;
  }
}

/**
 * Notes who puts each item into a plan, which decides whether the plan shows it. An item that this person may
 * not see stays, too: its author may have made it private meanwhile. Numbers of deleted items, and of those
 * that are still to be made, are dropped unless the plan has them already.
 */
export function checkItems(person: Member, record: PlanRecord, stored: PlanRecord = {}): void {
  const isKnown = (entry: PlanRecord) => {
    const id = itemOf(entry);
    const known = entriesIn(stored).find((one) => itemOf(one) === id);
    const item = shownItem(person.store, id);
    entry.addedBy = known ? known.addedBy : [person.account.user.userAccountId, pupilIdOf(person)];
    if (!id || known || sketchById(person.store, id)) return true;
    return item ? seesItem(person, item) : isOnItsWay(person, id);
  };
  if (record.sessionPractices) record.sessionPractices = record.sessionPractices.filter(isKnown);
  for (const child of childrenOf(record)) checkItems(person, child, stored);
}

/**
 * Fills in a plan's drills and items as they are now: the app leaves their texts out when it saves. The entry
 * of an item that is not shown any more stays, and is empty.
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
