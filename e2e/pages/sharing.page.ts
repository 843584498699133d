import { expect, type Locator, type Page } from '@playwright/test';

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

  /** As long as a finger does: what has just opened may still move under it. */
  press(name: string): Promise<void> {
    return this.page.getByRole('button', { name, exact: true }).last().click({ delay: 100 });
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
    const link = this.page.getByLabel('Link', { exact: true });
    // It is read out there.
    await expect(link).toBeFocused();
    const address = await link.inputValue();
    await this.press('FINISH');
    return address;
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
