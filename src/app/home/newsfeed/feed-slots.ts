import type { ContentItem } from '../../viewer/content-item';
import type { FeedItem } from '../feed-item';

/** Cards that guide or promote, woven in between the items of the feed. */
export type WovenCard =
  'partner' | 'levelUp' | 'webinars' | 'preSeason' | 'masterclass' | 'week' | 'recent';

export interface FeedSlot {
  item: FeedItem;
  /** The item's place in the list that the viewer gets. */
  position: number;
  before: WovenCard[];
  after: WovenCard[];
}

export interface FeedContext {
  sportCodeId: number | undefined;
  isDesktop: boolean;
  isPupil: boolean;
  /** Before which item a partner's card stands; none for no card. */
  partnerAt?: number;
  /** How many of the level-up tasks are done. */
  tasksDone: number;
  hasWeek: boolean;
  /** The sessions of the week have come, though there may be none. */
  weekIsKnown: boolean;
}

/** The sessions of the week follow this item. */
export const WEEK_AFTER = 4;

const HOCKEY = 1001;
const RUGBY = 1009;
const FOOTBALL = 1011;

/**
 * The entries that there is something to show of. The same content may trend for several reasons: its
 * first entry stays.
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
  const { sportCodeId = 0, isDesktop } = context;
  const levelUpAt = context.tasksDone > 4 ? 5 : context.tasksDone + 1;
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

/** What the viewer can be swiped through: the feed, with the sessions of the week in their place. */
export function viewerList(feed: readonly FeedItem[], week: readonly unknown[] | undefined) {
  const list: ContentItem[] = feed.map(({ contentType, content }) => ({ contentType, content }));
  if (week && feed.length > WEEK_AFTER) {
    list.splice(WEEK_AFTER + 1, 0, { contentType: 'SOW', content: week });
  }
  return list;
}
