/** What a card at the end of a section leads to: a tab of the frame. */
export type FeatureTab = 'drills' | 'plans' | 'answers' | 'community';

/** Stands in the place of cards where there are none yet. */
export interface SectionTutorial {
  title: string;
  text: string;
  picture: string;
}

/** One group of results on a page, as the page's table lists it. */
export interface ResultSection<T = unknown> {
  heading: string;
  items: readonly T[];
  /** "View All" is offered when there are more; -1 for always. */
  viewAllAbove: number;
  /** How many cards the row has; all of them without it. */
  first?: number;
  /** With the gap beside it, in px. */
  cardWidth: number;
  /** Leaves out the heading where nothing is to be viewed beyond the row. */
  noTitle?: boolean;
  tutorial?: SectionTutorial;
  feature?: FeatureTab;
  /** Names the items on a last card that says how many there are, where the row lacks some. */
  counted?: string;
  /** That card's picture in place of a folder. */
  countPicture?: string;
}

/** What each feature card shows; the texts stand below "newsfeed.features." unless named whole. */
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

/** The row's cards, one after the other. */
export function cardsOf<T>(section: ResultSection<T>): SectionCard<T>[] {
  const { items, first = items.length, tutorial, feature, counted } = section;
  return [
    ...items.slice(0, first).map((item, index) => ({ kind: 'item', item, index }) as const),
    ...(!items.length && tutorial ? [{ kind: 'tutorial', tutorial } as const] : []),
    ...(counted && items.length > first ? [{ kind: 'count' } as const] : []),
    ...(feature ? [{ kind: 'feature', tab: feature } as const] : []),
  ];
}
