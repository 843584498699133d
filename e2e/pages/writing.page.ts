/*
 * Writes and answers in the forum through its controls. A new question has its own form, while
 * answers, comments and menu buttons are looked up in the thread that isn't inert. An opened menu
 * is looked up in the whole page, through `newest`.
 */
import type { Locator, Page } from '@playwright/test';
import { newest } from '../support/newest.ts';

/** Writing in the forum, with the menus of questions, answers and comments. */
export class WritingPage {
  readonly page: Page;
  /** The slide in view. */
  readonly thread: Locator;
  readonly ask: Locator;
  readonly editor: Locator;
  readonly answerText: Locator;

  constructor(page: Page) {
    this.page = page;
    this.thread = page.locator('app-answers:not([inert])');
    this.ask = page.locator('app-ask-question');
    this.editor = this.thread.locator('app-add-answer');
    this.answerText = this.editor.getByRole('textbox', { name: 'Your answer' });
  }

  async writeQuestion(title: string, question: string): Promise<void> {
    await this.ask.getByRole('textbox', { name: 'Heading' }).fill(title);
    // Without `exact`, each text box with "question" in its name would match.
    await this.ask.getByRole('textbox', { name: 'Question', exact: true }).fill(question);
  }

  async attachFrom(source: 'Browse' | 'Upload' | 'Folders'): Promise<void> {
    // `|` splits the whole pattern, so each half needs its own `^`.
    await this.page.getByRole('button', { name: /^Add an attachment|^Add Attachment/ }).click();
    const menu = newest(this.page, 'app-answer-attachment-modal');
    await menu.getByRole('button', { name: source }).click();
  }

  async reply(): Promise<void> {
    await this.thread.locator('button.reply').click();
  }

  async post(): Promise<void> {
    await this.editor.getByRole('button', { name: 'Post the answer' }).click();
  }

  message(text: string): Locator {
    // Matches a part of the text in upper or lower case, so short texts can find several messages.
    return this.thread.locator('ol app-thread-answer', { hasText: text });
  }

  async comment(message: string, text: string): Promise<void> {
    // If several messages contain the text, this takes the last box among them.
    const box = this.message(message).locator('app-add-comment').last();
    await box.getByRole('textbox', { name: 'Your comment' }).fill(text);
    await box.getByRole('button', { name: 'Post the comment' }).click();
  }

  /** Opens a menu by the name of its button, and chooses an entry. */
  async choose(of: string | RegExp, entry: string | RegExp): Promise<void> {
    await this.thread.getByRole('button', { name: of }).first().click();
    await newest(this.page, 'app-answers-options').getByRole('button', { name: entry }).click();
  }
}
