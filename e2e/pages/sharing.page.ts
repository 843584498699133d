import { expect, type Locator, type Page } from '@playwright/test';

/** A coach's own plan, with the dialogs to share it and its comments. */
export class SharingPage {
  readonly bubbles: Locator;
  readonly comments: Locator;
  private readonly page: Page;

  constructor(page: Page) {
    this.page = page;
    this.bubbles = page.locator('app-shared-comments .bubble:not(.add)');
    this.comments = page.locator('app-shared-chat .comment');
  }

  /**
   * Presses a button for 100 ms, as a finger does, because a new dialog may still move during a
   * press.
   */
  press(name: string): Promise<void> {
    // The items beside the one in view are inert.
    const inUse = this.page.locator(':not([inert] *)');
    const button = this.page.getByRole('button', { name, exact: true }).and(inUse);
    return button.last().click({ delay: 100 });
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
    // With the focus, the link is read out.
    await expect(link).toBeFocused();
    const address = await link.inputValue();
    await this.press('FINISH');
    return address;
  }

  /** Shares the open plan by mail, with `left` still in the field for names. */
  async mail(people: string[], message: string, left = ''): Promise<void> {
    await this.press('Plan menu');
    await this.press('Share Plan');
    await this.page.getByText('Send via Email').click();
    for (const address of people) {
      await this.page.getByPlaceholder('Enter Name or Email').fill(address);
      await this.press('Add');
    }
    await this.page.getByPlaceholder('Enter Name or Email').fill(left);
    await this.page.getByPlaceholder('Message/notes').fill(message);
    await this.press('SHARE');
  }

  async unlock(passCode: string): Promise<void> {
    // After a wrong passcode, the first question may still be closing.
    await this.page.getByPlaceholder('Enter Password').last().fill(passCode);
    await this.press('Open');
  }

  async say(text: string): Promise<void> {
    await this.page.getByPlaceholder('Write a comment...').fill(text);
    await this.press('Send the comment');
  }
}
