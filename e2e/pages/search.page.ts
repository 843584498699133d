import type { Page } from '@playwright/test';

/** The search page, and the ways to open it. */
export class SearchPage {
  private readonly page: Page;

  constructor(page: Page) {
    this.page = page;
  }

  private get list() {
    return this.page.locator('app-search');
  }

  /** Searches from any page, with the search box of wide windows or the search panel of phones. */
  async find(term: string): Promise<void> {
    const field = await this.openBox();
    await field.fill(term);
    await field.press('Enter');
  }

  async openBox() {
    const isPhone = (this.page.viewportSize()?.width ?? 0) < 768;
    const panel = this.page.locator('app-search-modal');
    if (isPhone) {
      await this.page.getByRole('button', { name: 'Search', exact: true }).first().click();
    }
    const place = isPhone ? panel : this.page.locator('app-search-box');
    const field = place.getByRole('searchbox');
    await field.click();
    return field;
  }

  recent(term: string) {
    return this.page.getByRole('button', { name: new RegExp(`^${term} \\(\\d+ results\\)`) });
  }

  /** The line "We found 12 results for your search: passing". */
  get summary() {
    return this.list.getByRole('status');
  }

  /** A group's button in the row above the results. */
  group(name: string) {
    return this.list.getByRole('button', { name: new RegExp(`^${name} \\(`) });
  }

  get headings() {
    return this.list.getByRole('heading', { level: 2 });
  }

  viewAll(heading: string) {
    return this.list.getByRole('button', { name: `View All: ${heading}` });
  }

  card(title: string) {
    return this.list.locator('button', { has: this.page.getByText(title) }).first();
  }

  button(name: string) {
    return this.list.getByRole('button', { name });
  }

  /** The item that is open beside the list. */
  get open() {
    return this.page.locator('.rightSideNav app-virtual-content-swiper');
  }

  /** Returns how far the results are scrolled (px). */
  scrolled(): Promise<number> {
    return this.list.locator('.results').evaluate(({ scrollTop }) => scrollTop);
  }
}
