/*
 * Shows folders with their menus, settings, filters and sharing, as well as an opened item.
 * FoldersPage finds the cards and buttons, and the helpers wrap it as open steps. Settings,
 * filters and moving have no address and act on the archive folder opened just before them, so
 * that entry must stay in front.
 */
import type { Page } from '@playwright/test';
import { FoldersPage } from '../pages/folders.page.ts';
import { checkScreens, instead } from '../support/screens.ts';

const ARCHIVE = '/app/folders/990004';
const press = (name: string) => instead((page) => new FoldersPage(page).button(name).click());
/**
 * An empty folder would never get past this wait, so the entry for one does without it.
 */
const waitForCards = async (page: Page) => new FoldersPage(page).cards.first().waitFor();

checkScreens('folders', [
  { name: 'home', at: '/app/folders', open: waitForCards },
  {
    name: 'the menu of a plan',
    shows: 'Delete',
    open: (page) => page.getByRole('button', { name: /^More for Monday/ }).click(),
  },
  {
    name: 'a new folder',
    shows: 'Folder name',
    open: async (page) => {
      // press returns a step, which is run here by hand because a second press follows.
      await press('Add to this folder')(page);
      // Accepts the two words with a space, a line break or nothing between them.
      await page.getByRole('button', { name: /NEW\s*FOLDER/ }).click();
    },
  },
  { name: 'an empty folder', at: '/app/folders/12' },
  { name: 'a folder to look at', at: '/app/folders/990101', open: waitForCards },
  { name: 'a folder', at: ARCHIVE, open: waitForCards },
  { name: 'settings', shows: 'Make Public', open: press('Folder settings') },
  { name: 'filters', shows: 'Private Media', open: press('Filters') },
  {
    name: 'moving',
    shows: 'Cancel',
    open: instead((page) => new FoldersPage(page).use('Board 2', 'Move')),
  },
  {
    name: 'an open item',
    at: ARCHIVE,
    open: async (page) => {
      await new FoldersPage(page).card('Board 2').click();
      await page.locator('app-virtual-content-swiper').waitFor();
    },
  },
  { name: 'sharing', at: '/app/folders/990005', open: press('Share folder') },
]);
