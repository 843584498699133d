import type { SignedInRequest } from '../action.ts';
import { hasOpenedByLink } from '../plans/published-links.ts';
import { maySeeSketch } from '../sketches/rights.ts';
import { shownItem } from '../sketches/sketch.ts';
import { isOnItsWay } from '../sketches/uploads.ts';
import { childrenOf, showsItem } from './plan-drills.ts';
import { isOtherPupils, mayView, type PlanRecord, plans } from './plan-store.ts';

/**
 * Whether somebody knows an item already, by itself or from a plan that shows it. A number without an item
 * is that of their own file on its way, or a guess at what others are about to make.
 */
function knowsItem(request: SignedInRequest, id: number): boolean {
  const { account, store } = request;
  const item = shownItem(store, id);
  if (!item) return isOnItsWay(request, id);
  if (maySeeSketch(request, item)) return true;
  const mayOpen = (plan: PlanRecord) =>
    (mayView(store, plan, account) && !isOtherPupils(request, plan)) ||
    hasOpenedByLink(request, plan);
  return plans(store).some((plan) => showsItem(plan, id) && mayOpen(plan));
}

/** A plan shows its items to all its readers, so nobody puts in what they only know the number of. */
export function dropHiddenItems(request: SignedInRequest, record: PlanRecord): void {
  const entries: PlanRecord[] | undefined = record.sessionPractices;
  const isKnown = ({ customPractice }: PlanRecord) =>
    !customPractice?.customPracticeId ||
    knowsItem(request, Number(customPractice.customPracticeId));
  if (entries) record.sessionPractices = entries.filter(isKnown);
  for (const child of childrenOf(record)) dropHiddenItems(request, child);
}
