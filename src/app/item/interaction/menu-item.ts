import {
  type FavouriteItem,
  findRated,
  listsFor,
  type UserFavourites,
  type UserRating,
} from '../favourites/user-favourites';
import type { IDrill } from '../../core/records/drill';
import { drillTitle, sharedPath } from '../drill-fields';
import type { DescribedSketch } from '../description/described-item';

/** What the menu acts on: a drill of the library or a user-made item. */
export type MenuItem =
  { drill: IDrill; sketch?: undefined } | { drill?: undefined; sketch: DescribedSketch };

/** How the user has marked the item. */
export interface ItemMarks {
  isFavourite: boolean;
  /** The stars given; 0 for none. */
  isRated: number;
  isCommented: boolean;
}

export function marksOf(held: UserFavourites | undefined, { drill, sketch }: MenuItem): ItemMarks {
  const item: FavouriteItem = drill
    ? { kind: 'drills', record: drill }
    : { kind: 'chalkboards', record: sketch };
  const entry = held && findRated(listsFor(held, item), item);
  const {
    favouriteTimestamp: since = 0,
    rating = 0,
    commentText,
  }: UserRating = entry?.userRating ?? {};
  // The server writes -1 for what is no favourite; without any time it knows nothing of the item.
  if (!(since > 0) && since !== -1) return { isFavourite: false, isRated: 0, isCommented: false };
  return { isFavourite: since > 0, isRated: Math.max(0, rating), isCommented: !!commentText };
}

/** What goes out when the item is shared; links lead to the public site. */
export function sharedItem(
  { drill, sketch }: MenuItem,
  shortDescription: string,
  publicSite: string,
): { title: string; description: string; url: string } {
  const title = drill ? drillTitle(drill) : (sketch.title ?? '');
  const path = drill ? sharedPath(drill) : `drills/OCB.do?id=${sketch.publishId}`;
  return {
    title,
    description: `${title} - ${shortDescription}`,
    url: `${publicSite}/${path}`,
  };
}
