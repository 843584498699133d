/** A short portrait video about the sibling product. Its texts may hold markup. */
export interface ReelItem {
  /** Low numbers come first. */
  priority: number;
  /** Path of the largest poster on the media host. `getThumb` returns other sizes. */
  imageSource: string;
  customPracticeId: number;
  title: string;
  shortStory: string;
  type: string;
  /** Only for users of the product, so it is left out of adverts. */
  corvaneOnly?: boolean;
  helpLink?: string;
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

/** Shown if the server returns no reels. */
export const BUILT_IN: readonly ReelItem[] = [
  reel(0, 1, 'Availability and Selection', 'Team Management', 'Know who plays before the day.'),
  reel(1, 1, 'Chats', 'Communication', 'The whole team talks in one place.'),
  reel(2, 3, 'Match Reports', 'Communication', 'Written on the way home.'),
  reel(3, 1, 'Payments', 'Finances', 'Fees come in by themselves.'),
  reel(4, 2, 'Registration', 'Member management', 'One form for the whole season.'),
  reel(5, 3, 'CorvaneLottery', 'Fundraising', 'A small ticket for a new set of kit.'),
  reel(6, 3, 'CorvaneRewards', 'Fundraising', 'Members shop, the club gains.'),
];

/** Returns the reels of a reply, or the built-in ones if it has none. */
export function reelsIn(reply: unknown): readonly ReelItem[] {
  const reels: ReelItem[] = Array.isArray(reply) ? reply : [];
  const shown = reels.filter((one) => one?.imageSource && one.title && one.type);
  return shown.length ? shown : BUILT_IN;
}

/**
 * Sorts the reels by priority. With a list of watched reels, these come last, and priorities are
 * compared as strings (10 before 2).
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

/** Returns the path of the same picture in another size, from "a" (largest) to "d". */
export function thumbOf(path: string, size = 'd'): string {
  const known = ['a.png', 'b.png'].find((ending) => path.includes(ending));
  return known ? path.replace(known, `${size}.png`) : path;
}
