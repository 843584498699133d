import type { Locator, Page } from '@playwright/test';

/** The library of published plans, and the page of the plan that is open. */
export class PlansPage {
  readonly titles: Locator;
  readonly search: Locator;
  /** The slide in view. */
  readonly plan: Locator;
  readonly heading: Locator;
  readonly comments: Locator;
  private readonly page: Page;

  constructor(page: Page) {
    this.page = page;
    this.titles = page.locator('app-session-home .tiles h3');
    this.search = page.getByPlaceholder('Search Plans');
    this.plan = page.locator('app-session-summary:not([inert])');
    this.heading = this.plan.locator('h1');
    this.comments = this.plan.locator('app-session-comments article');
  }

  async open(title: string): Promise<void> {
    await this.page.locator('app-session-home a', { hasText: title }).click();
  }

  button(name: string): Locator {
    return this.plan.getByRole('button', { name, exact: true });
  }
}
