import type { Locator, Page } from '@playwright/test';

/** The forum or the help centre, with the question that is open. */
export class AnswersPage {
  readonly cards: Locator;
  readonly search: Locator;
  /** The slide in view. */
  readonly thread: Locator;
  readonly heading: Locator;
  readonly answers: Locator;
  readonly home: Locator;

  constructor(page: Page) {
    this.home = page.locator('app-answers-home:visible');
    this.cards = this.home.locator('app-answer-card');
    this.search = this.home.getByPlaceholder('Search Answers');
    this.thread = page.locator('app-answers:not([inert])');
    this.heading = this.thread.locator('app-thread-question h2');
    this.answers = this.thread.locator('ol app-thread-answer');
  }

  /** Opens a question from a row of cards or from the list in view. */
  async open(title: string | RegExp): Promise<void> {
    await this.home.getByRole('button', { name: title }).first().click();
  }

  row(heading: string): Locator {
    return this.home.locator('app-result-section', { hasText: heading });
  }

  async viewAll(heading: string): Promise<void> {
    await this.home.getByRole('button', { name: `View All: ${heading}` }).click();
  }

  answerBy(name: string): Locator {
    return this.answers.filter({ has: this.thread.page().locator('header', { hasText: name }) });
  }
}
