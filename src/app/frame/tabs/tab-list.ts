import type { IconName } from '../../ui/icon/icon-name';

/** A section as the tab rail and the round menu offer it. */
export interface Tab {
  name: string;
  label: string;
  icon: IconName;
  /** While it is not the current one, where there is another drawing for it. */
  quietIcon?: IconName;
}

export const home: Tab = { name: 'home', label: 'tabs.home', icon: 'fas-home' };
export const drills: Tab = { name: 'drills', label: 'tabs.drills', icon: 'fas-drills' };
export const plans: Tab = { name: 'plans', label: 'tabs.plans', icon: 'fas-plans' };
export const community: Tab = {
  name: 'community',
  label: 'tabs.community',
  icon: 'fas-users',
  quietIcon: 'fad-users',
};
export const answers: Tab = {
  name: 'answers',
  label: 'tabs.answers',
  icon: 'fas-comments-alt',
  quietIcon: 'fad-comments-alt',
};
export const folders: Tab = {
  name: 'folders',
  label: 'sideMenu.folders',
  icon: 'fas-cabinet-filing',
};
export const favourites: Tab = {
  name: 'favourites',
  label: 'sideMenu.favourites',
  icon: 'fas-thumbs-up',
};

/** The main sections that a user of that kind has in a sport. */
export function mainTabs(isCoach: boolean, hasDrills: boolean, hasAnswers: boolean): Tab[] {
  return [
    home,
    ...(hasDrills ? [drills] : []),
    ...(isCoach ? [plans, community] : []),
    ...(hasAnswers ? [answers] : []),
  ];
}
