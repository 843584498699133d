import type { Page } from '@playwright/test';
import { PlansPage } from '../pages/plans.page.ts';
import { SharingPage } from '../pages/sharing.page.ts';
import { checkScreens } from '../support/screens.ts';

/** Opens the coach's own plan and presses buttons of its page and dialogs, one after the other. */
const press =
  (...names: string[]) =>
  async (page: Page) => {
    await new SharingPage(page).open('Monday: U12');
    await new PlansPage(page).heading.waitFor();
    for (const name of names) {
      await page.getByRole('button', { name }).last().click();
    }
  };

checkScreens('plans', [
  { name: 'library', at: '/app/plans', shows: 'Treasure for Under-Tens' },
  {
    name: 'a plan of the library',
    at: '/app/plans',
    open: (page) => new PlansPage(page).open('Treasure for Under-Tens'),
  },
  { name: 'an own plan', at: '/app/folders', open: press() },
  { name: 'its texts', at: '/app/folders', open: press('Edit the texts') },
  { name: 'its menu', at: '/app/folders', open: press('Plan menu') },
  { name: 'ways to share', at: '/app/folders', open: press('Plan menu', 'Share Plan') },
  {
    name: 'its link',
    at: '/app/folders',
    open: press('Plan menu', 'Share Plan', 'Share Web Link', 'GET LINK'),
  },
  {
    name: 'its mail',
    at: '/app/folders',
    open: async (page) => {
      await press('Plan menu', 'Share Plan', 'Send via Email')(page);
      await page.getByPlaceholder('Enter Name or Email').fill('a');
    },
  },
  {
    name: 'its chat',
    at: '/app/folders',
    open: async (page) => {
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
