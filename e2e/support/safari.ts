import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { writeFile } from 'node:fs/promises';
import type { Readable } from 'node:stream';
import { Builder, error, type WebDriver, type WebElement } from 'selenium-webdriver';
import { ServiceBuilder } from 'selenium-webdriver/safari.js';
import { findSafari } from '../../tools/setup.mjs';
import { test as base } from './test.ts';

export { expect } from './test.ts';

/** Time between two keys of a quick typist; ms. */
const KEY = 90;
const TIMEOUT_MS = 20_000;

/** Finds a button, link or tab by its text or label. */
const named = (name: string): string =>
  `//*[self::button or self::a or self::ion-button][normalize-space()="${name}" or @aria-label="${name}"]`;

/** Runs in the page. Returns the first visible element for a CSS selector or an XPath. */
function firstVisible(selector: string): Element | undefined {
  const found = /^\(?\//.test(selector)
    ? document.evaluate(selector, document, null, XPathResult.ORDERED_NODE_SNAPSHOT_TYPE)
    : document.querySelectorAll(selector);
  const all =
    found instanceof NodeList
      ? [...(found as NodeListOf<Element>)]
      : Array.from({ length: found.snapshotLength }, (_, at) => found.snapshotItem(at) as Element);
  return all.find((one) => one.checkVisibility({ visibilityProperty: true }));
}

/**
 * Runs in the page. Returns the middle of an element on the screen; null if it is missing or if
 * something covers it.
 */
function middleOf(element: Element | undefined): { x: number; y: number } | null {
  if (!element) return null;
  element.scrollIntoView({ block: 'nearest' });
  const { left, top, width, height } = element.getBoundingClientRect();
  const [x, y] = [Math.round(left + width / 2), Math.round(top + height / 2)];
  return element.contains(document.elementFromPoint(x, y)) ? { x, y } : null;
}

/** Runs in the page. */
function colouredPart(picture: HTMLImageElement): number {
  const size = 100;
  const canvas = Object.assign(document.createElement('canvas'), { width: size, height: size });
  const context = canvas.getContext('2d')!;
  context.drawImage(picture, 0, 0, size, size);
  const { data } = context.getImageData(0, 0, size, size);
  let coloured = 0;
  for (let at = 0; at < data.length; at += 4) {
    if (Math.abs(data[at] - data[at + 2]) > 60) coloured++;
  }
  return coloured / size ** 2;
}

/** Runs in the page. Tells whether the app's database accepts changes. */
function tryToStore(done: (isStored: boolean) => void): void {
  const opening = indexedDB.open('kestrova');
  opening.onsuccess = () => {
    const items = opening.result.transaction('items', 'readwrite').objectStore('items');
    items.put(1, 'test').onsuccess = () => done(true);
  };
  setTimeout(() => done(false), 2000);
}

/** A window of Safari, or of a browser with the same engine. */
export class Safari {
  private readonly driver: WebDriver;
  private readonly origin: string;

  constructor(driver: WebDriver, origin: string) {
    this.driver = driver;
    this.origin = origin;
  }

  async open(path: string): Promise<void> {
    await this.driver.get(this.origin + path);
  }

  back = (): Promise<void> => this.driver.navigate().back();

  address = async (): Promise<string> =>
    (await this.driver.getCurrentUrl()).slice(this.origin.length);

  /** Waits until an element is visible; takes a CSS selector or an XPath. */
  async find(selector: string): Promise<WebElement> {
    const search = () => this.search(selector);
    return (await this.driver.wait(search, TIMEOUT_MS, `${selector} is not visible`))!;
  }

  async gone(selector: string): Promise<void> {
    const isGone = async () => !(await this.search(selector));
    await this.driver.wait(isGone, TIMEOUT_MS, `${selector} stays visible`);
  }

  /** Whether the app can store something, which pages that were left may prevent. */
  canStore = (): Promise<boolean> => this.driver.executeAsyncScript(tryToStore);

  private search(selector: string): Promise<WebElement | null> {
    return this.driver.executeScript(firstVisible, selector);
  }

  async textOf(selector: string): Promise<string> {
    return (await this.find(selector)).getText();
  }

  /** Returns which part of a picture is coloured, from 0 to 1. */
  async colourIn(selector: string): Promise<number> {
    return this.driver.executeScript(colouredPart, await this.find(selector));
  }

  /** Presses a button or link with this text or label. */
  async press(name: string): Promise<void> {
    await this.pressAt(named(name));
  }

  async pressAt(selector: string): Promise<void> {
    let spot: ReturnType<typeof middleOf> = null;
    // Find and measure it in one script, because the page may replace it in between.
    const measure = `return (${middleOf})((${firstVisible})(arguments[0]))`;
    const isStill = async () => {
      const last = spot;
      spot = await this.driver.executeScript(measure, selector);
      return spot && spot.x === last?.x && spot.y === last.y;
    };
    await this.driver.wait(isStill, TIMEOUT_MS, `${selector} is covered or moves`);
    await this.driver.actions().move(spot!).click().perform();
  }

  /** Types key after key, wherever the focus is. */
  async type(text: string): Promise<void> {
    const actions = this.driver.actions();
    for (const letter of text) actions.sendKeys(letter).pause(KEY);
    await actions.perform();
  }
}

/** Opens an address in a new browser, where a sample account is signed in. */
type OpenSafari = (path: string, user?: string) => Promise<Safari>;

export const test = base.extend<{ openSafari: OpenSafari }>({
  openSafari: async ({ server, control }, use, info) => {
    const ends: (() => Promise<unknown>)[] = [];
    await use(async (path, user = 'coach@kestrova.test') => {
      const { driver, close } = await startSafari().catch((failure) => {
        const isForbidden =
          process.platform === 'darwin' && failure instanceof error.SessionNotCreatedError;
        info.skip(isForbidden, 'Safari refuses tests until you run "safaridriver --enable" once.');
        throw failure;
      });
      ends.push(async () => {
        const picture = info.outputPath('screen.png');
        if (info.error) await writeFile(picture, await driver.takeScreenshot(), 'base64');
        await close();
      });
      await driver.manage().window().setRect({ x: 0, y: 0, width: 1280, height: 840 });
      await driver.get(`${server.origin}/local/`);
      const order = await control('session', { user, do: 'open' });
      const { kvJSession } = order as { kvJSession: string };
      await driver.manage().addCookie({ name: 'JSESSIONID', value: kvJSession });
      const safari = new Safari(driver, server.origin);
      await safari.open(path);
      return safari;
    });
    for (const end of ends) await end();
  },
});

export async function startSafari(): Promise<{ driver: WebDriver; close: () => Promise<void> }> {
  const isMac = process.platform === 'darwin';
  const screen = isMac ? undefined : await openScreen();
  const service = new ServiceBuilder(findSafari())
    .setEnvironment(new Map(Object.entries({ ...process.env, ...screen?.settings })))
    .build();
  const driver = await new Builder()
    .usingServer(await service.start())
    .withCapabilities({ browserName: isMac ? 'safari' : 'MiniBrowser' })
    .build();
  const close = async () => {
    await driver.quit();
    await service.kill();
    screen?.close();
  };
  return { driver, close };
}

/** Starts a screen in memory. */
async function openScreen(): Promise<{ settings: { DISPLAY: string }; close: () => void }> {
  const options = '-displayfd 3 -nolisten tcp -screen 0 1400x1000x24'.split(' ');
  const screen = spawn('Xvfb', options, { stdio: ['ignore', 'ignore', 'ignore', 'pipe'] });
  const [number] = await once(screen.stdio[3] as Readable, 'data');
  const settings = { DISPLAY: `:${String(number).trim()}` };
  return { settings, close: () => screen.kill() };
}
