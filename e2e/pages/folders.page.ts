import type { Locator, Page } from '@playwright/test';

/** The folder in front, with its menus and dialogs. */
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

  async addFolder(name: string): Promise<void> {
    await this.button('Add to this folder').click();
    await this.shown.getByRole('button', { name: /NEW\s*FOLDER/ }).click();
    await this.page.getByLabel('FOLDER NAME').fill(name);
    await this.inDialog('CREATE').click();
  }

  /** Opens the menu of a card and chooses in it. */
  async use(card: string, entry: string): Promise<void> {
    await this.shown.getByRole('button', { name: `More for ${card}` }).click();
    await this.inDialog(entry).click();
  }

  async moveInto(card: string, folder: string): Promise<void> {
    await this.use(card, 'Move');
    await this.inDialog(folder).click();
    await this.page.locator('app-move-folder').last().getByText('MOVE HERE').click();
  }

  async setting(entry: string): Promise<void> {
    await this.button('Folder settings').click();
    await this.inDialog(entry).click();
  }
}
