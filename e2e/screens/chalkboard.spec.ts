import type { Page } from '@playwright/test';
import { ChalkboardPage } from '../pages/chalkboard.page.ts';
import { SharingPage } from '../pages/sharing.page.ts';
import { checkScreens } from '../support/screens.ts';

/** Opens a drawing that is there already, and presses buttons of its editor, one after the other. */
const edit =
  (...names: string[]) =>
  async (page: Page) => {
    await new SharingPage(page).open('Autosave 12');
    const board = new ChalkboardPage(page);
    await board.edit();
    await board.press(...names);
  };

checkScreens('the chalkboard', [
  {
    name: 'pitches for a new drawing',
    at: '/app/home',
    menu: true,
    open: async (page) => {
      await page
        .getByRole('button', { name: /create/i })
        .first()
        .click();
      await page.getByRole('button', { name: /^Chalkboard/ }).click();
      await page.getByLabel('Sketch Name').waitFor();
    },
  },
  { name: 'a drawing', at: '/app/folders', open: edit() },
  { name: 'its menu', at: '/app/folders', open: edit('Menu') },
  { name: 'equipment', at: '/app/folders', open: edit('Equipment', 'Arrow Players') },
  {
    name: 'the settings of a line',
    at: '/app/folders',
    open: edit('Lines/Shapes', 'Straight Lines', 'Straight Line'),
  },
]);
