import type { EmbeddableTempUrls } from '../../viewer/player/film-addresses.service';

/** A short upright film that tells of the sibling product. Texts may hold markup. */
export interface ReelItem {
  /** Lower ones come first. */
  priority: number;
  /** Path of the poster on the media host; it ends in "a.png", other sizes by `getThumb`. */
  imageSource: string;
  customPracticeId: number;
  title: string;
  shortStory: string;
  type: string;
  /** Not for those to whom the product is advertised. */
  corvaneOnly?: boolean;
  helpLink?: string;
  /** Where the film may be watched for a while; asked for once. */
  videoData?: EmbeddableTempUrls;
}

const FIRST_ID = 9_700_001;

const reel = (
  index: number,
  priority: number,
  title: string,
  type: string,
  shortStory: string,
): ReelItem => ({
  priority,
  title,
  type,
  shortStory,
  customPracticeId: FIRST_ID + index,
  imageSource: `/thumbnail/users/4100/reels/${index + 1}/a.png`,
});

/** What is shown until the server tells more, or when it tells nothing. */
export const BUILT_IN: readonly ReelItem[] = [
  reel(0, 1, 'Availability and Selection', 'Team Management', 'Know who plays before the day.'),
  reel(1, 1, 'Chats', 'Communication', 'The whole team talks in one place.'),
  reel(2, 3, 'Match Reports', 'Communication', 'Written on the way home.'),
  reel(3, 1, 'Payments', 'Finances', 'Fees come in by themselves.'),
  reel(4, 2, 'Registration', 'Member management', 'One form for the whole season.'),
  reel(5, 3, 'CorvaneLottery', 'Fundraising', 'A small ticket for a new set of kit.'),
  reel(6, 3, 'CorvaneRewards', 'Fundraising', 'Members shop, the club gains.'),
];

/** The reels of a reply; anything but a filled list leaves the built-in ones. */
export function reelsIn(reply: unknown): readonly ReelItem[] {
  const reels: ReelItem[] = Array.isArray(reply) ? reply : [];
  const shown = reels.filter((one) => one?.imageSource && one.title && one.type);
  return shown.length ? shown : BUILT_IN;
}

/**
 * The reels in the order in which they are shown. With a list of those that were watched, they come
 * last, and priorities order as texts: 10 stands before 2.
 */
export function orderReels(
  reels: readonly ReelItem[],
  isAdvert: boolean,
  watched?: readonly string[],
): ReelItem[] {
  const shown = reels.filter(({ corvaneOnly }) => !isAdvert || !corvaneOnly);
  if (!watched) return shown.sort((a, b) => a.priority - b.priority);
  const key = ({ customPracticeId, priority }: ReelItem) =>
    (watched.includes(String(customPracticeId)) ? 'z' : 'a') + priority;
  return shown.sort((a, b) => key(a).localeCompare(key(b)));
}

/** The same picture in another size, from "a" for the largest to "d". */
export function thumbOf(path: string, size = 'd'): string {
  const known = ['a.png', 'b.png'].find((ending) => path.includes(ending));
  return known ? path.replace(known, `${size}.png`) : path;
}
