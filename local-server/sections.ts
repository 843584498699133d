import { accountSection } from './account/section.ts';
import type { Actions } from './action.ts';
import { animatorSection } from './animator/section.ts';
import { answersSection } from './answers/section.ts';
import { assistantSection } from './assistant/section.ts';
import { chalkboardSection } from './chalkboard/section.ts';
import { communitySection } from './community/section.ts';
import { prebuiltActions } from './core/prebuilt.ts';
import { coreSection } from './core/section.ts';
import { drillsSection } from './drills/section.ts';
import { engagementSection } from './engagement/section.ts';
import { favouritesSection } from './favourites/section.ts';
import { foldersSection } from './folders/section.ts';
import { frameSection } from './frame/section.ts';
import { homeSection } from './home/section.ts';
import type { LiveMethods } from './live.ts';
import { notificationsSection } from './notifications/section.ts';
import { plannerSection } from './planner/section.ts';
import { plansSection } from './plans/section.ts';
import { printingSection } from './printing/section.ts';
import { profileSection } from './profile/section.ts';
import { searchSection } from './search/section.ts';
import type { ServerSection } from './section.ts';
import { sketchesSection } from './sketches/section.ts';
import { viewerSection } from './viewer/section.ts';

/** All sections of this server. Each has its own folder. */
const sections: ServerSection[] = [
  coreSection,
  accountSection,
  frameSection,
  viewerSection,
  notificationsSection,
  // Must come before the drills, because the addresses of their pages also match those of plans.
  plansSection,
  drillsSection,
  plannerSection,
  chalkboardSection,
  sketchesSection,
  animatorSection,
  foldersSection,
  favouritesSection,
  communitySection,
  printingSection,
  searchSection,
  answersSection,
  assistantSection,
  homeSection,
  profileSection,
  engagementSection,
];

const all = <T>(part: (section: ServerSection) => T | undefined): T =>
  Object.assign({}, ...sections.map(part)) as T;

export const actions: Actions = {
  ...all(({ actions }) => actions),
  ...prebuiltActions(all(({ prebuilt }) => prebuilt)),
};

/** All methods of the live connection. */
export const liveMethods: LiveMethods = all(({ live }) => live);
