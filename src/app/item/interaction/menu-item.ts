import type { IDrill } from '../../core/records/drill';
import { htmlToText } from '../../ui/texts';
import type { DescribedSketch } from '../description/described-item';
import { drillTitle, sharedPath } from '../drill-fields';
import {
  type FavouriteItem,
  findRated,
  listsFor,
  type UserFavourites,
  type UserRating,
} from '../favourites/user-favourites';

/** The item that the menu is for: a library drill or a user-made item. */
export type MenuItem =
  { drill: IDrill; sketch?: undefined } | { drill?: undefined; sketch: DescribedSketch };

/** Resolves to the complete drill, or to "left" if the user doesn't wait or it can't be loaded. */
export type WholeDrill = () => Promise<IDrill | 'left'>;

/** The user's favourite mark, rating and comment of an item. */
export interface ItemMarks {
  isFavourite: boolean;
  /** Number of stars; 0 if the user hasn't rated the item. */
  isRated: number;
  isCommented: boolean;
}

export function marksOf(
  userFavourites: UserFavourites | undefined,
  { drill, sketch }: MenuItem,
): ItemMarks {
  const item: FavouriteItem = drill
    ? { kind: 'drills', record: drill }
    : { kind: 'chalkboards', record: sketch };
  const entry = userFavourites && findRated(listsFor(userFavourites, item), item);
  const {
    favouriteTimestamp: since = 0,
    rating = 0,
    commentText,
  }: UserRating = entry?.userRating ?? {};
  // The server sends -1 for items that aren't favourites. If the time is missing, the user has no
  // marks on the item.
  if (!(since > 0) && since !== -1) return { isFavourite: false, isRated: 0, isCommented: false };
  return { isFavourite: since > 0, isRated: Math.max(0, rating), isCommented: !!commentText };
}

/** Returns the title, text and link for sharing. The link leads to the public site. */
export function sharedItem(
  { drill, sketch }: MenuItem,
  shortDescription: string,
  publicSite: string,
): { title: string; description: string; url: string } {
  const title = drill ? htmlToText(drillTitle(drill)) : (sketch.title ?? '');
  const path = drill ? sharedPath(drill) : `drills/OCB.do?id=${sketch.publishId}`;
  return {
    title,
    description: shortDescription ? `${title} - ${shortDescription}` : title,
    url: `${publicSite}/${path}`,
  };
}
