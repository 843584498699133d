/*
 * Turns a fixed table of first steps into a checklist for one user. Each row keeps its link and
 * texts, while its picture address and its done flag are worked out from the arguments. The flag
 * comes from the recorded actions, except for the phone app, which is judged by past logins and
 * the current platform. The result is a snapshot, so a caller has to ask again when the actions,
 * the user or the sport change.
 */
import type { ActionMap } from '../account/user-action.service';
import type { UserDetails } from '../account/user-details';
import { isNativeApp } from '../core/device/platform';
import type { Sport } from '../core/sports/sport-definition';
import { appPicture } from './app-picture';

export type LevelUpLink =
  | 'drills'
  | 'app'
  | 'clipboard'
  | 'answers'
  | 'community'
  | 'plan'
  | 'chalkboard'
  | 'search'
  | 'favourite';

/** A first step with one of the app's features. */
export interface LevelUpTask {
  link: LevelUpLink;
  title: string;
  description: string;
  /**
   * Complete address of the picture for "app". The others still need "Desktop.png" or "Mobile.png"
   * at the end.
   */
  img: string;
  hasDone: boolean;
}

interface Step {
  link: LevelUpLink;
  /** The recorded user action that completes the step. */
  action?: string;
  /**
   * Start of the file name, without the ending for the device. A step that has none gets the
   * sport's app picture instead.
   */
  picture?: string;
  title: string;
  description: string;
}

/**
 * The tasks are returned in this order. Each action has to match a key of the action map exactly,
 * or its task never counts as done. A step without an action is treated as the one for the phone
 * app.
 */
const STEPS: Step[] = [
  {
    link: 'drills',
    action: 'visitedDrills',
    picture: 'DiscoverDrills1',
    title: 'Discover Drills',
    description: 'Find your inspiration in the drills library and pick from a range of categories',
  },
  {
    link: 'app',
    title: 'Get The App',
    description: 'Get the power of Kestrova directly from your phone in one easy to use app',
  },
  {
    link: 'clipboard',
    action: 'usedClipboard',
    picture: 'DiscoverDrills3',
    title: 'Add To Clipboard',
    description: 'Add drills to your clipboard to easily create a session',
  },
  {
    link: 'answers',
    action: 'usedAnswers',
    picture: 'Answers1',
    title: 'Your Coaching Questions',
    description: 'Ask your questions or help other coaches in the answers section',
  },
  {
    link: 'community',
    action: 'viewedCommunity',
    picture: 'DiscoverCommunity1',
    title: 'Community Drill Inspiration',
    description: 'Check out our library of drills from the Kestrova community',
  },
  {
    link: 'plan',
    action: 'usedPlanner',
    picture: 'DiscoverPlanner1',
    title: 'Plan A Session',
    description: 'Give fellow coaches confidence by rating their drills 5 stars',
  },
  {
    link: 'chalkboard',
    action: 'usedChalkboard',
    picture: 'DiscoverChalkboard1',
    title: 'Create A Drill',
    description: 'Bring your drills to life with the chalkboard and the animator',
  },
  {
    link: 'search',
    action: 'usedSearch',
    picture: 'DiscoverSearch1',
    title: 'Search The Kestrova Library',
    description: 'Find exactly what youre looking for with our search feature',
  },
  {
    link: 'favourite',
    action: 'hasFavourite',
    picture: 'DiscoverDrills3',
    title: 'Save content as a favourite ',
    description: 'Find a drill and add it as a favourite for later to use in your coaching',
  },
];

/** Returns all steps in a fixed order. `pictures` is the folder of the tutorials' pictures. */
export function levelUpTasks(
  actions: ActionMap,
  { notificationSummary: used }: UserDetails,
  sport: Sport,
  pictures: string,
): LevelUpTask[] {
  // One login on either phone system is enough. Running inside the native app counts too, even if
  // the summary is missing.
  const hasApp = !!used?.androidAppLogin || !!used?.iphoneAppLogin || isNativeApp();
  // The folder is joined as it stands, so it has to end with a slash: ".../tutorials/" and
  // "Answers1" give ".../tutorials/Answers1". For the done flag only the key's presence matters,
  // so an action recorded with a falsy value still completes its step.
  return STEPS.map(({ link, action, picture, title, description }) => ({
    link,
    title,
    description,
    img: picture ? pictures + picture : appPicture(sport),
    hasDone: action ? Object.hasOwn(actions, action) : hasApp,
  }));
}
