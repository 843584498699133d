import type { ContentItem } from '../../viewer/content-item';
import type { PlanSummary } from '../published-plan';

/**
 * Parts of an address in the library: the sport's folder and the plan's file. A new object each time
 * the user comes to that address.
 */
export interface PlansPlace {
  sportFolder?: string;
  sessionFileName?: string;
}

export interface Opened {
  place: PlansPlace;
  content: ContentItem<PlanSummary>[];
  index: number;
}

export interface Wanted {
  place: PlansPlace;
  /** The plans in the order of the list on the page. */
  list: readonly PlanSummary[];
  /** The plan of the address, loaded on its own in case the list lacks it. */
  alone?: PlanSummary;
}

/**
 * Returns what the viewer shows: the plans of the list, open at the one in the address, or that
 * plan alone if it is not in the list. `shownId` is the plan that the user has swiped to. It stays
 * open when the list is sorted again or a search leaves it out, until the user comes to an address
 * again.
 */
export function openAmong(
  { place, list, alone }: Wanted,
  before?: Opened,
  shownId?: number,
): Opened | undefined {
  const isSamePlace = before?.place === place;
  const isWanted = (plan?: PlanSummary) =>
    isSamePlace && shownId
      ? plan?.sessionEntityId === shownId
      : !!plan &&
        (plan === alone || !!plan.publishedSessionUrl?.includes(`/${place.sessionFileName}`));
  const index = list.findIndex(isWanted);
  if (index < 0) {
    if (isSamePlace) return before;
    const shown = before?.content.findIndex(({ content }) => isWanted(content)) ?? -1;
    if (before && shown >= 0) return { ...before, place, index: shown };
    return alone && { place, content: [{ contentType: 'SESSION', content: alone }], index: 0 };
  }
  // Each page follows changes to its own plan, so equal ids need no new content.
  const isSameList =
    before?.content.length === list.length &&
    list.every((plan, at) => plan.sessionEntityId === before.content[at].content?.sessionEntityId);
  if (isSameList && isSamePlace) return before;
  const content = isSameList
    ? before.content
    : list.map((plan) => ({ contentType: 'SESSION', content: plan }));
  return { place, content, index };
}
