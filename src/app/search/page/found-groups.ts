import type { IDrill } from '../../core/records/drill';
import { unwrapDrill } from '../../item/drill-fields';
import type { ContentItem, MoreProps } from '../../viewer/content-item';
import type { FilterChoice } from '../../viewer/result-section/result-filter.component';
import type { FeatureTab, ResultSection } from '../../viewer/result-section/result-section';
import type { Group } from '../engine/sources';
import type { SearchResultItem, SearchResults, WebVideoItem } from '../search-results';
import type { FullSearch } from '../search.service';

/** One group of results on the page. */
export interface FoundGroup extends ResultSection<object>, FilterChoice<Group> {}

interface Form {
  label: string;
  heading: string;
  viewAllAbove: number;
  first?: number;
  cardWidth: number;
  feature?: FeatureTab;
}

/** In the order of the page's sections. */
const FORMS: Record<Group, Form> = {
  categoryResults: {
    label: 'Drill Categories',
    heading: 'search.drillCategory.title',
    viewAllAbove: -1,
    cardWidth: 268,
  },
  drillResults: {
    label: 'Drills',
    heading: 'search.drill.title',
    viewAllAbove: 4,
    first: 8,
    cardWidth: 178,
    feature: 'drills',
  },
  sessionResults: {
    label: 'Sessions',
    heading: 'search.session.title',
    viewAllAbove: 2,
    first: 5,
    cardWidth: 218,
    feature: 'plans',
  },
  myPlanResults: {
    label: 'My Plans',
    heading: 'search.myPlan.title',
    viewAllAbove: -1,
    cardWidth: 218,
  },
  answerResults: {
    label: 'Answers',
    heading: 'search.answer.title',
    viewAllAbove: 3,
    first: 5,
    cardWidth: 288,
    feature: 'answers',
  },
  youtubeResults: {
    label: 'Web',
    heading: 'search.web.title',
    viewAllAbove: -1,
    cardWidth: 178,
  },
  communityResults: {
    label: 'Community',
    heading: 'search.community.title',
    viewAllAbove: 5,
    first: 8,
    cardWidth: 178,
    feature: 'community',
  },
  myMediaResults: {
    label: 'My Media',
    heading: 'search.myMedia.title',
    viewAllAbove: 5,
    first: 8,
    cardWidth: 178,
  },
};

const ORDER = Object.keys(FORMS) as Group[];
/** Order of the filter buttons, where the user's own plans come before published ones. */
const CHOICE_ORDER: Group[] = ORDER.filter((group) => group !== 'myPlanResults');
CHOICE_ORDER.splice(CHOICE_ORDER.indexOf('sessionResults'), 0, 'myPlanResults');

/** Returns the groups that aren't empty. */
export function foundGroups(
  { results }: Pick<FullSearch, 'results'>,
  texts: (key: string) => string,
): FoundGroup[] {
  return ORDER.flatMap((key) => {
    const items = results[key] ?? [];
    const form = FORMS[key];
    const label = `${form.label} (${items.length})`;
    return items.length ? [{ ...form, key, items, label, heading: texts(form.heading) }] : [];
  });
}

/**
 * Returns the groups that can be shown without moving later: no empty group above them may still
 * receive results.
 */
export function settledGroups(
  groups: readonly FoundGroup[],
  { results, awaits }: Pick<FullSearch, 'results' | 'awaits'>,
  order = ORDER,
): FoundGroup[] {
  const open = order.findIndex((group) => !results[group]?.length && awaits(group));
  return groups.filter(({ key }) => open < 0 || order.indexOf(key) < open);
}

/** Puts groups that are already shown first, in their order, so that none moves. */
export function afterShown(
  groups: readonly FoundGroup[],
  shown: readonly FoundGroup[] = [],
): FoundGroup[] {
  const rank = ({ key }: FoundGroup) => {
    const index = shown.findIndex((group) => group.key === key);
    return index < 0 ? shown.length : index;
  };
  return [...groups].sort((one, other) => rank(one) - rank(other));
}

/** Returns the groups whose filter buttons can be shown without moving later, in their order. */
export function filterChoices(
  groups: readonly FoundGroup[],
  search: Pick<FullSearch, 'results' | 'awaits'>,
): FoundGroup[] {
  return settledGroups(groups, search, CHOICE_ORDER).sort(
    (one, other) => CHOICE_ORDER.indexOf(one.key) - CHOICE_ORDER.indexOf(other.key),
  );
}

const SLIDES: Partial<Record<Group, ContentItem['contentType']>> = {
  drillResults: 'DRILL',
  sessionResults: 'SESSION',
  myPlanResults: 'SESSION',
  answerResults: 'QUESTION',
};

/** Returns all items of a group for the viewer. */
export function contentOf(
  group: Group,
  results: Partial<SearchResults>,
  sportCodeId: number | undefined,
): ContentItem[] {
  const contentType = SLIDES[group] ?? 'SKETCH';
  return (results[group] ?? []).map((item) => ({
    contentType,
    content:
      group === 'youtubeResults'
        ? videoPreview(item as WebVideoItem, sportCodeId)
        : group === 'drillResults'
          ? unwrapDrill(item as SearchResultItem<IDrill> & IDrill)
          : (item as SearchResultItem).data,
  }));
}

/** Shows a video as a preview that the user can save as an item of their own. */
const videoPreview = (video: WebVideoItem, sportCodeId: number | undefined) => ({
  ...video,
  customType: 'youtubePreview',
  externalId: JSON.stringify({ youtube: video.kvVidId }),
  sportCodeId,
});

export const openedFrom = (group: Group): MoreProps => ({
  fromSearch: true,
  ...(group === 'myPlanResults' && { fromMyPlanSearch: true }),
});
