import type { SlideKind } from '../../viewer/content-item';
import type { VideoResults } from '../links/tool-results';

interface GroupLook {
  key: string;
  /** Name for screen readers. */
  name: string;
  picture?: string;
  icon?: 'far-globe';
  /** The kind of item that the viewer opens. */
  contentType?: SlideKind;
}

/** The groups of search results, in the order in which they are shown. */
const GROUPS: GroupLook[] = [
  { key: 'categoryResults', name: 'categories', picture: 'catResults2x' },
  { key: 'drillResults', name: 'drills', picture: 'drillResults2x', contentType: 'DRILL' },
  { key: 'sessionResults', name: 'plans', picture: 'sessionResults2x', contentType: 'SESSION' },
  { key: 'myPlanResults', name: 'plans of yours', picture: 'myPlanResults2x', contentType: 'SESSION' }, // prettier-ignore
  { key: 'myMediaResults', name: 'drawings of yours', picture: 'myPlanResults2x', contentType: 'SKETCH' }, // prettier-ignore
  { key: 'answerResults', name: 'questions', picture: 'answersResults2x', contentType: 'QUESTION' },
  { key: 'youtubeResults', name: 'videos', icon: 'far-globe', contentType: 'SKETCH' },
  { key: 'communityResults', name: 'drawings of others', picture: 'communityResults2x', contentType: 'SKETCH' }, // prettier-ignore
];

/** A group that has results. */
export interface ShownGroup extends GroupLook {
  count: number;
  items: readonly unknown[];
  /** Whether the items can be opened. A search for films only shows how many there are. */
  canOpen: boolean;
}

/** Returns the groups that have results. */
export function displayedGroups(results: object): ShownGroup[] {
  const groups = results as Record<string, unknown>;
  return GROUPS.flatMap((look) => {
    const value = groups[look.key];
    const items = Array.isArray(value) ? value : filmsIn(value);
    const canOpen = Array.isArray(value) && !!look.contentType;
    return items.length ? [{ ...look, items, count: items.length, canOpen }] : [];
  });
}

const filmsIn = (value: unknown): readonly unknown[] =>
  (value as { results?: unknown[] } | undefined)?.results ?? [];

export const hasFailed = (results: object): boolean => {
  const videos = (results as Partial<VideoResults>).youtubeResults;
  return !!videos && 'errorResult' in videos && !!videos.errorResult;
};
