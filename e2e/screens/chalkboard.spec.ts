/*
 * Shows the drawing editor from the choice of a pitch to the settings of a line. Saved drawings
 * are reached through the folders with SharingPage, and ChalkboardPage then handles the editor's
 * own buttons. The menu and the equipment are opened in the drawing that the entry before them
 * left on the screen.
 */
import type { Page } from '@playwright/test';
import { ChalkboardPage } from '../pages/chalkboard.page.ts';
import { SharingPage } from '../pages/sharing.page.ts';
import { checkScreens, instead } from '../support/screens.ts';

/** Presses buttons of the editor, one after the other. */
const press =
  (...names: string[]) =>
  (page: Page) =>
    new ChalkboardPage(page).press(...names);

/** Opens an existing drawing in the editor. */
async function edit(page: Page): Promise<void> {
  await new SharingPage(page).open('Autosave 12');
  await new ChalkboardPage(page).edit();
}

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
      // The name is fixed only at its start, so a longer label also fits.
      await page.getByRole('button', { name: /^Chalkboard/ }).click();
      await page.getByLabel('Sketch Name').waitFor();
    },
  },
  {
    name: 'a drawing',
    at: '/app/folders',
    open: edit,
  },
  { name: 'its menu', shows: 'Export/Print Mask', open: press('Menu') },
  { name: 'equipment', shows: 'Select option', open: instead(press('Equipment', 'Arrow Players')) },
  {
    name: 'the settings of a line',
    at: '/app/folders',
    open: async (page) => {
      await edit(page);
      // press only builds the step, so the page is handed over in a second call.
      await press('Lines/Shapes', 'Straight Lines', 'Straight Line')(page);
    },
  },
]);
