/*
 * Gathers drills, sessions and questions that go with one drill, with the same limit for each
 * list. The drills begin with those that follow the given one in its category.
 */
import { relatedQuestions } from '../answers/answers.ts';
import { plansWith } from '../plans/published-plans.ts';
import type { Store } from '../store.ts';
import { drillsIn, drills, toFeedRecord, sportOf } from './library.ts';
import type { SampleDrill } from './samples/sample-drill.ts';

/** Returns other drills of the same sport, those of the same category first. */
function drillsNear(store: Store, drill: SampleDrill): SampleDrill[] {
  const near = drillsIn(store, drill.sport, drill.category);
  const index = near.indexOf(drill);
  // Starts after the drill and wraps round, leaving out the drill itself: for B in A, B, C, D this
  // gives C, D, A. If indexOf returns -1, the list stays whole and in order.
  const turned = [...near.slice(index + 1), ...near.slice(0, Math.max(0, index))];
  const others = drills(store).filter(
    ({ sport, category }) => sport === drill.sport && category !== drill.category,
  );
  return [...turned, ...others].filter(({ gone }) => !gone);
}

/** Returns public content related to a drill. */
export function contentNear(store: Store, drill: SampleDrill, limit = 4) {
  const { practiceVariantId, title, category } = drill;
  const sportCodeId = sportOf(store, drill).SportCodeId;
  const text = `${title} ${category}`;
  return {
    drills: drillsNear(store, drill)
      .slice(0, limit)
      .map((one) => toFeedRecord(store, one)),
    sessions: plansWith(store, practiceVariantId).slice(0, limit),
    questions: relatedQuestions(store, { practiceVariantId, sportCodeId, text }, limit),
  };
}
