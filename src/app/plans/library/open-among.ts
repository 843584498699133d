import type { ContentItem } from '../../viewer/content-item';
import type { PlanSummary } from '../published-plan';

export interface Opened {
  /** The file that the address names. */
  file: string;
  content: ContentItem<PlanSummary>[];
  index: number;
}

export interface Wanted {
  file: string;
  /** The plans as the list shows them. */
  list: readonly PlanSummary[];
  /** The same plan, read by itself. */
  alone?: PlanSummary;
}

/**
 * What the viewer shows: the plans of the list, from the one that the address names; alone if the
 * list lacks it. `shownId` is the plan to which the user has swiped meanwhile: they stay with it when
 * the list is sorted anew, and also when a search leaves it out.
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
  // A page follows the changes of its plan by itself.
  const isSameList =
    before?.content.length === list.length &&
    list.every((plan, at) => plan.sessionEntityId === before.content[at].content?.sessionEntityId);
  if (isSameList && isSameFile) return before;
  const content = isSameList
    ? before.content
    : list.map((plan) => ({ contentType: 'SESSION', content: plan }));
  return { file, content, index };
}
