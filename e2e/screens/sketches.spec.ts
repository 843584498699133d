/*
 * Shows drawings, videos and animations that people made, and the window for uploading files.
 * Items are opened by their number under a common address, and SketchPage finds their buttons. The
 * menu and the texts belong to the drawing opened first, so these three entries stay together.
 */
import type { Page } from '@playwright/test';
import { HOME, SketchPage } from '../pages/sketch.page.ts';
import { checkScreens, instead } from '../support/screens.ts';

/**
 * Accepts a pattern as well, as Edit needs one that allows spaces around the word but no other
 * text.
 */
const press = (name: string | RegExp) => async (page: Page) => {
  await new SketchPage(page).button(name).click();
};

/** Waits until the column with the item has moved into place. */
const arrive = async (page: Page) => {
  // A trial click waits until the button is visible, at rest and not covered, but doesn't press
  // it. The menu therefore stays shut.
  await new SketchPage(page).button('Use this drill').click({ trial: true });
};

checkScreens('items that people made', [
  { name: 'a drawing', at: `${HOME}/600001`, open: arrive },
  { name: 'its menu', shows: 'Add to Clipboard', open: press('Use this drill') },
  { name: 'its texts in hand', shows: 'Available to public', open: instead(press(/^\s*Edit\s*$/)) },
  { name: 'an upright video', at: `${HOME}/600009`, open: arrive },
  { name: 'an animation', at: `${HOME}/600006`, open: arrive },
  {
    name: 'the upload window',
    at: HOME,
    open: async (page) => {
      await page.getByRole('button', { name: 'Add to this folder' }).click();
      await page.getByRole('button', { name: 'ADD FILE' }).click();
      // The file is made in memory from a few bytes, so the test needs none on the disk.
      await page.getByLabel('Files', { exact: true }).setInputFiles({
        name: 'Week 1.pdf',
        mimeType: 'application/pdf',
        buffer: Buffer.from('notes'),
      });
      // The chosen file is listed as an article, which shows that the window has taken it.
      await page.locator('app-file-selector article').waitFor();
    },
  },
]);
