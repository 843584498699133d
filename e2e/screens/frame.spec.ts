import type { Page } from '@playwright/test';
import { FramePage } from '../pages/frame.page.ts';
import { checkScreens } from '../support/screens.ts';

const openSideMenu = (page: Page) => new FramePage(page).openSideMenu();

checkScreens('the frame', [
  { name: 'home', at: '/app/home' },
  { name: 'the round menu', at: '/app/plans', menu: true },
  {
    name: 'searches',
    at: '/app/home',
    open: async (page, isPhone) => !isPhone && new FramePage(page).searchBox().click(),
  },
  {
    name: 'the menu of all that can be made',
    at: '/app/home',
    menu: true,
    open: (page) => page.getByRole('button', { name: 'Create', exact: true }).click(),
    shows: 'Insert YouTube',
  },
  { name: 'the side menu', at: '/app/home', open: openSideMenu },
  {
    name: 'notifications',
    at: '/app/home',
    open: async (page) => {
      await openSideMenu(page);
      await page.getByRole('button', { name: /^Notifications/ }).click();
    },
  },
  {
    name: 'an empty clipboard',
    at: '/app/home',
    open: async (page, isPhone) => !isPhone && new FramePage(page).pressClipboard(),
  },
  {
    name: 'the clipboard, which opens by itself',
    at: '/app/home',
    user: 'colleague@kestrova.test',
    open: (page) => page.locator('app-right-menu .open').waitFor(),
  },
]);
