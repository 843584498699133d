import type { Page } from '@playwright/test';
import type { OpenApp, OpenOptions } from '../support/test.ts';

/** The coach's personal folder. */
export const HOME = '/app/folders/104101';

/** The page of an item that a user has made, opened from its folder. */
export class SketchPage {
  readonly page: Page;

  constructor(page: Page) {
    this.page = page;
  }

  static async open(openApp: OpenApp, id: number, options?: OpenOptions): Promise<SketchPage> {
    const sketch = new SketchPage(await openApp(`${HOME}/${id}`, options));
    await sketch.shown().waitFor();
    return sketch;
  }

  shown() {
    return this.page.locator('app-virtual-content-swiper .slide.active app-sketch');
  }

  title() {
    return this.shown().getByRole('heading', { level: 2 }).first();
  }

  button(name: string | RegExp) {
    return this.shown().getByRole('button', { name });
  }

  async editTexts(): Promise<void> {
    await this.button(/^\s*Edit\s*$/).click();
  }

  titleField() {
    return this.shown().getByLabel('Title / Subject');
  }

  /** The field of a formatted text. */
  text(name: 'Description' | 'Coaching Points') {
    return this.shown().getByRole('textbox', { name });
  }

  alert() {
    return this.page.getByRole('alertdialog');
  }
}
