/*
 * Shows the tabs of the home page, the dialogs of the team and a feed that has nothing in it.
 */
import type { Page } from '@playwright/test';
import { checkScreens } from '../support/screens.ts';

const press = (name: string | RegExp) => (page: Page) =>
  page.getByRole('button', { name }).first().click();

checkScreens('home', [
  { name: 'the feed', at: '/app/home' },
  { name: 'the activity', at: '/app/home/activity' },
  { name: 'the team', at: '/app/home/myTeam' },
  { name: 'managing the team', shows: 'Pending Invites', open: press(/Manage/) },
  { name: 'adding a colleague', at: '/app/home/myTeam', open: press(/^Add$/) },
  {
    name: 'a feed without items',
    at: '/app/community',
    user: 'newcomer@kestrova.test',
    open: async (page) => {
      // The empty reply must be in place before the feed asks for its items. That is why this
      // entry starts at the community and goes home only afterwards.
      await page.route('**/TrendingContent.do*', (route) => route.fulfill({ json: [] }));
      await page.goto(new URL('/app/home', page.url()).href);
    },
    shows: 'Nothing trends here yet',
  },
]);
