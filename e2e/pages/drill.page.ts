import type { Locator, Page } from '@playwright/test';
import { newest } from '../support/newest.ts';
import type { OpenApp, OpenOptions } from '../support/test.ts';

/** The drill that most tests open. */
export const FIRST_DRILL =
  '/app/drills/Hockey/passing-and-receiving/give-and-go-into-the-circle-H21001.jsp';

/** One drill's page, with the menus and dialogs that open from it. */
export class DrillPage {
  readonly page: Page;

  constructor(page: Page) {
    this.page = page;
  }

  static async open(
    openApp: OpenApp,
    options?: OpenOptions,
    address = FIRST_DRILL,
  ): Promise<DrillPage> {
    const drill = new DrillPage(await openApp(address, options));
    await drill.menuButton().waitFor();
    return drill;
  }

  button(name: string): Locator {
    return this.page.getByRole('button', { name, exact: true });
  }

  menuButton(): Locator {
    return this.page.getByRole('button', { name: 'Use this drill' });
  }

  /** Opens the menu and chooses an entry. */
  async use(entry: string): Promise<void> {
    await this.menuButton().click();
    await this.menuEntry(entry).click();
  }

  menuEntry(name: string): Locator {
    return newest(this.page, 'app-interaction-modal').getByRole('button', { name, exact: true });
  }

  /** The texts of the open menu. */
  menuTexts(): Promise<string> {
    return newest(this.page, 'app-interaction-modal').innerText();
  }

  /** The comment with this text, and its replies. */
  comment(text: string): Locator {
    return this.page.locator('app-drills-comments article', { hasText: text });
  }

  async writeComment(text: string): Promise<void> {
    // Content that still loads above the field could move the button away during the press.
    await this.page.getByRole('heading', { name: 'Ask A Question' }).waitFor();
    for (const section of ['#usedWith', '#comments'])
      await this.page.locator(`${section} [aria-busy="true"]`).waitFor({ state: 'detached' });
    await this.page.getByPlaceholder('Write a comment...').fill(text);
    await this.button('Send the comment').click();
  }

  async reply(to: string, text: string): Promise<void> {
    await this.comment(to).getByRole('button', { name: 'Reply' }).click();
    await this.page.getByPlaceholder('Write a reply...').fill(text);
    await this.button('Send the reply').click();
  }

  /** Chooses an entry in a comment's menu. */
  async commentOption(comment: string, name: RegExp): Promise<void> {
    await this.comment(comment)
      .getByRole('button', { name: /^Options/ })
      .click();
    await newest(this.page, 'app-drill-commment-options').getByRole('button', { name }).click();
  }
}
