import type { Tutorial, TutorialSlide } from '../ui/tutorial/tutorial-modal.component';
import type { LevelUpLink } from './level-up-tasks';

export interface TutorialSet extends Tutorial {
  /** Recorded when the tutorial has been shown. Missing for tutorials that only open on request. */
  actionName?: string;
}

/** Creates slides from pairs of a picture and a translation key. */
const slides = (...list: [imageRef: string, langRef: string][]): TutorialSlide[] =>
  list.map(([imageRef, langRef]) => ({ imageRef, langRef }));

/**
 * Tutorials of the app's sections. They open by themselves, or when the user presses a question
 * mark.
 */
export const FEATURE_TUTORIALS: Record<string, TutorialSet> = {
  drills: {
    tagName: 'drills',
    actionName: 'viewedDrillsTut21',
    slides: slides(
      ['DiscoverDrills1', 'drillsSlide1'],
      ['DiscoverDrills3', 'drillsSlide3'],
      ['DiscoverDrills2', 'drillsSlide2'],
    ),
  },
  answers: {
    tagName: 'answers',
    actionName: 'viewedAnswersTut21',
    slides: slides(['Answers1', 'answersSlide1'], ['Answers2', 'answersSlide2']),
  },
  newsfeed: {
    tagName: 'newsfeed',
    actionName: 'viewedNewsfeedDrillTut21',
    slides: slides(['Newsfeed1', 'newsfeed1']),
  },
  activity: { tagName: 'activity', slides: slides(['Activity', 'activity1']) },
};

/** Tutorials for the steps of the level-up card. The step "app" has its own dialog. */
const LEVEL_UP: Record<Exclude<LevelUpLink, 'app'>, TutorialSlide[]> = {
  drills: slides(['DiscoverDrills1', 'drillsSlide1'], ['DiscoverDrills3', 'drillsSlide3']),
  clipboard: slides(['DiscoverDrills2', 'drillsSlide2']),
  answers: slides(['Answers1', 'answersSlide1'], ['Answers2', 'answersSlide2']),
  community: slides(
    ['DiscoverCommunity1', 'communitySlide1'],
    ['DiscoverCommunity2', 'communitySlide2'],
  ),
  plan: slides(['DiscoverPlanner1', 'planSlide1'], ['DiscoverPlanner2', 'planSlide2']),
  chalkboard: slides(
    ['DiscoverChalkboard1', 'chalkboardSlide1'],
    ['DiscoverChalkboard2', 'chalkboardSlide2'],
  ),
  search: slides(['DiscoverSearch1', 'searchSlide1'], ['DiscoverSearch2', 'searchSlide2']),
  favourite: slides(
    ['DiscoverFavourites1', 'favouriteSlide1'],
    ['DiscoverFavourites2', 'favouriteSlide2'],
  ),
};

export const levelUpTutorial = (link: Exclude<LevelUpLink, 'app'>): Tutorial => ({
  tagName: link,
  slides: LEVEL_UP[link],
});
