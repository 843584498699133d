import type { CDPSession, Page } from '@playwright/test';
import { boxOf } from '../support/box.ts';

/** The viewer in which items open as slides. */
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

  /** The viewer's arrow to the next slide; rows of cards inside a slide have arrows, too. */
  next() {
    return this.page.locator('app-virtual-content-swiper .foot').getByRole('button').last();
  }

  previous() {
    return this.page.locator('app-virtual-content-swiper .foot').getByRole('button').first();
  }

  /** Returns the position, such as "3 / 10". */
  async counter(): Promise<string> {
    return (await this.page.locator('app-virtual-content-swiper .foot span').innerText()).trim();
  }

  /** Swipes quickly over the title, because not every part of a slide can be swiped. */
  async swipe(from: number, to: number, times = 1): Promise<void> {
    this.touch ??= await this.page.context().newCDPSession(this.page);
    const title = await boxOf(this.shown().getByRole('heading').first());
    const y = title.y + title.height / 2;
    // Set the time of each touch, so that a busy machine doesn't make the swipe slow.
    let timestamp = Date.now() / 1000;
    const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', x?: number) =>
      this.touch?.send('Input.dispatchTouchEvent', {
        type,
        touchPoints: x === undefined ? [] : [{ x, y }],
        timestamp: (timestamp += 0.002),
      });
    for (let count = 0; count < times; count++) {
      await send('touchStart', from);
      for (let step = 1; step <= 8; step++)
        await send('touchMove', from + ((to - from) * step) / 8);
      await send('touchEnd');
    }
  }

  /** Starts to record how far (px) the slides jump to the right between two frames. */
  async watchLeaps(): Promise<() => Promise<number[]>> {
    const leaps = await this.page.evaluateHandle(() => {
      const found: number[] = [];
      const track = document.querySelector('app-virtual-content-swiper .track');
      const place = () => track?.getBoundingClientRect().left ?? 0;
      let before = place();
      const look = (): void => {
        const now = place();
        if (now - before > 20) found.push(now - before);
        before = now;
        requestAnimationFrame(look);
      };
      look();
      return found;
    });
    return () => leaps.jsonValue();
  }
}
