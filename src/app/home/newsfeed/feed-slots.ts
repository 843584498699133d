import type { ContentItem } from '../../viewer/content-item';
import type { FeedItem } from '../feed-item';

/** Cards between the feed's items that guide or promote. */
export type WovenCard =
  'partner' | 'levelUp' | 'webinars' | 'preSeason' | 'masterclass' | 'week' | 'recent';

export interface FeedSlot {
  item: FeedItem;
  /** The item's index in the viewer's list. */
  position: number;
  before: WovenCard[];
  after: WovenCard[];
}

export interface FeedContext {
  sportCodeId: number | undefined;
  isDesktop: boolean;
  isPupil: boolean;
  /** Index of the item below the partner's card; absent if there is no such card. */
  partnerAt?: number;
  /** Number of finished level-up tasks; absent until the user's actions are known. */
  tasksDone?: number;
  hasWeek: boolean;
  /** Whether the sessions of the week are loaded, even if there are none. */
  weekIsKnown: boolean;
}

/** Index of the item above the sessions of the week. */
export const WEEK_AFTER = 4;

const HOCKEY = 1001;
const RUGBY = 1009;
const FOOTBALL = 1011;

/**
 * Removes entries without content, and repeated ones, because an item may trend for several
 * reasons.
 */
export function shownOnce(feed: readonly (FeedItem | null)[]): FeedItem[] {
  const seen = new Set<number>();
  return feed.filter(
    (item): item is FeedItem =>
      !!item?.content && !seen.has(item.contentId) && !!seen.add(item.contentId),
  );
}

export function feedSlots(feed: readonly FeedItem[], context: FeedContext): FeedSlot[] {
  return feed.map((item, index) => ({
    item,
    position: index + (context.weekIsKnown && index > WEEK_AFTER ? 1 : 0),
    ...wovenAt(index, context),
  }));
}

function wovenAt(index: number, context: FeedContext): Pick<FeedSlot, 'before' | 'after'> {
  const { sportCodeId = 0, isDesktop, tasksDone } = context;
  const levelUpAt = tasksDone === undefined ? undefined : Math.min(tasksDone, 4) + 1;
  const when = (holds: boolean, card: WovenCard): WovenCard[] => (holds ? [card] : []);
  return {
    before: [
      ...when(index === context.partnerAt, 'partner'),
      ...when(!isDesktop && !context.isPupil && index === levelUpAt, 'levelUp'),
      ...when(sportCodeId === RUGBY && index === 1, 'webinars'),
      ...when([FOOTBALL, HOCKEY, RUGBY].includes(sportCodeId) && index === 5, 'preSeason'),
    ],
    after: [
      ...when(sportCodeId === HOCKEY && index === 5, 'masterclass'),
      ...when(context.weekIsKnown && context.hasWeek && index === WEEK_AFTER, 'week'),
      ...when(!isDesktop && index === 2, 'recent'),
    ],
  };
}

/** Returns the viewer's slides: the feed, with the sessions of the week in their place. */
export function viewerList(feed: readonly FeedItem[], week: readonly unknown[] | undefined) {
  const list: ContentItem[] = feed.map(({ contentType, content }) => ({ contentType, content }));
  if (week && feed.length > WEEK_AFTER) {
    list.splice(WEEK_AFTER + 1, 0, { contentType: 'SOW', content: week });
  }
  return list;
}
