import { type Actions, openJson, Reply } from '../action.ts';
import type { ReelFilm } from '../pictures/reel.ts';
import { reelPoster, reelsLogo } from '../pictures/reel.ts';

/** A short advertising film for the sibling product. */
interface SampleReel {
  priority: number;
  title: string;
  type: string;
  shortStory: string;
  film: ReelFilm;
  /** Background colour of the poster. */
  ground: string;
  corvaneOnly?: boolean;
}

/** The app contains the same films with the same ids, for when this list can't be loaded. */
const reels: SampleReel[] = [
  { priority: 1, title: 'Availability and Selection', type: 'Team Management', shortStory: 'Know on Thursday who plays on <b>Saturday</b>.', film: 'reel-availability', ground: '#216e9b' },
  { priority: 1, title: 'Chats', type: 'Communication', shortStory: 'Team talk in one place, without anybody’s private number.', film: 'reel-chat', ground: '#172c40' },
  { priority: 3, title: 'Match Reports', type: 'Communication', shortStory: 'Written on the way home, read before the shower.', film: 'reel-chat', ground: '#c7211f' },
  { priority: 1, title: 'Payments', type: 'Finances', shortStory: 'Fees come in by themselves, and nobody has to ask twice.', film: 'reel-payments', ground: '#1f8f69' },
  { priority: 2, title: 'Registration', type: 'Member management', shortStory: 'One form for the whole season, filled in on the sofa.', film: 'reel-availability', ground: '#6b3fa0' },
  { priority: 10, title: 'CorvaneLottery', type: 'Fundraising', shortStory: 'A small ticket each month, a new set of kit in spring.', film: 'reel-payments', ground: '#b5713a' },
  { priority: 3, title: 'CorvaneRewards', type: 'Fundraising', shortStory: 'Members shop, the club gains.', film: 'reel-payments', ground: '#323232', corvaneOnly: true },
]; // prettier-ignore

const FIRST_ID = 9_700_001;
const POSTER = /^\/?thumbnail\/users\/4100\/reels\/(\d+)\/[a-d]\.png$/;

/** Returns the film of a reel by its id. */
export const reelFilm = (customPracticeId: number): ReelFilm | undefined =>
  reels[customPracticeId - FIRST_ID]?.film;

/** Returns the poster of a reel, or the logo shown above the reels. */
export function reelPictureAt(path: string): string | undefined {
  if (/^\/?cweb\/21\/img\/reelsLogo\.png$/.test(path)) return reelsLogo;
  const reel = reels[Number(POSTER.exec(path)?.[1]) - 1];
  return reel && reelPoster(reel.film, reel.ground);
}

export const reelActions: Actions = {
  'cweb/21/corvaneReels.json': openJson(() =>
    reels.map(({ film: _, ground: __, ...reel }, index) => ({
      ...reel,
      customPracticeId: FIRST_ID + index,
      imageSource: `/thumbnail/users/4100/reels/${index + 1}/a.png`,
    })),
  ),
  // The page where clubs book a demonstration of the product.
  'cweb/21/bookADemo.jsp': openJson(
    () => new Reply('', 302, { location: '/outside/Book a demo of Corvane' }),
  ),
};
