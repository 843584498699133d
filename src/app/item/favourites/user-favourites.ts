import type { IDrill } from '../../core/records/drill';
import type { CustomPracticeBean } from '../../core/records/custom-practice';

/** What the user made of an item; times are epoch ms, -1 for not (any more). */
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
  /** What was marked here meanwhile and is of other sports: no part of the lists. */
  others?: FavouriteLists;
}

export interface FavouriteLists {
  drills?: Rated<IDrill>[];
  chalkboards?: Rated<CustomPracticeBean>[];
  sessions?: unknown[];
}

/** A drill or a sketch, told apart by the list that keeps it. */
export type FavouriteItem =
  { kind: 'drills'; record: IDrill } | { kind: 'chalkboards'; record: CustomPracticeBean };

/** Where the item's marks are kept: beside the lists when another sport's list would have it. */
export function listsFor(held: UserFavourites, item: FavouriteItem): FavouriteLists {
  const sport = Number(item.record.sportCodeId ?? -1);
  const isOther = sport > 0 && sport !== held.sportCodeId && !findRated(held.favourites, item);
  return isOther ? (held.others ??= { drills: [], chalkboards: [] }) : held.favourites;
}

type AnyRated = Rated<Record<string, unknown>>;

const ID = { drills: 'practiceVariantId', chalkboards: 'customPracticeId' } as const;

const listOf = (lists: FavouriteLists, kind: FavouriteItem['kind']) =>
  lists[kind] as unknown as AnyRated[] | undefined;

/** Some replies write ids as texts. */
const idOf = (kind: FavouriteItem['kind'], record: object): string =>
  String((record as AnyRated)[ID[kind]]);

export function findRated(
  lists: FavouriteLists,
  { kind, record }: FavouriteItem,
): AnyRated | undefined {
  const id = idOf(kind, record);
  return listOf(lists, kind)?.find((item) => idOf(kind, item) === id);
}

/** Adds to what is known of an item; one that is new to the list joins it with `whole`. */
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

/** An item that is no favourite any more stays only for its rating. */
export function dropFavourite(lists: FavouriteLists, item: FavouriteItem): void {
  const known = findRated(lists, item);
  if (!known) return;
  known.userRating = { ...known.userRating, favouriteTimestamp: -1 };
  if (known.userRating.rating) return;
  const list = listOf(lists, item.kind) ?? [];
  const id = idOf(item.kind, known);
  list.splice(0, list.length, ...list.filter((one) => idOf(item.kind, one) !== id));
}
