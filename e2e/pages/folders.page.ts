import type { Locator, Page } from '@playwright/test';
import { newest } from '../support/newest.ts';

/** The folder in view, with its menus and dialogs. */
export class FoldersPage {
  readonly page: Page;
  readonly shown: Locator;
  readonly cards: Locator;
  readonly heading: Locator;

  constructor(page: Page) {
    this.page = page;
    this.shown = page.locator('app-folders-home:not(.under)');
    this.cards = this.shown.locator('app-folder-card .card');
    this.heading = this.shown.getByRole('heading', { level: 1 });
  }

  card(name: string): Locator {
    return this.cards.filter({ hasText: name }).first();
  }

  button(name: string): Locator {
    return this.shown.getByRole('button', { name, exact: true });
  }

  inDialog(name: string): Locator {
    return this.page
      .locator('ion-modal, ion-popover, ion-alert')
      .getByRole('button', { name })
      .last();
  }

  async openNewFolder(): Promise<void> {
    await this.button('Add to this folder').click();
    await this.shown.getByRole('button', { name: /NEW\s*FOLDER/ }).click();
  }

  async addFolder(name: string): Promise<void> {
    await this.openNewFolder();
    await this.page.getByLabel('FOLDER NAME').fill(name);
    await this.inDialog('CREATE').click();
  }

  /** Opens the menu of a card and chooses an entry. */
  async use(card: string, entry: string): Promise<void> {
    const menu = this.shown.getByRole('button', { name: `More for ${card}` });
    // When an item opens beside the list, the rows get fewer cards, and this button belongs to
    // another one. So find it again once it stays in place, as people do.
    await menu.click({ trial: true });
    await menu.click();
    await this.inDialog(entry).click();
  }

  async moveInto(card: string, folder: string): Promise<void> {
    await this.use(card, 'Move');
    await this.page.locator('app-options-modal').waitFor({ state: 'detached' });
    await this.inDialog(folder).click();
    await newest(this.page, 'app-move-folder').getByText('MOVE HERE').click();
  }

  /** Changes a colleague's level of access to the folder in view. */
  async share(colleague: string, level: string): Promise<void> {
    await this.button('Share folder').click();
    const dialog = this.page.locator('app-share-modal');
    await dialog.locator('.person', { hasText: colleague }).locator('ion-select').click();
    await this.page.getByRole('radio', { name: level }).click();
    const saved = this.page.waitForResponse(/ShareFolder\.do/);
    await this.inDialog('Okay').click();
    await saved;
    await dialog.getByRole('button', { name: 'Close' }).click();
    await dialog.waitFor({ state: 'detached' });
  }

  /** Returns which of "Move" and "Delete" the menu of a card offers. */
  async allowedActions(card: string): Promise<string[]> {
    await this.shown.getByRole('button', { name: `More for ${card}` }).click();
    const menu = this.page.locator('app-options-modal');
    // The menu has no text until it is rendered.
    await menu
      .getByText(/Move|somebody else/)
      .first()
      .waitFor();
    const entries = (await menu.innerText())
      .split('\n')
      .filter((line) => /^\s*(Move|Delete)/.test(line));
    await this.closeMenu();
    return entries.map((entry) => entry.trim());
  }

  /**
   * Taps outside the menu, because Escape could close a toast instead. For a moment after it has
   * opened, a menu ignores taps beside it, so this taps until the menu is closed.
   */
  async closeMenu(): Promise<void> {
    const menu = this.page.locator('.options-popover');
    const [point, timeout] = [{ x: 5, y: 300 }, 1000];
    while (await menu.count()) {
      const tap = menu.locator('ion-backdrop').click({ position: point, timeout });
      await tap.catch(() => undefined);
      await menu.waitFor({ state: 'detached', timeout }).catch(() => undefined);
    }
  }

  async setting(entry: string): Promise<void> {
    await this.button('Folder settings').click();
    await this.inDialog(entry).click();
  }
}
