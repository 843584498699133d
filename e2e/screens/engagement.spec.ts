/*
 * Brings up prompts that appear late or only after certain deeds, then the pages of a sibling
 * product and those for developers. For some prompts, order first sets the account's past on the
 * local server, then reloads and moves the clock on until the prompt is there.
 */
import type { Page } from '@playwright/test';
import { FIRST_DRILL } from '../pages/drill.page.ts';
import { advanceClockUntil } from '../support/clock.ts';
import { checkScreens } from '../support/screens.ts';

/** An account that has not seen any prompts. */
const user = 'introduced@kestrova.test';

/**
 * For example, order('deed', { name: 'shownAppAdvert', daysAgo: 20 }, ...) posts those two values
 * together with the user to /local/deed. The last argument is a selector, not a text.
 */
const order = (name: string, body: object, shows: string) => async (page: Page) => {
  // The address is built from the page's own, so the request goes to the same host and port.
  await page.request.post(new URL(`/local/${name}`, page.url()).href, {
    data: { user, ...body },
    headers: { referer: page.url() },
  });
  // The post doesn't change the page that is already loaded, so it has to start again.
  await page.reload();
  await advanceClockUntil(page, page.locator(shows));
};

checkScreens('guidance and questions', [
  { name: 'a prompt at a drill', at: FIRST_DRILL, user, shows: 'Use this drill', isLate: true },
  {
    name: 'plans to rate',
    at: '/app/home',
    user,
    isLate: true,
    open: order('viewed', { plan: 100_100 }, 'app-session-rate-card'),
  },
  { name: 'how the app is doing', at: '/app/home', user, isLate: true, shows: 'How are we doing?' },
  {
    name: 'the banner of the phone app',
    at: '/app/home',
    user,
    isLate: true,
    open: order('deed', { name: 'shownAppAdvert', daysAgo: 20 }, 'app-toolbar-top .banner'),
  },
  {
    name: 'a competition',
    at: '/dev/home',
    shows: 'ENTRY FORM',
    open: (page) => page.getByRole('button', { name: 'GO: competition' }).click(),
  },
]);

checkScreens('the sibling product', [
  // A reel opens over the page by itself.
  { name: 'a reel', at: '/corvane', user: null, shows: 'Get started for free' },
  {
    name: 'its page',
    shows: 'Team management made easy',
    open: async (page) => {
      // Closes the reel of the previous entry, and the wait below makes sure it no longer covers
      // the page.
      await page.keyboard.press('Escape');
      await page.locator('app-reel-modal').waitFor({ state: 'detached' });
    },
  },
]);

checkScreens('the developers’ pages', [
  { name: 'signing in', at: '/not-logged-in', user: null },
  { name: 'single screens', at: '/dev/home', user: null },
]);
