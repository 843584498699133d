/*
 * Shows plans of the library and a coach's own plan with its texts, menu, link, mail and chat.
 * PlansPage and SharingPage open the plans, and press works through the buttons of nested dialogs.
 * Entries without an address continue in the dialog before them: the ways to share, for instance,
 * need the open plan menu.
 */
import type { Page } from '@playwright/test';
import { PlansPage } from '../pages/plans.page.ts';
import { SharingPage } from '../pages/sharing.page.ts';
import { checkScreens, instead } from '../support/screens.ts';

/** Presses buttons of the plan's page and dialogs, one after the other. */
const press =
  (...names: string[]) =>
  async (page: Page) => {
    // Presses strictly in turn, because a later button may exist only once an earlier one has
    // opened its dialog.
    for (const name of names) {
      // Takes the last match in the page's order, so that a button of the same name further up
      // isn't pressed instead.
      await page.getByRole('button', { name }).last().click();
    }
  };

async function openOwn(page: Page): Promise<void> {
  await new SharingPage(page).open('Monday: U12');
  // Until the heading is there, the page's buttons may be missing too.
  await new PlansPage(page).heading.waitFor();
}

checkScreens('plans', [
  { name: 'library', at: '/app/plans', shows: 'Treasure for Under-Tens' },
  {
    name: 'a plan of the library',
    shows: 'By the end',
    open: (page) => new PlansPage(page).open('Treasure for Under-Tens'),
  },
  {
    name: 'an own plan',
    at: '/app/folders',
    open: openOwn,
  },
  { name: 'its texts', shows: 'Purpose', open: press('Edit the texts') },
  {
    name: 'its menu',
    at: '/app/folders',
    open: async (page) => {
      await openOwn(page);
      await press('Plan menu')(page);
    },
  },
  { name: 'ways to share', shows: 'Send via Email', open: press('Share Plan') },
  { name: 'its link', shows: 'No passcode', open: press('Share Web Link', 'GET LINK') },
  {
    name: 'its mail',
    shows: 'Invite friends to view',
    open: instead(async (page) => {
      // Goes the whole way from the plan's page: menu, then sharing, then mail.
      await press('Plan menu', 'Share Plan', 'Send via Email')(page);
      // One letter is enough to bring up the invitation that the entry looks for.
      await page.getByPlaceholder('Enter Name or Email').fill('a');
    }),
  },
  {
    name: 'its chat',
    at: '/app/folders',
    open: async (page) => {
      await openOwn(page);
      // The bubbles are looked for only after VIEW has opened the plan.
      await press('VIEW')(page);
      await new SharingPage(page).bubbles.first().click();
    },
  },
  {
    name: 'tools for staff',
    at: '/app/plans',
    user: 'staff@kestrova.test',
    open: async (page) => {
      const plans = new PlansPage(page);
      await plans.open('Treasure for Under-Tens');
      await plans.button('Staff tools').click();
    },
  },
  { name: 'a link to nothing', at: '/published/nothing', user: null, shows: 'Error Opening Link' },
]);
