import type { Locator, Page } from '@playwright/test';

/** The chat with a sport's assistant. */
export class AssistantPage {
  readonly page: Page;
  readonly chat: Locator;
  readonly questions: Locator;
  readonly replies: Locator;
  readonly box: Locator;
  /** The latest reply, as it is read out once it is complete. */
  readonly lastReply: Locator;

  constructor(page: Page) {
    this.page = page;
    this.chat = page.locator('app-bot');
    this.questions = this.chat.locator('.bubble.user');
    this.replies = this.chat.locator('.bubble.assistant');
    this.lastReply = this.replies.last();
    this.box = this.chat.getByRole('textbox');
  }

  /**
   * Opens the chat from the top bar of wide windows or from the phone's round menu, which is open
   * after a start.
   */
  async open(): Promise<void> {
    await this.page.locator('.assistantButton').locator('visible=true').click();
    await this.chat.waitFor();
  }

  async ask(question: string): Promise<void> {
    await this.box.fill(question);
    await this.send();
  }

  async send(): Promise<void> {
    await this.chat.getByRole('button', { name: 'Send' }).click();
  }

  async close(): Promise<void> {
    await this.chat.getByRole('button', { name: 'Close' }).click();
    await this.chat.waitFor({ state: 'detached' });
  }

  /** The cards below a message. */
  cardsOf(message: Locator): Locator {
    return message.locator('.cards button');
  }
}
