import { join } from 'node:path';
import { type Browser, type BrowserContext, chromium, type Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect } from 'vitest';
import type { LoggedRequest } from '../../local-server/control.ts';
import { type LocalServer, startLocalServer } from '../../local-server/server.ts';
import { findChromium } from './chromium.ts';
import { installPhone } from './phone.ts';

export interface OpenOptions {
  /** Who is signed in; `null` for nobody. */
  user?: string | null;
  /** Below 768 the phone's layout, from there the desk's. */
  width?: number;
  height?: number;
  /** Puts the page's clock into the test's hands: `page.clock`. */
  clock?: boolean;
  /** Runs the app as on a phone, with its plugins; see `phone.ts`. */
  phone?: boolean;
  /** Leaves the phone's round menu open, as it is after a start; otherwise it is folded. */
  menu?: boolean;
}

/** What the browser itself writes about a failed request; the app may expect the failure. */
const BROWSER_LINES = /^Failed to load resource/;

/** What the app reports of a failed request, in up to three lines one after the other. */
const FAILED_REQUEST = /Http failure|Backendreturnedcode|apigoterror|httpError/;

let server: LocalServer;
let browser: Browser;
const contexts: BrowserContext[] = [];
const outside: string[] = [];
const complaints: string[] = [];
let isFailureExpected = false;

beforeAll(async () => {
  const app = join(import.meta.dirname, '../../dist/kestrova/browser');
  server = await startLocalServer({ app });
  browser = await chromium.launch({ executablePath: findChromium() });
});

afterEach(async () => {
  await Promise.all(contexts.splice(0).map((context) => context.close()));
  await control('reset', {});
  expect(outside.splice(0), 'requests that left the machine').toEqual([]);
  const errors = complaints.splice(0);
  const unexpected = errors.filter((line) => !isFailureExpected || !FAILED_REQUEST.test(line));
  isFailureExpected = false;
  expect(unexpected, 'errors on the page').toEqual([]);
});

afterAll(async () => {
  await browser?.close();
  await server?.close();
});

export function localServer(): LocalServer {
  return server;
}

/** Orders something at the local server's control desk: a failing action, a lost session. */
export async function control(order: string, body: object): Promise<unknown> {
  const reply = await fetch(`${server.origin}/local/${order}`, {
    method: 'POST',
    body: JSON.stringify(body),
  });
  const text = await reply.text();
  if (!reply.ok) throw new Error(text);
  return text.startsWith('{') ? JSON.parse(text) : text;
}

/** What the app has asked of the server since the last reset. */
export async function requests(): Promise<LoggedRequest[]> {
  return (await fetch(`${server.origin}/local/requests`)).json();
}

/** Opens the app at an address, as a sample account, with every error of the page being noticed. */
export async function openApp(path = '/', options: OpenOptions = {}): Promise<Page> {
  const { user = 'coach@kestrova.test', width = 390, height = width < 768 ? 844 : 800 } = options;
  const context = await browser.newContext({
    viewport: { width, height },
    hasTouch: width < 768,
    reducedMotion: 'reduce',
  });
  contexts.push(context);
  if (user) {
    const { kvJSession } = (await control('session', { user, do: 'open' })) as {
      kvJSession: string;
    };
    await context.addCookies([{ name: 'JSESSIONID', value: kvJSession, url: server.origin }]);
  }
  await context.addInitScript(printReportedErrors);
  if (options.phone) await context.addInitScript(installPhone);
  const page = await context.newPage();
  if (options.clock) await page.clock.install();
  page.on('request', (request) => {
    const url = request.url();
    if (!/^(data|blob):/.test(url) && new URL(url).origin !== server.origin) outside.push(url);
  });
  page.on('pageerror', (error) => complaints.push(String(error)));
  page.on('console', (message) => {
    if (message.type() === 'error' && !BROWSER_LINES.test(message.text())) {
      complaints.push(message.text());
    }
  });
  if (!options.menu) await foldMenu(page);
  await page.goto(server.origin + path);
  return page;
}

/** Whenever the round menu lies over what a test wants; something else may lie over the menu. */
async function foldMenu(page: Page): Promise<void> {
  const menu = page.locator('app-circular-menu.active');
  await page.addLocatorHandler(menu.locator('.cover'), async () => {
    // Only while it is open: the page may fold it itself, and a second press would open it again.
    const fold = () =>
      document.querySelector<HTMLElement>('app-circular-menu.active .main')?.click();
    // The test may have ended meanwhile.
    await page.evaluate(fold).catch(() => undefined);
  });
}

/** The built app reports console errors to the analytics instead of printing them. */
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

/** What the page has told the analytics since it was loaded, as text. */
export function reported(page: Page): Promise<string> {
  return page.evaluate(() => {
    const { dataLayer } = window as unknown as { dataLayer: ArrayLike<unknown>[] };
    return JSON.stringify(dataLayer.map((command) => Array.from(command)));
  });
}

/** Takes back the page errors noticed so far, for a test that provokes them. */
export function expectedErrors(): string[] {
  // The last lines about a failed request may still be on their way.
  isFailureExpected = true;
  return complaints.splice(0);
}
