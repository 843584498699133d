import type { Locator, Page } from '@playwright/test';

/** The user's favourites and rated items, and the open one beside or over them. */
export class FavouritesPage {
  readonly page: Page;
  readonly viewer: Locator;
  readonly shown: Locator;
  private readonly list: Locator;

  constructor(page: Page) {
    this.page = page;
    this.list = page.locator('app-favourites');
    this.viewer = page.locator('app-virtual-content-swiper');
    this.shown = this.viewer.locator('.slide.active');
  }

  /** The section named "Favourites" or "Rated". */
  part(name: string): Locator {
    return this.list.getByRole('region', { name, exact: true });
  }

  /** A button in the filter row of a section, found by its text without the number. */
  filter(part: string, name: string): Locator {
    return this.part(part).locator('.filters').getByRole('button', { name });
  }

  /** The cards of one row. */
  cards(part: string, row: string): Locator {
    return this.part(part).getByRole('list', { name: row }).locator('button.card');
  }

  /** The cards after "View All". */
  grid(): Locator {
    return this.list.locator('cdk-virtual-scroll-viewport').getByRole('button');
  }

  async scrollGrid(): Promise<void> {
    const grid = this.list.locator('cdk-virtual-scroll-viewport');
    await grid.evaluate((list) => list.scrollTo(0, list.scrollHeight));
  }
}
