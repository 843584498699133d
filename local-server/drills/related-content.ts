import { relatedQuestions } from '../answers/answers.ts';
import { drillsIn, drills, feedShape, sportOf } from './library.ts';
import { plansWith } from '../plans/published-plans.ts';
import type { SampleDrill } from './samples/sample-drill.ts';
import type { Store } from '../store.ts';

/** Returns other drills of the same sport, those of the same category first. */
function drillsNear(store: Store, drill: SampleDrill): SampleDrill[] {
  const near = drillsIn(store, drill.sport, drill.category);
  const place = near.indexOf(drill);
  const turned = [...near.slice(place + 1), ...near.slice(0, Math.max(0, place))];
  const others = drills(store).filter(
    ({ sport, category }) => sport === drill.sport && category !== drill.category,
  );
  return [...turned, ...others].filter(({ gone }) => !gone);
}

/** Returns public content related to a drill. */
export function contentNear(store: Store, drill: SampleDrill, limit = 4) {
  const { practiceVariantId, title, category } = drill;
  const sportCodeId = sportOf(store, drill).SportCodeId;
  const words = `${title} ${category}`;
  return {
    drills: drillsNear(store, drill)
      .slice(0, limit)
      .map((one) => feedShape(store, one)),
    sessions: plansWith(store, practiceVariantId).slice(0, limit),
    questions: relatedQuestions(store, { practiceVariantId, sportCodeId, words }, limit),
  };
}
