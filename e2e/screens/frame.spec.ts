/*
 * Checks what surrounds the pages: search box, clipboard, round menu, side menu and notifications.
 * FramePage does most of the opening. Some entries are meant for one width only, and those without
 * an address rely on the page that is already open.
 */
import type { Page } from '@playwright/test';
import { FramePage } from '../pages/frame.page.ts';
import { checkScreens, instead } from '../support/screens.ts';

const openSideMenu = (page: Page) => new FramePage(page).openSideMenu();

checkScreens('the frame', [
  { name: 'home', at: '/app/home' },
  {
    name: 'searches',
    shows: 'Popular searches',
    only: 'desk',
    open: (page) => new FramePage(page).searchBox().click(),
  },
  {
    name: 'an empty clipboard',
    shows: 'HOW TO: CREATE A SESSION',
    only: 'desk',
    open: instead((page) => new FramePage(page).pressClipboard()),
  },
  { name: 'the round menu', at: '/app/plans', menu: true },
  {
    name: 'the menu of all that can be made',
    // Without exact, the name would also fit longer labels that contain "Create".
    open: (page) => page.getByRole('button', { name: 'Create', exact: true }).click(),
    shows: 'Insert YouTube',
  },
  { name: 'the side menu', at: '/app/home', open: openSideMenu },
  {
    name: 'notifications',
    shows: 'Mark all as read',
    open: (page) => page.getByRole('button', { name: /^Notifications/ }).click(),
  },
  {
    name: 'the clipboard, which opens by itself',
    at: '/app/home',
    user: 'colleague@kestrova.test',
    // Nothing is pressed here; the step just waits until the menu has opened by itself.
    open: (page) => page.locator('app-right-menu .open').waitFor(),
  },
]);
