import { join } from 'node:path';
import { type Browser, expect, type Page, test as base } from '@playwright/test';
import type { LoggedRequest } from '../../local-server/control.ts';
import { type LocalServer, startLocalServer } from '../../local-server/server.ts';
import { installPhone } from './phone.ts';

export { expect };

export interface OpenOptions {
  /** The account that is signed in; `null` for a visitor. */
  user?: string | null;
  /** Width in px: phones below 768, wide windows from there. */
  width?: number;
  height?: number;
  /** Whether it has a touch screen; otherwise, only phones do. */
  touch?: boolean;
  /** Lets the test control the page's clock with `page.clock`. */
  clock?: boolean;
  /** Runs the app as on a phone, with native plugins; see `phone.ts`. */
  phone?: boolean;
  /** Leaves the phone's round menu open, as it is after a start; otherwise it is closed. */
  menu?: boolean;
  /** Whether the user has asked the device for less motion. */
  reducedMotion?: boolean;
  /** Lets no pressed button take the focus, as in Safari. */
  likeSafari?: boolean;
  /** Removes the functions that the oldest supported browsers lack. */
  likeOldest?: boolean;
}

/** Opens an address of the app with a sample account, in a new browser context. */
export type OpenApp = (path?: string, options?: OpenOptions) => Promise<Page>;

/** Returns the requests that the server has received so far. */
export type Requests = () => Promise<LoggedRequest[]>;

/** What tests can ask for in their first parameter. */
interface Fixtures {
  /** The test's own local server, with fresh sample records. */
  server: LocalServer;
  openApp: OpenApp;
  /** Gives the local server an order, such as to fail an action or to drop a session. */
  control: (order: string, body: object) => Promise<unknown>;
  requests: Requests;
  /**
   * Returns the page errors so far, for tests that cause errors on purpose. Forgets them, but not
   * the uncaught exceptions.
   */
  expectedErrors: () => string[];
  /** Fails a test if its pages send requests to other machines or report unexpected errors. */
  watch: Watch;
}

class Watch {
  readonly outside: string[] = [];
  complaints: string[] = [];
  isFailureExpected = false;

  add(page: Page, origin: string): void {
    page.on('request', (request) => {
      const url = request.url();
      if (!/^(data|blob):/.test(url) && originOf(url) !== origin) this.outside.push(url);
    });
    page.on('pageerror', (error) => this.complaints.push(String(error)));
    page.on('console', (message) => {
      if (message.type() === 'error' && !BROWSER_LINES.test(message.text())) {
        this.complaints.push(message.text());
      }
    });
  }

  check(): void {
    expect(this.outside, 'requests that left the machine').toEqual([]);
    const isUnexpected = (line: string) => !this.isFailureExpected || !FAILED_REQUEST.test(line);
    expect(this.complaints.filter(isUnexpected), 'errors on the page').toEqual([]);
  }
}

/** The assistant runs on the same server, under the IP address instead of "localhost". */
const originOf = (url: string) =>
  new URL(url).origin.replace(/^http:\/\/(127\.0\.0\.1|\[::1\])/, 'http://localhost');

/** The browser's own lines about failed requests, which the app may expect. */
const BROWSER_LINES = /^Failed to load resource/;

/** The app's report of a failed request, in up to three lines. */
const FAILED_REQUEST = /Http failure|Anerroroccurredat|Backendreturnedcode|apigoterror|httpError/;

/**
 * An exception that nothing has caught, as the browser names it or as the app reports it. A part of
 * the app that doesn't load is a failed request.
 */
const CRASH =
  /^(?:kv_\d+_\d+_)?(?:Type|Range|Reference|Runtime|Syntax)?Error(?!:? ?Failed ?to ?fetch)/;

export const test = base.extend<Fixtures>({
  server: async ({}, use) => {
    const app = join(import.meta.dirname, '../../dist/kestrova/browser');
    const server = await startLocalServer({ app });
    await use(server);
    await server.close();
  },

  control: async ({ server }, use) => {
    await use(async (order, body) => {
      const address = `${server.origin}/local/${order}`;
      const reply = await fetch(address, { method: 'POST', body: JSON.stringify(body) });
      const text = await reply.text();
      if (!reply.ok) throw new Error(text);
      return text.startsWith('{') ? JSON.parse(text) : text;
    });
  },

  requests: async ({ server }, use) => {
    await use(async () => (await fetch(`${server.origin}/local/requests`)).json());
  },

  watch: async ({}, use) => {
    const watch = new Watch();
    await use(watch);
    watch.check();
  },

  expectedErrors: async ({ watch }, use) => {
    await use(() => {
      // More lines about a failed request may still follow.
      watch.isFailureExpected = true;
      const found = watch.complaints;
      watch.complaints = found.filter((line) => CRASH.test(line));
      return found;
    });
  },

  openApp: async ({ browser, server, control, watch }, use) => {
    const devices: Device[] = [];
    await use(async (path = '/', options = {}) => {
      const device = await newDevice(browser, options);
      devices.push(device);
      const { user = 'coach@kestrova.test' } = options;
      if (user) {
        const order = await control('session', { user, do: 'open' });
        const { kvJSession } = order as { kvJSession: string };
        await device.addCookies([{ name: 'JSESSIONID', value: kvJSession, url: server.origin }]);
      }
      const page = await device.newPage();
      await slowDown(page);
      if (options.clock) await page.clock.install();
      watch.add(page, server.origin);
      if (!options.menu) await foldMenu(page);
      await page.goto(server.origin + path);
      if (options.menu && user) {
        // Wait until the round menu has opened by itself, because a press before that would keep it
        // closed.
        await page.locator('app-circular-menu:not([inert])').waitFor({ state: 'attached' });
      }
      return page;
    });
    await Promise.all(devices.map((device) => device.close()));
  },
});

type Device = Awaited<ReturnType<typeof newDevice>>;

async function newDevice(browser: Browser, options: OpenOptions) {
  const { width = 390, height, touch = width < 768, phone, reducedMotion } = options;
  const context = await browser.newContext({
    viewport: { width, height: height ?? (width < 768 ? 844 : 800) },
    hasTouch: touch,
    reducedMotion: reducedMotion ? 'reduce' : 'no-preference',
  });
  await context.addInitScript(printReportedErrors);
  if (phone) await context.addInitScript(installPhone);
  if (options.likeSafari) await context.addInitScript(keepFocusFromButtons);
  if (options.likeOldest) await context.addInitScript(actLikeOldest, NEW);
  return context;
}

/** Slows the page's processor down by the factor in the variable SLOWDOWN, if it is set. */
async function slowDown(page: Page): Promise<void> {
  const rate = Number(process.env['SLOWDOWN'] ?? 1);
  if (rate === 1) return;
  const browser = await page.context().newCDPSession(page);
  await browser.send('Emulation.setCPUThrottlingRate', { rate });
}

/** Closes the round menu whenever it covers something that a test wants to press. */
async function foldMenu(page: Page): Promise<void> {
  const menu = page.locator('app-circular-menu.active');
  await page.addLocatorHandler(menu.locator('.cover'), async () => {
    // The page may be closing it already, and a press would open it again.
    const fold = () =>
      document.querySelector('app-circular-menu .cover')?.dispatchEvent(new WheelEvent('wheel'));
    // The test may have ended meanwhile.
    await page.evaluate(fold).catch(() => undefined);
  });
}

/** Moves the focus from a pressed button to the nearest element around it that can have it. */
function keepFocusFromButtons(): void {
  let isPressing = false;
  addEventListener('mousedown', () => (isPressing = true), { capture: true });
  addEventListener('mouseup', () => (isPressing = false), { capture: true });
  const refuse = ({ target }: Event) => {
    if (!isPressing || !(target as Element).matches?.('button, a')) return;
    const button = target as HTMLElement;
    const container = button.parentElement?.closest<HTMLElement>('[tabindex]');
    if (container) container.focus({ preventScroll: true });
    else button.blur();
  };
  addEventListener('focus', refuse, { capture: true });
}

/** What newer browsers have, but Chrome 109, Safari 16.4 or Firefox 121 lacks. */
const NEW = {
  AbortSignal: 'any',
  Array: 'fromAsync',
  'Array.prototype': 'toReversed toSorted toSpliced with',
  'Document.prototype': 'caretPositionFromPoint startViewTransition',
  'Element.prototype': 'checkVisibility getHTML moveBefore setHTML',
  'HTMLElement.prototype': 'hidePopover showPopover togglePopover',
  'IDBFactory.prototype': 'databases',
  Intl: 'DurationFormat Segmenter',
  'Iterator.prototype': 'drop every filter find flatMap forEach map reduce some take toArray',
  Map: 'groupBy',
  'MouseEvent.prototype': 'movementX movementY',
  Object: 'groupBy',
  'PointerEvent.prototype': 'getCoalescedEvents',
  Promise: 'try withResolvers',
  RegExp: 'escape',
  'Set.prototype': 'difference intersection isDisjointFrom isSubsetOf isSupersetOf union',
  'String.prototype': 'isWellFormed toWellFormed',
  URL: 'canParse parse',
  Uint8Array: 'fromBase64 fromHex',
  'Uint8Array.prototype': 'toBase64 toHex',
  window: 'cancelIdleCallback navigation requestIdleCallback scheduler',
};

/** Removes functions from the page, and lets it ask before it closes as old Chrome does. */
function actLikeOldest(functions: Record<string, string>): void {
  for (const [path, names] of Object.entries(functions)) {
    const owner = path
      .split('.')
      .reduce<unknown>((place, part) => (place as Record<string, unknown>)?.[part], globalThis);
    for (const name of names.split(' ')) if (owner) Reflect.deleteProperty(owner, name);
  }
  // In Chrome before 119, this doesn't make the browser ask whether to leave the page.
  addEventListener('beforeunload', (event) => (event.preventDefault = () => undefined), {
    capture: true,
  });
}

/** Prints errors that the built app sends to the analytics instead of the console. */
function printReportedErrors(): void {
  const print = console.error.bind(console);
  const queue: ArrayLike<unknown>[] = [];
  queue.push = (command) => {
    const details = command[2] as { eventLabel?: string; eventAction?: string } | undefined;
    if (details?.eventLabel === 'console.error') print(command[1], details.eventAction);
    return Array.prototype.push.call(queue, command);
  };
  Object.assign(window, { dataLayer: queue });
}

/** Returns what the page has sent to the analytics since it was loaded. */
export function reported(page: Page): Promise<string> {
  return page.evaluate(() => {
    const { dataLayer } = window as unknown as { dataLayer: ArrayLike<unknown>[] };
    return JSON.stringify(dataLayer.map((command) => Array.from(command)));
  });
}

/** Makes the server carry out these actions but reply with nothing, as real servers may. */
export async function sendEmptyReplies(
  control: Fixtures['control'],
  ...actions: string[]
): Promise<void> {
  for (const action of actions) {
    await control('next', { action: `drills/${action}.do`, isDone: true, times: 100 });
  }
}

/** Lets the server carry out these requests, but loses its replies. */
export function dropReplies(page: Page, address: string | RegExp): Promise<unknown> {
  return page.route(address, async (route) => {
    await route.fetch();
    await route.abort();
  });
}
