import type { Page } from '@playwright/test';
import { FramePage } from '../pages/frame.page.ts';
import { ProfilePage } from '../pages/profile.page.ts';
import { SettingsPage } from '../pages/settings.page.ts';
import { checkScreens } from '../support/screens.ts';

const profile = (page: Page) => new ProfilePage(page);
const openSettings = async (page: Page, isPhone: boolean) => {
  await profile(page).button('Account settings').click();
  if (isPhone) await page.getByRole('button', { name: 'My Details' }).click();
};
const openPage = (name: string) => async (page: Page, isPhone: boolean) => {
  await openSettings(page, isPhone);
  await new SettingsPage(page).openPage(name);
};

checkScreens('profiles', [
  { name: 'the own profile', at: '/settings', shows: 'Press from the front' },
  {
    name: 'writing about oneself',
    at: '/settings',
    open: (page) => profile(page).button('Edit').click(),
    shows: 'Show Email Icon',
  },
  { name: 'a colleague', at: '/app/home?profile=4102', shows: 'Want to work with' },
  { name: 'a coach with plans', at: '/app/home?profile=4107', shows: 'Joined' },
  { name: 'somebody who has left', at: '/app/home?profile=1', shows: 'no longer there' },
  {
    name: 'followers',
    at: '/app/home?profile=4102',
    open: (page) =>
      profile(page)
        .button(/Followers/)
        .click(),
  },
  {
    name: 'all sketches',
    at: '/settings',
    open: (page) => profile(page).button('View All: Sketches').click(),
  },
  {
    name: 'all answers',
    at: '/app/home?profile=4102',
    open: (page) => profile(page).button('View All: Answers').click(),
  },
]);

checkScreens('the account settings', [
  {
    name: 'the menu',
    at: '/settings',
    open: (page) => profile(page).button('Account settings').click(),
  },
  { name: 'the details', at: '/settings', open: openSettings },
  { name: 'another e-mail', at: '/settings', open: openPage('Email') },
  { name: 'another password', at: '/settings', open: openPage('Password') },
  { name: 'the address', at: '/settings', open: openPage('Address') },
  { name: 'the mails', at: '/settings', open: openPage('Manage Communications') },
]);

const openTool = (name?: string) => async (page: Page) => {
  const frame = new FramePage(page);
  await frame.openSideMenu();
  await frame.sideMenu().getByRole('button', { name: 'Group Management Tools' }).click();
  if (name) await page.getByRole('button', { name }).click();
};
const user = 'staff@kestrova.test';

checkScreens('the group tools', [
  { name: 'the groups', at: '/app/home', user, open: openTool() },
  { name: 'a new name', at: '/app/home', user, open: openTool('Edit voucher name') },
  { name: 'a new banner', at: '/app/home', user, open: openTool('Upload banner image') },
  { name: 'the review', at: '/app/home', user, open: openTool('Review'), shows: 'Total:' },
]);
