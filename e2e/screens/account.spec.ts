/*
 * Lists the screens a visitor meets before signing in, and those that ask an account for its
 * sports or missing details. An entry names its screen and may add an address, an account, a step
 * to perform and a text to look for. Entries without an address continue from the screen before
 * them, so their order matters.
 */
import { checkScreens, instead } from '../support/screens.ts';

const user = null;

checkScreens('the pages before the sign-in', [
  { name: 'welcome', at: '/welcome', user },
  { name: 'log in', at: '/logged-out/login', user },
  { name: 'forgotten password', at: '/logged-out/forgot', user },
  { name: 'new password', at: '/logged-out/reset', user },
  { name: 'ways to register', at: '/register-options', user },
  { name: 'registration', at: '/register', user },
  {
    name: 'countries',
    shows: 'Northern Ireland',
    // The field belongs to the registration form, which the entry before this one opened.
    open: (page) => page.getByLabel('WHERE?').click(),
  },
  {
    name: 'terms',
    shows: 'Coaching safely',
    open: instead((page) => page.getByRole('button', { name: 'Terms of Service' }).click()),
  },
]);

checkScreens('sports and details', [
  {
    name: 'the first sport',
    at: '/app/home',
    user: 'newcomer@kestrova.test',
    shows: 'Edit my sports',
  },
  {
    name: 'change sport',
    at: '/app/home',
    open: (page) => page.getByRole('button', { name: 'Change sport' }).click(),
  },
  {
    name: 'my sports',
    shows: 'Add Sports',
    open: async (page) => {
      // The tab is looked for in what this button opens, so the two presses can't be swapped.
      await page.getByRole('button', { name: 'Manage Sports' }).click();
      await page.getByRole('tab', { name: 'My Sports' }).click();
    },
  },
  { name: 'missing details', at: '/app/home', user: 'facebook-559012', shows: 'Update Details' },
  { name: 'pupils', at: '/app/home', user: 'class@kestrova.test', shows: 'Profile Login' },
]);
