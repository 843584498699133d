/** The tab that a feature card opens. */
export type FeatureTab = 'drills' | 'plans' | 'answers' | 'community';

/** Shown instead of cards while the group is empty. */
export interface SectionTutorial {
  title: string;
  text: string;
  picture: string;
}

/** One group of results on a page, such as drills or plans. */
export interface ResultSection<T = unknown> {
  heading: string;
  items: readonly T[];
  /** "View All" is shown if there are more items than this; -1 for always. */
  viewAllAbove: number;
  /** Maximum number of cards in the row; all if undefined. */
  first?: number;
  /** Width of a card plus the gap beside it, in px. */
  cardWidth: number;
  /** Hides the heading unless "View All" is shown. */
  noTitle?: boolean;
  tutorial?: SectionTutorial;
  feature?: FeatureTab;
  /**
   * What the items are called on a last card that shows their number. It appears if the row doesn't
   * show all items.
   */
  counted?: string;
  /** Picture of that card; a folder if undefined. */
  countPicture?: string;
}

/**
 * Contents of the feature cards. `text` is a translation key; the other keys are made from `name`.
 */
export const FEATURES: Record<FeatureTab, { name: string; picture: string; text: string }> = {
  drills: { name: 'drill', picture: 'drills', text: 'newsfeed.features.drillText' },
  plans: { name: 'session', picture: 'sessions', text: 'newsfeed.features.sessionText' },
  answers: { name: 'answer', picture: 'answers', text: 'favourites.haveQuestionsAnswered' },
  community: { name: 'community', picture: 'community', text: 'newsfeed.features.communityText' },
};

export type SectionCard<T> =
  | { kind: 'item'; item: T; index: number }
  | { kind: 'tutorial'; tutorial: SectionTutorial }
  | { kind: 'count' }
  | { kind: 'feature'; tab: FeatureTab };

/** Returns all cards of the row in order. */
export function cardsOf<T>(section: ResultSection<T>): SectionCard<T>[] {
  const { items, first = items.length, tutorial, feature, counted } = section;
  return [
    ...items.slice(0, first).map((item, index) => ({ kind: 'item', item, index }) as const),
    ...(!items.length && tutorial ? [{ kind: 'tutorial', tutorial } as const] : []),
    ...(counted && items.length > first ? [{ kind: 'count' } as const] : []),
    ...(feature ? [{ kind: 'feature', tab: feature } as const] : []),
  ];
}
