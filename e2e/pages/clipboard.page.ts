import type { Page } from 'playwright-core';

/** The clipboard in the panel at the right edge. */
export class ClipboardPage {
  private readonly page: Page;

  constructor(page: Page) {
    this.page = page;
  }

  private panel() {
    return this.page.locator('app-clipboard');
  }

  titles(): Promise<string[]> {
    return this.panel().getByTestId('clipboard-entry').getByRole('heading').allInnerTexts();
  }

  name() {
    return this.panel().getByRole('textbox', { name: 'Title / Subject' });
  }

  async moveDown(title: string): Promise<void> {
    await this.button(`Move ${title} with the arrow keys`).press('ArrowDown');
  }

  /** Once more, wherever the focus is. */
  async moveOn(key: 'ArrowUp' | 'ArrowDown'): Promise<void> {
    await this.page.keyboard.press(key);
  }

  async remove(title: string): Promise<void> {
    await this.button(`Options for ${title}`).click();
    await this.panel()
      .locator('ion-item-sliding', { hasText: title })
      .getByRole('button', { name: 'Remove' })
      .click();
  }

  async close(): Promise<void> {
    await this.button('Close').click();
  }

  async startNew(): Promise<void> {
    await this.button('Save & New Clipboard').click();
    await this.page.getByRole('alertdialog').getByRole('button', { name: 'Yes' }).click();
  }

  private button(name: string) {
    return this.panel().getByRole('button', { name });
  }
}
