/*
 * Covers the shared drawings of the community and the favourites of a coach, both filled and
 * empty. The community entries use CommunityPage, and the favourites press buttons by name.
 * Entries without an address continue on the list opened before them.
 */
import type { Page } from '@playwright/test';
import { CommunityPage } from '../pages/community.page.ts';
import { checkScreens } from '../support/screens.ts';

/**
 * Waits for one card, as the list has nothing to show until its items arrive.
 */
const first = async (page: Page) => new CommunityPage(page).cards.first().waitFor();

checkScreens('the community', [
  { name: 'drawings', at: '/app/community', open: first },
  {
    name: 'an empty category',
    shows: 'Nobody has shared',
    open: (page) => new CommunityPage(page).category('Indoor Hockey').click(),
  },
  {
    name: 'an open drawing',
    at: '/app/community',
    open: async (page) => {
      await new CommunityPage(page).cards.first().click();
      // The click alone doesn't tell that the drawing is open; the viewer does.
      await new CommunityPage(page).viewer.waitFor();
    },
  },
]);

checkScreens('favourites', [
  { name: 'all', at: '/app/favourites', shows: 'Sessions' },
  {
    name: 'all of one kind',
    shows: 'View Less',
    open: (page) => page.getByRole('button', { name: 'View All: DRILLS' }).first().click(),
  },
  {
    name: 'watched questions',
    at: '/app/favourites',
    open: (page) => page.getByRole('button', { name: /^Watched Answers/i }).click(),
  },
  { name: 'none yet', at: '/app/favourites', user: 'editor@kestrova.test', shows: 'Store drills' },
]);
