import type { Locator, Page } from '@playwright/test';
import { boxOf } from '../support/box.ts';

type Spot = [x: number, y: number];

/** The clipboard in the panel at the right edge. */
export class ClipboardPage {
  private readonly page: Page;

  constructor(page: Page) {
    this.page = page;
  }

  private panel() {
    return this.page.locator('app-clipboard');
  }

  get titles(): Locator {
    return this.panel().getByTestId('clipboard-entry').getByRole('heading');
  }

  name() {
    return this.panel().getByRole('textbox', { name: 'Title / Subject' });
  }

  async moveDown(title: string): Promise<void> {
    await this.button(`Move ${title}`).press('ArrowDown');
  }

  /** Moves the same entry again, without looking for its handle. */
  async moveOn(key: 'ArrowUp' | 'ArrowDown'): Promise<void> {
    await this.page.keyboard.press(key);
  }

  /** Drags an entry by its handle to the place of another one, with the mouse or a finger. */
  async drag(title: string, to: string, by: 'mouse' | 'finger'): Promise<void> {
    await this.dragFrom(await this.handleOf(title), await this.handleOf(to), by);
  }

  /** Drags from one place in the window to another, and back again if `isGivenUp`; px. */
  async dragFrom(from: Spot, to: Spot, by: 'mouse' | 'finger', isGivenUp = false): Promise<void> {
    const there = Array.from({ length: 10 }, (_, step) => {
      const part = (step + 1) / 10;
      return [from[0] + (to[0] - from[0]) * part, from[1] + (to[1] - from[1]) * part] as const;
    });
    const steps = isGivenUp ? [...there, ...[...there].reverse()] : there;
    const { mouse } = this.page;
    if (by === 'mouse') {
      await mouse.move(...from);
      await mouse.down();
      for (const point of steps) await mouse.move(...point);
      return mouse.up();
    }
    const device = await this.page.context().newCDPSession(this.page);
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', point?: readonly number[]) =>
      device.send('Input.dispatchTouchEvent', {
        type,
        touchPoints: point ? [{ x: point[0], y: point[1] }] : [],
      });
    await touch('touchStart', from);
    for (const point of steps) await touch('touchMove', point);
    await touch('touchEnd');
  }

  /** Taps an entry's handle without moving the entry, and closes the buttons that open. */
  async tapHandle(title: string): Promise<void> {
    await this.button(`Move ${title}`).click();
    await this.page.getByRole('dialog').getByRole('button', { name: 'Done' }).click();
  }

  private async handleOf(title: string): Promise<Spot> {
    const { x, y, width, height } = await boxOf(this.button(`Move ${title}`));
    return [x + width / 2, y + height / 2];
  }

  async openOptions(title: string): Promise<void> {
    await this.button(`Options for ${title}`).click();
  }

  removeButton(title: string) {
    return this.panel()
      .locator('ion-item-sliding', { hasText: title })
      .getByRole('button', { name: 'Remove' });
  }

  async remove(title: string): Promise<void> {
    await this.openOptions(title);
    await this.removeButton(title).click();
  }

  savingSign() {
    return this.panel().getByLabel('Saving');
  }

  async close(): Promise<void> {
    await this.button('Close').click();
  }

  async startNew(): Promise<void> {
    await this.button('Clear Clipboard').click();
    await this.page.getByRole('alertdialog').getByRole('button', { name: 'Yes' }).click();
  }

  /** Chooses an action for the whole clipboard. */
  async use(choice: string): Promise<void> {
    await this.button('Print / Share Plan').click();
    await this.page.getByRole('dialog').getByRole('button', { name: choice, exact: true }).click();
  }

  button(name: string) {
    return this.panel().getByRole('button', { name });
  }
}
