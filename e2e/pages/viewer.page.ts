import type { CDPSession, ElementHandle, Page } from 'playwright-core';

/** The content viewer with its slides, and the player on the shown one. */
export class ViewerPage {
  private readonly page: Page;
  private touch: CDPSession | undefined;

  constructor(page: Page) {
    this.page = page;
  }

  shown() {
    return this.page.locator('app-virtual-content-swiper .slide.active');
  }

  player() {
    return this.shown().locator('app-display-practice').first();
  }

  /** "3 / 10" */
  async counter(): Promise<string> {
    return (await this.page.locator('app-virtual-content-swiper .foot span').innerText()).trim();
  }

  slides() {
    return this.page.locator('app-virtual-content-swiper .slide');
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

  /** Presses play, whatever it looks like. */
  async play(): Promise<void> {
    await this.player().getByRole('button', { name: /^Play/ }).click();
  }

  film() {
    return this.player().locator('video');
  }

  /** Waits until pictures follow each other. */
  async filmRuns(): Promise<void> {
    const film = await this.film().elementHandle();
    await this.page.waitForFunction(
      (video) => video && !video.paused && video.currentTime > 0,
      film as ElementHandle<HTMLVideoElement> | null,
    );
  }

  /** The path of the file that plays. */
  filmSource(): Promise<string> {
    return this.film().evaluate((video: HTMLVideoElement) => new URL(video.currentSrc).pathname);
  }
}
