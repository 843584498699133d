import type { StackName } from '../../ui/detail-stack';
import type { MoreProps } from '../content-item';

/** A place in the app that opens items in the viewer. */
export interface Opener {
  /** The flag in `MoreProps` that identifies this place. */
  flag: keyof MoreProps;
  /** The navigation stack that holds the viewer. */
  stack?: StackName;
  /**
   * Returns the address of the list, for items that have addresses of their own. `url` is the
   * router's address while the item is open.
   */
  address?: (props: MoreProps, url: string) => string;
}

/**
 * All places that open items. The first one whose flag is set is used. To add a place, add a line
 * here; its items then get a "back" button. Places without a stack or an address are dialogs, which
 * have their own header and close as a whole.
 */
const OPENERS: readonly Opener[] = [
  { flag: 'fromRelated' },
  { flag: 'fromClipboard' },
  { flag: 'inMediaBrowser' },
  { flag: 'fromNewsfeed', stack: 'newsfeedNav' },
  { flag: 'isSOW', stack: 'newsfeedNav' },
  { flag: 'fromActivity', stack: 'newsfeedNav' },
  { flag: 'fromFolders', stack: 'rightFolderNav' },
  { flag: 'fromFavourites', stack: 'rightSideNavFave' },
  { flag: 'fromCommunity', stack: 'rightSideNavCom' },
  { flag: 'fromSearch', stack: 'rightSideNav' },
  {
    flag: 'inAnswers',
    // A search in one of them also finds questions of the other.
    address: (_, url) => (url.startsWith('/app/helpCenter') ? '/app/helpCenter' : '/app/answers'),
  },
  { flag: 'inPlans', address: () => '/app/plans' },
  { flag: 'parentFolder', address: ({ parentFolder }) => `/app/${parentFolder}` },
];

export function openerOf(props: MoreProps | undefined): Opener | undefined {
  return props && OPENERS.find(({ flag }) => props[flag]);
}

/** Whether the item's page should have a back button. */
export function canReturnToList(props: MoreProps | undefined): boolean {
  const { stack, address } = openerOf(props) ?? {};
  return !!(stack ?? address);
}

/** Whether the item was opened from the home page's news, where items of all kinds are mixed. */
export const isFromFeed = (props: MoreProps | undefined): boolean =>
  !!(props?.fromNewsfeed || props?.fromActivity);
