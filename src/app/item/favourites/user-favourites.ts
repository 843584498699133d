import type { CustomPracticeBean } from '../../core/records/custom-practice';
import type { IDrill } from '../../core/records/drill';

/**
 * A user's rating, comment and favourite mark of an item. Times are epoch ms, or -1 if there is no
 * mark.
 */
export interface UserRating {
  favouriteTimestamp?: number;
  rating?: number;
  ratingDate?: string;
  ratingDateTimestamp?: number;
  commentText?: string;
  comment?: unknown;
}

export type Rated<T> = T & { userRating?: UserRating };

/** The user's favourite and rated items of one sport. */
export interface UserFavourites {
  sportCodeId: number;
  favourites: FavouriteLists;
  /** Marked items of other sports. They aren't part of the lists. */
  others?: FavouriteLists;
}

export interface FavouriteLists {
  drills?: Rated<IDrill>[];
  chalkboards?: Rated<CustomPracticeBean>[];
  sessions?: unknown[];
}

/** A drill or sketch. `kind` is the name of the list that holds it. */
export type FavouriteItem =
  { kind: 'drills'; record: IDrill } | { kind: 'chalkboards'; record: CustomPracticeBean };

/**
 * Returns the lists that hold the item's marks, which are `others` for an item of another sport.
 */
export function listsFor(userFavourites: UserFavourites, item: FavouriteItem): FavouriteLists {
  const sport = Number(item.record.sportCodeId ?? -1);
  const isOther =
    sport > 0 &&
    sport !== userFavourites.sportCodeId &&
    !findRated(userFavourites.favourites, item);
  return isOther
    ? (userFavourites.others ??= { drills: [], chalkboards: [] })
    : userFavourites.favourites;
}

type AnyRated = Rated<Record<string, unknown>>;

const ID = { drills: 'practiceVariantId', chalkboards: 'customPracticeId' } as const;

const listOf = (lists: FavouriteLists, kind: FavouriteItem['kind']) =>
  lists[kind] as unknown as AnyRated[] | undefined;

/** Some replies send ids as strings. */
const idOf = (kind: FavouriteItem['kind'], record: object): string =>
  String((record as AnyRated)[ID[kind]]);

export function findRated(
  lists: FavouriteLists,
  { kind, record }: FavouriteItem,
): AnyRated | undefined {
  const id = idOf(kind, record);
  return listOf(lists, kind)?.find((item) => idOf(kind, item) === id);
}

/** Updates the marks of an item. An item that isn't in the list yet is added with `whole`. */
export function rateItem(
  lists: FavouriteLists,
  item: FavouriteItem,
  changes: UserRating,
  whole: UserRating = changes,
): void {
  const known = findRated(lists, item);
  if (known) known.userRating = { ...known.userRating, ...changes };
  else listOf(lists, item.kind)?.push({ ...item.record, userRating: whole } as unknown as AnyRated);
}

/** Replaces an item by a changed copy, so that its card is rendered again. */
export function changeRecord(lists: FavouriteLists, item: FavouriteItem, changes: object): void {
  const list = listOf(lists, item.kind);
  const index = list?.findIndex((one) => one === findRated(lists, item)) ?? -1;
  if (list && index >= 0) list[index] = { ...list[index], ...changes };
}

/** Removes the favourite mark. The item stays in the list only if it is rated. */
export function dropFavourite(lists: FavouriteLists, item: FavouriteItem): void {
  const known = findRated(lists, item);
  if (!known) return;
  known.userRating = { ...known.userRating, favouriteTimestamp: -1 };
  if (known.userRating.rating) return;
  const list = listOf(lists, item.kind) ?? [];
  const id = idOf(item.kind, known);
  list.splice(0, list.length, ...list.filter((one) => idOf(item.kind, one) !== id));
}
