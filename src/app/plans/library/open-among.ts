import type { ContentItem } from '../../viewer/content-item';
import type { PlanSummary } from '../published-plan';

export interface Opened {
  /** File name from the address. */
  file: string;
  content: ContentItem<PlanSummary>[];
  index: number;
}

export interface Wanted {
  file: string;
  /** The plans in the order of the list on the page. */
  list: readonly PlanSummary[];
  /** The plan of the address, loaded on its own in case the list lacks it. */
  alone?: PlanSummary;
}

/**
 * Returns what the viewer shows: the plans of the list, open at the one in the address, or that
 * plan alone if it is not in the list. `shownId` is the plan that the user has swiped to. It stays
 * open when the list is sorted again or a search leaves it out.
 */
export function openAmong(
  { file, list, alone }: Wanted,
  before?: Opened,
  shownId?: number,
): Opened | undefined {
  const isSameFile = before?.file === file;
  const isWanted = (plan: PlanSummary) =>
    isSameFile && shownId
      ? plan.sessionEntityId === shownId
      : !!plan.publishedSessionUrl?.includes(`/${file}`);
  const index = list.findIndex(isWanted);
  if (index < 0) {
    if (isSameFile) return before;
    return alone && { file, content: [{ contentType: 'SESSION', content: alone }], index: 0 };
  }
  // Each page follows changes to its own plan, so equal ids need no new content.
  const isSameList =
    before?.content.length === list.length &&
    list.every((plan, at) => plan.sessionEntityId === before.content[at].content?.sessionEntityId);
  if (isSameList && isSameFile) return before;
  const content = isSameList
    ? before.content
    : list.map((plan) => ({ contentType: 'SESSION', content: plan }));
  return { file, content, index };
}
