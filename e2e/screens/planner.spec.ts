/*
 * Follows a plan from reading to editing, closing and taking it up again. SharingPage opens the
 * saved plan, and PlannerPage begins and edits a new one. Phones and wide windows take different
 * ways to the same screen, and the later entries need the Tuesday plan that the earlier ones leave
 * behind.
 */
import type { Page } from '@playwright/test';
import { FramePage } from '../pages/frame.page.ts';
import { PlannerPage } from '../pages/planner.page.ts';
import { SharingPage } from '../pages/sharing.page.ts';
import { checkScreens } from '../support/screens.ts';

/**
 * The plan sits in one of two elements, depending on the view, and this finds the menu in either.
 */
const menuOf = (page: Page) =>
  page.locator('lib-planner, app-session-mob').getByRole('button', { name: 'Plan menu' });

/** Opens a plan to read; phones show it picture by picture, wide windows as a page. */
async function read(page: Page): Promise<void> {
  await new SharingPage(page).open('Monday: U12');
  await new SharingPage(page).view();
  await menuOf(page).waitFor();
}

checkScreens('the plan editor', [
  { name: 'a plan to read', at: '/app/folders', open: read },
  { name: 'its menu', shows: 'Print Preview', open: (page) => menuOf(page).click() },
  {
    name: 'a plan to edit',
    at: '/app/folders',
    menu: true,
    open: async (page, isPhone) => {
      // A phone begins a new plan, while a wide window opens the saved one and edits that. Both
      // end where a section can be added.
      if (isPhone) return new PlannerPage(page).begin('Tuesday', 'Simple');
      await read(page);
      await menuOf(page).click();
      await page.getByRole('button', { name: 'Edit Plan' }).click();
    },
    shows: 'Add Section',
  },
  {
    name: 'a new plan that waits',
    at: '/app/home',
    menu: true,
    open: async (page, isPhone) => {
      const planner = new PlannerPage(page);
      // On phones, the plan from the previous screen is still there.
      if (isPhone) return new FramePage(page).pressMenu();
      // A wide window hasn't begun this plan yet, so it is made and closed here to have one
      // waiting.
      await planner.begin('Tuesday', 'Simple');
      await planner.close();
    },
    shows: 'Tuesday',
  },
  {
    name: 'a text of a plan',
    shows: 'Add Section',
    open: async (page) => {
      const planner = new PlannerPage(page);
      // Takes up the plan that the previous entry left waiting.
      await planner.waiting('Tuesday').click();
      await planner.button('Edit Venue').click();
    },
  },
]);
