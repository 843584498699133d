/*
 * Covers profiles, the account settings and the tools for groups. In the settings and the group
 * tools, the entries share one dialog: the first opens it, and the following ones move between its
 * pages. Where the previous entry left an inner page open, back returns to the first page before
 * the next is chosen, so adding or moving an entry may mean adding or dropping a back.
 */
import type { Page } from '@playwright/test';
import { FramePage } from '../pages/frame.page.ts';
import { ProfilePage } from '../pages/profile.page.ts';
import { SettingsPage } from '../pages/settings.page.ts';
import { checkScreens } from '../support/screens.ts';

/**
 * Makes a new page object for each use, so the steps keep nothing between screens.
 */
const profile = (page: Page) => new ProfilePage(page);
/** Goes back to the dialog's first page, and opens another one from there. */
const back = (open: (page: Page) => Promise<unknown>) => async (page: Page) => {
  // With several dialogs or pages in the document, the last Back button is taken. It must be named
  // exactly that, so labels that merely contain the word don't count.
  await page.getByRole('button', { name: 'Back', exact: true }).last().click();
  // For the password, this opens Password after Back has left the Email page.
  await open(page);
};
const openPage = (name: string) => (page: Page) => new SettingsPage(page).openPage(name);

checkScreens('profiles', [
  { name: 'the own profile', at: '/settings', shows: 'Press from the front' },
  {
    name: 'writing about oneself',
    open: (page) => profile(page).button('Edit').click(),
    shows: 'Show Email Icon',
  },
  { name: 'a colleague', at: '/app/home?profile=4102', shows: 'Want to work with' },
  {
    name: 'followers',
    shows: 'Jonas Weir',
    // The pattern lets the label hold more than the word, such as a number beside it.
    open: (page) =>
      profile(page)
        .button(/Followers/)
        .click(),
  },
  {
    name: 'all answers',
    at: '/app/home?profile=4102',
    open: (page) => profile(page).button('View All: Answers').click(),
  },
  { name: 'a coach with plans', at: '/app/home?profile=4107', shows: 'Joined' },
  { name: 'somebody who has left', at: '/app/home?profile=1', shows: 'no longer there' },
  {
    name: 'all sketches',
    at: '/settings',
    open: (page) => profile(page).button('View All: Sketches').click(),
  },
]);

checkScreens('the account settings', [
  {
    name: 'the menu',
    at: '/settings',
    open: (page) => profile(page).button('Account settings').click(),
  },
  {
    name: 'the details',
    shows: 'Manage Communications',
    only: 'phone',
    // Stays on the menu that the previous entry opened.
    open: (page) => page.getByRole('button', { name: 'My Details' }).click(),
  },
  { name: 'another e-mail', shows: 'Confirm new email', open: openPage('Email') },
  { name: 'another password', shows: 'Current password', open: back(openPage('Password')) },
  { name: 'the address', shows: 'County/State', open: back(openPage('Address')) },
  {
    name: 'the mails',
    shows: 'Send Kestrova emails',
    open: back(openPage('Manage Communications')),
  },
]);

/**
 * The counterpart of openPage for the group tools, where plain buttons lead to the pages. It also
 * fits into back.
 */
const openTool = (name: string) => (page: Page) => page.getByRole('button', { name }).click();

checkScreens('the group tools', [
  {
    name: 'the groups',
    at: '/app/home',
    user: 'staff@kestrova.test',
    open: async (page) => {
      const frame = new FramePage(page);
      // The tools are an entry of the side menu, so that has to be open first.
      await frame.openSideMenu();
      await frame.sideMenu().getByRole('button', { name: 'Group Management Tools' }).click();
    },
  },
  { name: 'a new name', shows: 'Edit name', open: openTool('Edit voucher name') },
  {
    name: 'a new banner',
    shows: 'Select your new group banner',
    open: back(openTool('Upload banner image')),
  },
  { name: 'the review', open: back(openTool('Review')), shows: 'Total:' },
]);
