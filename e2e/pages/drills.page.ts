import type { Page } from '@playwright/test';

/** The drills tab: categories, a category's drills, and the open drill. */
export class DrillsPage {
  private readonly page: Page;

  constructor(page: Page) {
    this.page = page;
  }

  category(name: string) {
    return this.categories().getByRole('link', { name, exact: true });
  }

  categories() {
    return this.page.getByRole('navigation', { name: 'Categories' });
  }

  /** A row of the open category's list. */
  drill(title: string) {
    return this.page.locator('app-category-page').getByRole('link', { name: title });
  }

  /** Returns the title of the row that is marked as open; empty if there is none. */
  async marked(): Promise<string> {
    const row = this.page.locator('app-category-page [aria-current=page] b');
    return (await row.count()) ? row.innerText() : '';
  }

  /** The title of the drill in the viewer. */
  openDrill() {
    return this.page.locator('app-drill-from-list .active').getByRole('heading').first();
  }

  heading(name: string | RegExp) {
    return this.page.getByRole('heading', { name });
  }

  button(name: string) {
    return this.page.getByRole('button', { name, exact: true });
  }

  recent() {
    return this.page.getByRole('list', { name: 'Recently Viewed Drills' }).getByRole('link');
  }

  /** Returns the path of the address, without the folder of the deployment. */
  path(): string {
    return new URL(this.page.url()).pathname.replace(/^\/kv/, '');
  }
}
