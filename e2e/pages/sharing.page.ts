import type { Locator, Page } from '@playwright/test';

/** A coach's own plan: the dialogs that hand it on, and what is said about it. */
export class SharingPage {
  readonly bubbles: Locator;
  readonly comments: Locator;
  private readonly page: Page;

  constructor(page: Page) {
    this.page = page;
    this.bubbles = page.locator('app-shared-comments .bubble:not(.add)');
    this.comments = page.locator('app-shared-chat .comment');
  }

  press(name: string): Promise<void> {
    return this.page.getByRole('button', { name, exact: true }).last().click();
  }

  async open(title: string): Promise<void> {
    const cards = this.page.locator('app-folders-home:not(.under) app-folder-card .card');
    await cards.filter({ hasText: title }).first().click();
  }

  async view(): Promise<void> {
    await this.press('VIEW');
  }

  /** Publishes the open plan and returns its link. */
  async publish(passCode: string): Promise<string> {
    await this.press('Plan menu');
    await this.press('Share Plan');
    await this.page.getByText('Share Web Link').click();
    await this.page.getByText('Add passcode').click();
    await this.page.getByPlaceholder('Enter Password').fill(passCode);
    await this.press('GET LINK');
    const link = await this.page.getByLabel('Link', { exact: true }).inputValue();
    await this.press('FINISH');
    return link;
  }

  async mail(people: string[], message: string): Promise<void> {
    await this.press('Plan menu');
    await this.press('Share Plan');
    await this.page.getByText('Send via Email').click();
    for (const address of people) {
      await this.page.getByPlaceholder('Enter Name or Email').fill(address);
      await this.press('Add');
    }
    await this.page.getByPlaceholder('Message/notes').fill(message);
    await this.press('SHARE');
  }

  async unlock(passCode: string): Promise<void> {
    await this.page.getByPlaceholder('Enter Password').fill(passCode);
    await this.press('Open');
  }

  async say(text: string): Promise<void> {
    await this.page.getByPlaceholder('Write a comment...').fill(text);
    await this.press('Send the comment');
  }
}
