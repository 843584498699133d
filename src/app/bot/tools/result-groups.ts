import type { SlideKind } from '../../viewer/content-item';
import type { VideoResults } from '../links/tool-results';

interface GroupLook {
  key: string;
  /** Names of one item and of several, for screen readers. */
  names: [one: string, several: string];
  picture?: string;
  icon?: 'far-globe';
  /** The kind of item that the viewer opens. */
  contentType?: SlideKind;
}

/** The groups of search results, in the order in which they are shown. */
// prettier-ignore
const GROUPS: GroupLook[] = [
  { key: 'categoryResults', names: ['category', 'categories'], picture: 'catResults2x' },
  { key: 'drillResults', names: ['drill', 'drills'], picture: 'drillResults2x', contentType: 'DRILL' },
  { key: 'sessionResults', names: ['plan', 'plans'], picture: 'sessionResults2x', contentType: 'SESSION' },
  { key: 'myPlanResults', names: ['plan of yours', 'plans of yours'], picture: 'myPlanResults2x', contentType: 'SESSION' },
  { key: 'myMediaResults', names: ['drawing of yours', 'drawings of yours'], picture: 'myPlanResults2x', contentType: 'SKETCH' },
  { key: 'answerResults', names: ['question', 'questions'], picture: 'answersResults2x', contentType: 'QUESTION' },
  { key: 'youtubeResults', names: ['video', 'videos'], icon: 'far-globe', contentType: 'SKETCH' },
  { key: 'communityResults', names: ['drawing of others', 'drawings of others'], picture: 'communityResults2x', contentType: 'SKETCH' },
];

/** A group that has results. */
export interface ShownGroup extends GroupLook {
  count: number;
  name: string;
  items: readonly unknown[];
  /** Whether the items can be opened. A search for videos only shows how many there are. */
  canOpen: boolean;
}

/** Returns the groups that have results. */
export function displayedGroups(results: object): ShownGroup[] {
  const groups = results as Record<string, unknown>;
  return GROUPS.flatMap((look) => {
    const value = groups[look.key];
    const items = Array.isArray(value) ? value : videosIn(value);
    const canOpen = Array.isArray(value) && !!look.contentType;
    const count = items.length;
    const name = look.names[count === 1 ? 0 : 1];
    return count ? [{ ...look, items, count, name, canOpen }] : [];
  });
}

const videosIn = (value: unknown): readonly unknown[] =>
  (value as { results?: unknown[] } | undefined)?.results ?? [];

export const hasFailed = (results: object): boolean => {
  const videos = (results as Partial<VideoResults>).youtubeResults;
  return !!videos && 'errorResult' in videos && !!videos.errorResult;
};
