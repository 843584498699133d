import type { CDPSession, Page } from 'playwright-core';

/** The content viewer with its slides. */
export class ViewerPage {
  private readonly page: Page;
  private touch: CDPSession | undefined;

  constructor(page: Page) {
    this.page = page;
  }

  shown() {
    return this.page.locator('app-virtual-content-swiper .slide.active');
  }

  slides() {
    return this.page.locator('app-virtual-content-swiper .slide');
  }

  /** "3 / 10" */
  async counter(): Promise<string> {
    return (await this.page.locator('app-virtual-content-swiper .foot span').innerText()).trim();
  }

  /** Draws a finger over the title, where a swipe may start, from one place to another. */
  async swipe(from: number, to: number): Promise<void> {
    this.touch ??= await this.page.context().newCDPSession(this.page);
    const title = await this.shown().getByRole('heading').first().boundingBox();
    const y = (title?.y ?? 0) + (title?.height ?? 0) / 2;
    const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', x?: number) =>
      this.touch?.send('Input.dispatchTouchEvent', {
        type,
        touchPoints: x === undefined ? [] : [{ x, y }],
      });
    await send('touchStart', from);
    for (let step = 1; step <= 8; step++) await send('touchMove', from + ((to - from) * step) / 8);
    await send('touchEnd');
  }
}
