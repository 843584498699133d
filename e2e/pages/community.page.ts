import type { Locator, Page } from '@playwright/test';

/** The public drawings of a sport, and the open one beside or over them. */
export class CommunityPage {
  readonly page: Page;
  readonly cards: Locator;
  readonly heading: Locator;
  readonly viewer: Locator;
  /** The card of the drawing that the viewer shows. */
  readonly shownCard: Locator;
  private readonly list: Locator;

  constructor(page: Page) {
    this.page = page;
    this.list = page.locator('app-community-grid cdk-virtual-scroll-viewport');
    this.cards = this.list.locator('.cards button');
    this.heading = page.locator('app-community').getByRole('heading', { level: 1 });
    this.viewer = page.locator('app-virtual-content-swiper');
    this.shownCard = this.cards.and(page.locator('[aria-current]'));
  }

  card(title: string): Locator {
    return this.cards.filter({ hasText: title });
  }

  category(name: string): Locator {
    return this.page.locator('app-community').getByRole('button', { name, exact: true });
  }

  shown(): Locator {
    return this.viewer.locator('.slide.active');
  }

  /** The viewer's arrow to the next drawing. */
  next(): Locator {
    return this.viewer.locator('.foot').getByRole('button').last();
  }

  scrollPosition(): Promise<number> {
    return this.list.evaluate((list) => Math.round(list.scrollTop));
  }

  /** Scrolls the list, by default to its end. */
  async scroll(by = 1_000_000): Promise<void> {
    await this.list.evaluate((list, px) => list.scrollBy(0, px), by);
  }
}
