import type { StackName } from '../../ui/detail-stack';
import type { MoreProps } from '../content-item';

/** What a list's address can depend on. */
export interface ListedItem {
  /** "Support" for questions about the app itself. */
  sportName?: string;
}

/** One place in which items are opened, and what lies behind them there. */
export interface Opener {
  /** By which the place makes itself known in `MoreProps`. */
  flag: keyof MoreProps;
  /** The stack on which the viewer lies. */
  stack?: StackName;
  /** The list that the viewer was opened from, where the item has an address of its own. */
  address?: (props: MoreProps, item: ListedItem) => string;
}

/**
 * The places that open items; the first whose flag is set counts. A new place adds its line here, and
 * every item's page and the viewer know their way back. Without a stack or an address there is none to
 * offer: dialogs have a header of their own, and close as a whole.
 */
const OPENERS: readonly Opener[] = [
  { flag: 'fromRelated' },
  { flag: 'fromClipboard' },
  { flag: 'inMediaBrowser' },
  { flag: 'fromNewsfeed', stack: 'newsfeedNav' },
  { flag: 'fromActivity', stack: 'newsfeedNav' },
  { flag: 'fromFolders', stack: 'rightFolderNav' },
  { flag: 'fromFavourites', stack: 'rightSideNavFave' },
  { flag: 'fromCommunity', stack: 'rightSideNavCom' },
  { flag: 'fromSearch', stack: 'rightSideNav' },
  { flag: 'fromOther', stack: 'rightSideNav' },
  {
    flag: 'inAnswers',
    address: (_, { sportName }) => `/app/${sportName === 'Support' ? 'helpCenter' : 'answers'}`,
  },
  { flag: 'inPlans', address: () => '/app/plans' },
  { flag: 'parentFolder', address: ({ parentFolder }) => `/app/${parentFolder}` },
];

export function openerOf(props: MoreProps | undefined): Opener | undefined {
  return props && OPENERS.find(({ flag }) => props[flag]);
}

/** Whether there is something behind the item that its page can lead back to. */
export function hasWayBack(props: MoreProps | undefined): boolean {
  const { stack, address } = openerOf(props) ?? {};
  return !!(stack ?? address);
}

/** Opened among the news of the home page, where items of all kinds stand in one list. */
export const isFromFeed = (props: MoreProps | undefined): boolean =>
  !!(props?.fromNewsfeed || props?.fromActivity);
