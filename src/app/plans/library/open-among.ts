import type { ContentItem } from '../../viewer/content-item';
import type { PlanSummary } from '../published-plan';

/**
 * Parts of an address in the library: the sport's folder and the plan's file. A new object each time
 * the user comes to that address.
 */
export interface PlansParams {
  sportFolder?: string;
  sessionFileName?: string;
}

export interface Opened {
  params: PlansParams;
  content: ContentItem<PlanSummary>[];
  index: number;
}

export interface Wanted {
  params: PlansParams;
  /** The plans in the order of the list on the page. */
  list: readonly PlanSummary[];
  /** The plan of the address, loaded on its own in case the list lacks it. */
  loadedPlan?: PlanSummary;
}

/**
 * Returns what the viewer shows: the plans of the list, open at the one in the address, or that
 * plan alone if it is not in the list. `shownId` is the plan that the user has swiped to. It stays
 * open when the list is sorted again or a search leaves it out, until the user comes to an address
 * again.
 */
export function openAmong(
  { params, list, loadedPlan }: Wanted,
  before?: Opened,
  shownId?: number,
): Opened | undefined {
  const hasSameParams = before?.params === params;
  const isWanted = (plan?: PlanSummary) =>
    hasSameParams && shownId
      ? plan?.sessionEntityId === shownId
      : !!plan &&
        (plan === loadedPlan || !!plan.publishedSessionUrl?.includes(`/${params.sessionFileName}`));
  const index = list.findIndex(isWanted);
  if (index < 0) {
    if (hasSameParams) return before;
    const shown = before?.content.findIndex(({ content }) => isWanted(content)) ?? -1;
    if (before && shown >= 0) return { ...before, params, index: shown };
    return (
      loadedPlan && { params, content: [{ contentType: 'SESSION', content: loadedPlan }], index: 0 }
    );
  }
  // Each page follows changes to its own plan, so equal ids need no new content.
  const isSameList =
    before?.content.length === list.length &&
    list.every((plan, at) => plan.sessionEntityId === before.content[at].content?.sessionEntityId);
  if (isSameList && hasSameParams) return before;
  const content = isSameList
    ? before.content
    : list.map((plan) => ({ contentType: 'SESSION', content: plan }));
  return { params, content, index };
}
