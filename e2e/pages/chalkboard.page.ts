import type { CDPSession, Locator, Page } from '@playwright/test';
import { boxOf } from '../support/box.ts';

type Point = readonly [x: number, y: number];
type TouchEnding = 'touchEnd' | 'touchCancel';

/** The drawing editor, used with a finger on phones and with the mouse on wide windows. */
export class ChalkboardPage {
  readonly title: Locator;
  private readonly page: Page;
  private readonly editor: Locator;
  private readonly hasTouch: boolean;
  private fingers: CDPSession | undefined;

  constructor(page: Page) {
    this.page = page;
    this.editor = page.locator('lib-chalk-board');
    this.title = this.editor.locator('h1');
    this.hasTouch = (page.viewportSize()?.width ?? 0) < 768;
  }

  /** Starts a new drawing from the Create menu. */
  async begin(name: string, template: string): Promise<void> {
    await this.page
      .getByRole('button', { name: /create/i })
      .first()
      .click();
    await this.page.getByRole('button', { name: /^Chalkboard/ }).click();
    await this.page.getByLabel('Sketch Name').fill(name);
    await this.page.getByRole('button', { name: template, exact: true }).click();
  }

  async ready(): Promise<void> {
    await this.editor.locator('.sheet:not(.loading)').waitFor();
  }

  /** Presses buttons of the editor one after the other. */
  async press(...names: string[]): Promise<void> {
    for (const name of names) {
      const button = this.editor.getByRole('button', { name, exact: true }).first();
      await (this.hasTouch ? button.tap() : button.click());
    }
  }

  /**
   * Draws from one point of the sheet to another, or taps if there is only one. Phones can take the
   * finger away instead of waiting until it is lifted.
   */
  async draw(from: Point, to: Point = from, end: TouchEnding = 'touchEnd'): Promise<void> {
    const box = await boxOf(this.page.locator('canvas.upper-canvas'));
    const steps = to === from ? 0 : 6;
    const points = Array.from({ length: steps + 1 }, (_, step) => ({
      x: box.x + from[0] + ((to[0] - from[0]) * step) / (steps || 1),
      y: box.y + from[1] + ((to[1] - from[1]) * step) / (steps || 1),
    }));
    if (this.hasTouch) await this.touch(points, end);
    else await this.drag(points);
  }

  /** Deselects everything by a tap in the corner. */
  async letGo(): Promise<void> {
    await this.draw([8, 8]);
  }

  private async drag([first, ...others]: { x: number; y: number }[]): Promise<void> {
    await this.page.mouse.move(first.x, first.y);
    await this.page.mouse.down();
    for (const { x, y } of others) await this.page.mouse.move(x, y);
    await this.page.mouse.up();
  }

  private async touch([first, ...others]: { x: number; y: number }[], end: TouchEnding) {
    this.fingers ??= await this.page.context().newCDPSession(this.page);
    const send = (type: 'touchStart' | 'touchMove' | TouchEnding, ...touchPoints: object[]) =>
      this.fingers?.send('Input.dispatchTouchEvent', { type, touchPoints: touchPoints as never });
    await send('touchStart', first);
    for (const point of others) await send('touchMove', point);
    await send(end);
  }

  /** Draws with a pen, while the side of the hand touches the sheet before, during and after that. */
  async drawByPen(from: Point, to: Point, palm: Point): Promise<void> {
    const { x, y } = await boxOf(this.page.locator('canvas.upper-canvas'));
    const device = (this.fingers ??= await this.page.context().newCDPSession(this.page));
    const rest = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...shifts: number[]) => {
      const points = shifts.map((by, id) => ({ id, x: x + palm[0] + by, y: y + palm[1] + by }));
      return device.send('Input.dispatchTouchEvent', { type, touchPoints: points });
    };
    const pen = (type: 'mousePressed' | 'mouseMoved' | 'mouseReleased', [left, top]: Point) => {
      const options = { pointerType: 'pen', button: 'left', buttons: 1, clickCount: 1 } as const;
      return device.send('Input.dispatchMouseEvent', { type, x: x + left, y: y + top, ...options });
    };
    await rest('touchStart', 0);
    await rest('touchMove', 4);
    await pen('mousePressed', from);
    await rest('touchStart', 4, 30);
    for (const part of [0.25, 0.5, 0.75, 1]) {
      await pen('mouseMoved', [
        from[0] + (to[0] - from[0]) * part,
        from[1] + (to[1] - from[1]) * part,
      ]);
      await rest('touchMove', 4 + part, 30 + part);
    }
    await pen('mouseReleased', to);
    await rest('touchEnd');
  }

  /**
   * Returns a function that empties all canvases made from now on, as phones do while the page is
   * hidden, and then shows the page again.
   */
  async findCanvases(): Promise<() => Promise<void>> {
    const made = await this.page.evaluateHandle(() => {
      const canvases: HTMLCanvasElement[] = [];
      const create = document.createElement.bind(document);
      document.createElement = (name: string) => {
        const element = create(name);
        if (element instanceof HTMLCanvasElement) canvases.push(element);
        return element;
      };
      return canvases;
    });
    return () =>
      made.evaluate((canvases) => {
        for (const canvas of canvases) {
          const context = canvas.getContext('2d');
          context?.save();
          context?.resetTransform();
          context?.clearRect(0, 0, canvas.width, canvas.height);
          context?.restore();
        }
        document.dispatchEvent(new Event('visibilitychange'));
      });
  }

  /** Returns an image of the sheet, without the selection's handles. */
  picture(): Promise<string> {
    return this.page
      .locator('canvas.lower-canvas')
      .evaluate((canvas) => (canvas as HTMLCanvasElement).toDataURL());
  }

  /** Returns the colours in a small square around a point of the sheet. */
  coloursAround([x, y]: Point): Promise<string> {
    return this.page.locator('canvas.lower-canvas').evaluate(
      (canvas: HTMLCanvasElement, [left, top]) => {
        const sharpness = canvas.width / canvas.clientWidth;
        const square = [left - 10, top - 10, 20, 20].map((length) => length * sharpness);
        const pixels = canvas.getContext('2d')?.getImageData(...(square as [0, 0, 0, 0])).data;
        return [...new Set(new Uint32Array(pixels?.buffer ?? new ArrayBuffer()))].sort().join();
      },
      [x, y],
    );
  }

  /** The open dialog with a question or message. An earlier one may still be fading out below it. */
  question(): Locator {
    return this.page.getByRole('alertdialog').last();
  }

  async leave(answer?: string): Promise<void> {
    await this.press('Menu');
    await this.page.getByRole('button', { name: /^(Save\/)?Exit$/ }).click();
    if (answer) await this.page.getByRole('button', { name: answer }).click();
  }

  /** Opens the drawing in view in the editor. */
  async edit(): Promise<void> {
    const shown = this.page.locator('app-virtual-content-swiper .slide.active');
    await shown.getByRole('button', { name: 'Edit Sketch' }).click();
    await this.ready();
  }
}
