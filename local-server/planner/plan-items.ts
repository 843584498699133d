import { drillById, planShape } from '../drills/library.ts';
import { type Member, ownerOf, type Person, pupilIdOf } from '../person.ts';
import { accessToSketch } from '../sketches/rights.ts';
import { shownItem, type Sketch, sketchRecord } from '../sketches/sketch.ts';
import { isOnItsWay } from '../sketches/uploads.ts';
import { type PlanRecord, plans } from './plan-store.ts';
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

/** Who has put an item into a plan; older plans don't tell, and mean their owner. */
function giverOf({ store }: Person, plan: PlanRecord, id: number): Person {
  const { addedBy } = entriesIn(plan).find((entry) => itemOf(entry) === id) ?? {};
  return ownerOf(store, addedBy?.[0] ?? plan.ownerId, addedBy?.[1] ?? plan.userProfileId);
}

/** Whether somebody sees an item, by itself or in a plan that shows it: they may build on that. */
function seesItem(person: Person, item: Sketch, passed = new Set<PlanRecord>()): boolean {
  const id = item.customPracticeId;
  return (
    !!accessToSketch(person, item) ||
    plans(person.store).some((plan) => {
      if (passed.has(plan) || !showsItem(plan, id) || !accessToPlan(person, plan)) return false;
      passed.add(plan);
      return seesItem(giverOf(person, plan, id), item, passed);
    })
  );
}

/**
 * A plan shows its items to all its readers, so nobody puts in what they only know the number of: that of
 * others' items, or of one that is still to be made. What the plan has already stays.
 */
export function checkItems(person: Member, record: PlanRecord, stored: PlanRecord = {}): void {
  const isKnown = (entry: PlanRecord) => {
    const id = itemOf(entry);
    const known = entriesIn(stored).find((one) => itemOf(one) === id);
    const item = shownItem(person.store, id);
    entry.addedBy = known ? known.addedBy : [person.account.user.userAccountId, pupilIdOf(person)];
    return !id || !!known || (item ? seesItem(person, item) : isOnItsWay(person, id));
  };
  if (record.sessionPractices) record.sessionPractices = record.sessionPractices.filter(isKnown);
  for (const child of childrenOf(record)) checkItems(person, child, stored);
}

/**
 * Fills in a plan's drills and items as they are now: the app leaves their texts out when it saves. An item
 * shows for as long as whoever put it in may see it; then its entry stays empty.
 */
export function describeEntries(person: Person, plan: PlanRecord): void {
  const { store } = person;
  for (const entry of entriesIn(plan)) {
    const drill = drillById(store, entry.practiceVariant?.practiceVariantId);
    if (drill) entry.practiceVariant = planShape(store, drill);
    const item = shownItem(store, itemOf(entry));
    if (!item) continue;
    const { customPracticeId: id } = item;
    const isShown = accessToSketch(person, item) || seesItem(giverOf(person, plan, id), item);
    entry.customPractice = isShown ? sketchRecord(store, item) : { customPracticeId: id };
  }
  for (const entry of entriesIn(plan)) delete entry.addedBy;
}
