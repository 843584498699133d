import { type Actions, openJson, Reply } from '../action.ts';
import type { ReelVideo } from '../pictures/reel.ts';
import { reelPoster, reelsLogo } from '../pictures/reel.ts';

/** A short advertising video for the sibling product. */
interface SampleReel {
  priority: number;
  title: string;
  type: string;
  shortStory: string;
  video: ReelVideo;
  /** Background colour of the poster. */
  ground: string;
  corvaneOnly?: boolean;
}

/** The app contains the same videos with the same ids, for when this list can't be loaded. */
const reels: SampleReel[] = [
  {
    priority: 1,
    title: 'Availability and Selection',
    type: 'Team Management',
    shortStory: 'Know on Thursday who plays on <b>Saturday</b>.',
    video: 'reel-availability',
    ground: '#216e9b',
  },
  {
    priority: 1,
    title: 'Chats',
    type: 'Communication',
    shortStory: 'Team talk in one place, without anybody’s private number.',
    video: 'reel-chat',
    ground: '#172c40',
  },
  {
    priority: 3,
    title: 'Match Reports',
    type: 'Communication',
    shortStory: 'Written on the way home, read before the shower.',
    video: 'reel-chat',
    ground: '#c7211f',
  },
  {
    priority: 1,
    title: 'Payments',
    type: 'Finances',
    shortStory: 'Fees come in by themselves, and nobody has to ask twice.',
    video: 'reel-payments',
    ground: '#1f8f69',
  },
  {
    priority: 2,
    title: 'Registration',
    type: 'Member management',
    shortStory: 'One form for the whole season, filled in on the sofa.',
    video: 'reel-availability',
    ground: '#6b3fa0',
  },
  {
    priority: 10,
    title: 'CorvaneLottery',
    type: 'Fundraising',
    shortStory: 'A small ticket each month, a new set of kit in spring.',
    video: 'reel-payments',
    ground: '#b5713a',
  },
  {
    priority: 3,
    title: 'CorvaneRewards',
    type: 'Fundraising',
    shortStory: 'Members shop, the club gains.',
    video: 'reel-payments',
    ground: '#323232',
    corvaneOnly: true,
  },
];

const FIRST_ID = 9_700_001;
const POSTER = /^\/?thumbnail\/users\/4100\/reels\/(\d+)\/[a-d]\.png$/;

/** Returns the video of a reel by its id. */
export const reelVideo = (customPracticeId: number): ReelVideo | undefined =>
  reels[customPracticeId - FIRST_ID]?.video;

/** Returns the poster of a reel, or the logo shown above the reels. */
export function reelPictureAt(path: string): string | undefined {
  if (/^\/?cweb\/21\/img\/reelsLogo\.png$/.test(path)) return reelsLogo;
  const reel = reels[Number(POSTER.exec(path)?.[1]) - 1];
  return reel && reelPoster(reel.video, reel.ground);
}

export const reelActions: Actions = {
  'cweb/21/corvaneReels.json': openJson(() =>
    reels.map(({ video: _, ground: __, ...reel }, index) => ({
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
