/*
 * Shows the search from its suggestions to an opened result. SearchPage finds the box, the groups
 * and the cards. After the results for one term are loaded, the entries for single groups open
 * them one after another without a new address, so they need that entry before them.
 */
import type { Page } from '@playwright/test';
import { SearchPage } from '../pages/search.page.ts';
import { checkScreens } from '../support/screens.ts';

const PASSING = '/app/search/passing';
const show = (group: string) => async (page: Page) => new SearchPage(page).group(group).click();

checkScreens('search', [
  {
    name: 'suggestions',
    at: '/app/home',
    open: (page) => new SearchPage(page).openBox(),
    shows: 'Popular searches',
  },
  { name: 'nothing searched yet', at: '/app/search', shows: 'Popular searches' },
  { name: 'nothing found', at: '/app/search/qqqq', shows: 'No results were found' },
  { name: 'results', at: PASSING, shows: 'MY MEDIA' },
  { name: 'categories', shows: 'View Less', open: show('Drill Categories') },
  { name: 'drills', shows: 'View Less', open: show('Drills') },
  { name: 'plans', shows: 'View Less', open: show('My Plans') },
  { name: 'answers', shows: 'View Less', open: show('Answers') },
  { name: 'videos', shows: 'View Less', open: show('Web') },
  {
    name: 'an open result',
    at: PASSING,
    open: async (page) => {
      await new SearchPage(page).card('Gates Race').click();
      // A click only starts the opening; the result itself has to appear before the screen counts.
      await new SearchPage(page).open.waitFor();
    },
  },
]);
