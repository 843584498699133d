/*
 * Gathers what the sections declare into two route lists and three lookup objects, for the frame,
 * the viewer and the items' pages. The work is done once, when the module is first loaded, and
 * needs only the declarations, not the code behind their loading functions. The order of the one
 * array counts beyond the tabs: it also orders the routes, and decides which section wins if two
 * declare the same key.
 */
import type { Routes } from '@angular/router';
import { accountSection } from './account/account.section';
import { answersSection } from './answers/answers.section';
import { botSection } from './bot/bot.section';
import { chalkboardSection } from './chalkboard/chalkboard.section';
import { clipboardSection } from './clipboard/clipboard.section';
import { communitySection } from './community/community.section';
import { createSection } from './create/create.section';
import { devtoolsSection } from './devtools/devtools.section';
import { drillsSection } from './drills/drills.section';
import { engagementSection } from './engagement/engagement.section';
import { favouritesSection } from './favourites/favourites.section';
import { foldersSection } from './folders/folders.section';
import type { FrameSections } from './frame/sections';
import { homeSection } from './home/home.section';
import type { ItemSections } from './item/sections';
import { notificationsSection } from './notifications/notifications.section';
import { plannerSection } from './planner/planner.section';
import { plansSection } from './plans/plans.section';
import { printingSection } from './printing/printing.section';
import { profileSection } from './profile/profile.section';
import { searchSection } from './search/search.section';
import type { Section } from './section';
import { sketchesSection } from './sketches/sketches.section';
import type { ViewerSections } from './viewer/sections';

/** All sections of the app. A new section only needs a line here. The tabs follow this order. */
const sections: Section[] = [
  accountSection,
  createSection,
  notificationsSection,
  homeSection,
  drillsSection,
  clipboardSection,
  plannerSection,
  plansSection,
  chalkboardSection,
  sketchesSection,
  printingSection,
  communitySection,
  answersSection,
  foldersSection,
  favouritesSection,
  searchSection,
  profileSection,
  engagementSection,
  botSection,
  devtoolsSection,
];

/**
 * Object.assign skips undefined, so a section without the part adds nothing. For a key declared
 * twice, the later section wins. The cast hides gaps: the compiler does not notice if no section
 * declares a required key.
 */
const merged = <T extends object>(part: (section: Section) => Partial<T> | undefined): T =>
  Object.assign({}, ...sections.map(part)) as T;

/**
 * The router takes the first route that matches, so a broad path in an early section hides the
 * same paths in later ones.
 */
export const tabRoutes: Routes = sections.flatMap((section) => section.tabRoutes ?? []);
export const sectionRoutes: Routes = sections.flatMap((section) => section.routes ?? []);

/**
 * flatMap drops the empty arrays, so sections without a tab leave no gap in the list.
 */
export const frameSections: FrameSections = {
  tabs: sections.flatMap(({ tab }) => tab ?? []),
  pages: merged<FrameSections['pages']>(({ pages }) => pages),
  services: merged<FrameSections['services']>(({ services }) => services),
};

/**
 * Merging is shallow. If two sections declare slides, the spread alone would keep only those of
 * the later one. The nested objects are therefore merged by themselves, and must come after the
 * spread to override it.
 */
export const viewerSections: ViewerSections = {
  ...merged<ViewerSections>(({ viewer }) => viewer),
  slides: merged<ViewerSections['slides']>(({ viewer }) => viewer?.slides),
  openers: merged<ViewerSections['openers']>(({ viewer }) => viewer?.openers),
};

/**
 * As with the slides, addTargets must be merged separately and after the spread, so that several
 * sections can add to it.
 */
export const itemSections: ItemSections = {
  ...merged<ItemSections>(({ item }) => item),
  addTargets: merged<ItemSections['addTargets']>(({ item }) => item?.addTargets),
};
